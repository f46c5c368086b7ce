#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Cuts a text at the first of some signs that stands outside all brackets, and returns what comes before.
std::string_view TakeUntil(std::string_view& text, std::string_view signs);
/// The words between some signs. What stands in brackets holds together.
std::vector<std::string_view> SplitWords(std::string_view text, std::string_view signs);

/// Reads a file of ours line by line, without comments, or all in a folder that have an ending, by their names. `place`
/// is the file and the number of the line. When `read` throws, that is noted in the log, and the rest goes on.
void ReadLines(const std::string& path, std::string_view ending,
               const std::function<void(std::string_view line, const std::string& place)>& read);
