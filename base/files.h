#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A folder with what the program stores. Names count from it, with "/" between folders; a name that could lead out of
/// it is refused, and noted in the log.
class Files {
 public:
  explicit Files(std::filesystem::path root) : m_root(std::move(root)) {}

  /// Nothing for a file that does not exist. One that exists but cannot be read is thrown: whoever took it for a
  /// missing one would write over it.
  std::optional<std::string> Read(std::string_view name) const;
  /// Replaces a file as a whole, or leaves the old one and notes why in the log. A secret one is for this user's eyes
  /// only.
  [[nodiscard]] bool Write(std::string_view name, std::string_view bytes, bool isSecret = false) const;
  bool Delete(std::string_view name) const;
  /// The names of the files in a folder, in order.
  std::vector<std::string> List(std::string_view folder = "") const;

 private:
  std::filesystem::path m_root;
};

// Roots: what an application keeps for its user, the user's own documents, and what came with the program.
std::filesystem::path GetDataFolder(std::string_view application);
std::filesystem::path GetDocumentsFolder();
