#pragma once

#include "logic/core/config.h"

/// While it lives, the name of a data file is also its text.
struct NamesAsTexts {
  struct TextReader : ITextFileReader {
    std::string readAllText(const std::string& fileName) override { return fileName; }
  };
  NamesAsTexts() { LogicConfig::CustomTextReader = std::make_unique<TextReader>(); }
  ~NamesAsTexts() { LogicConfig::CustomTextReader = std::make_unique<StreamTextFileReader>(); }
};
