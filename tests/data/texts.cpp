#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"

using Texts = std::map<std::string, std::string>;

/// The texts of a language; of an unknown one, none.
static Texts LoadTexts(const std::string& language) {
  Texts texts;
  for (const std::string& line : LogicConfig::ReadLines(LogicConfig::GetFilePath("loc_strings_" + language + ".csv")))
    if (const size_t keyEnd = line.find("\",\""); keyEnd != line.npos && line.back() == '"')
      texts[line.substr(1, keyEnd - 1)] = line.substr(keyEnd + 3, line.size() - keyEnd - 4);
  return texts;
}

/// The pieces of a text that have to be the same in all languages: places of replacements, and tags.
static std::multiset<std::string> GetMarks(const std::string& text) {
  static const std::regex mark("\\{\\d\\}|<[^>]*>");
  std::multiset<std::string> marks;
  for (std::sregex_iterator i(text.begin(), text.end(), mark), end; i != end; ++i) marks.insert(i->str());
  return marks;
}

TEST_CASE("all languages have the same texts with the same marks") {
  const Texts english = LoadTexts("en");
  CHECK(LogicDataTables::Instance->m_lstLanguages.size() == 10);
  for (const LogicLanguageData& language : LogicDataTables::Instance->m_lstLanguages) {
    CAPTURE(language.Code);
    const Texts texts = LoadTexts(language.Code);
    CHECK(texts.size() == english.size());
    for (const auto& [id, text] : english) {
      CAPTURE(id);
      REQUIRE(texts.contains(id));
      CHECK(texts.at(id).empty() == text.empty());
      CHECK(GetMarks(texts.at(id)) == GetMarks(text));
    }
  }
}

/// Finds the ids of texts in a file: cells below the titles, or constants in code.
static void FindIds(const std::filesystem::path& path, std::map<std::string, std::string>& ids) {
  const bool isCode = path.extension() != ".csv";
  const std::regex id(isCode ? "\"(TI[DC]_\\w+)" : "(TI[DC]_\\w+)");
  std::ifstream file(path);
  std::string line;
  if (!isCode) std::getline(file, line);
  while (std::getline(file, line))
    for (std::sregex_iterator i(line.begin(), line.end(), id), end; i != end; ++i) ids[i->str(1)] = path.string();
}

TEST_CASE("every text that rows or code ask for is there") {
  std::map<std::string, std::string> ids;
  for (std::string_view file : LogicDataTables::s_csvFilenames)
    if (!file.starts_with("loc_strings")) FindIds(LogicConfig::GetFilePath(file), ids);
  for (const char* folder : {"logic", "net", "client", "server"})
    if (std::filesystem::exists(folder))
      for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".cpp" || file.path().extension() == ".h") FindIds(file.path(), ids);
  const Texts texts = LoadTexts("en");
  for (const auto& [id, file] : ids) {
    INFO(file, ": ", id);
    const auto text = texts.lower_bound(id);
    // Code may put numbers or names behind the beginning of an id.
    CHECK((text != texts.end() && (id.ends_with('_') ? text->first.starts_with(id) : text->first == id)));
  }
}
