#pragma once

#include "base/files.h"
#include "logic/core/config.h"

/// The copies of data files that the server has sent: they go before those that came with the game. Another version of
/// the game starts without them.
class NewerData final : public StreamTextFileReader {
 public:
  explicit NewerData(const std::filesystem::path& folder) : m_files(folder) {}

  void CheckVersion() const;
  void Save(std::string_view fileName, std::string_view data) const;

  std::string readAllText(const std::string& fileName) override;
  bool DropNewerCopies() override;

 private:
  const Files m_files;
};
