#include "engine/base/lines.h"

#include <filesystem>
#include <fstream>
#include <set>

#include "base/log.h"

std::string_view TakeUntil(std::string_view& text, std::string_view signs) {
  int depth = 0;
  size_t end = 0;
  for (; end < text.size() && (depth != 0 || signs.find(text[end]) == signs.npos); ++end)
    depth += (text[end] == '(') - (text[end] == ')');
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(end);
  return taken;
}

std::vector<std::string_view> SplitWords(std::string_view text, std::string_view signs) {
  std::vector<std::string_view> words;
  while (!text.empty()) {
    const std::string_view word = TakeUntil(text, signs);
    if (!word.empty()) words.push_back(word);
    text.remove_prefix(text.empty() ? 0 : 1);
  }
  return words;
}

void ReadLines(const std::string& path, std::string_view ending,
               const std::function<void(std::string_view line, const std::string& place)>& read) {
  std::error_code error;
  if (std::filesystem::is_directory(path, error)) {
    std::set<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(path, error))
      if (entry.path().extension() == ending) files.insert(entry.path());
    for (const std::string& file : files) ReadLines(file, ending, read);
    return;
  }
  std::ifstream file(path);
  if (!file) Warn(path, " cannot be read");
  std::string line;
  for (int number = 1; std::getline(file, line); ++number) {
    const std::string place = path + ":" + std::to_string(number);
    try {
      read(std::string_view(line).substr(0, line.find("//")), place);
    } catch (const std::exception& problem) {
      Warn(place, ": ", problem.what());
    }
  }
}
