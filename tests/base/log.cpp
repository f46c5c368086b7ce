#include "base/log.h"

#include <doctest/doctest.h>
#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

#include "base/files.h"

TEST_CASE("a log that has grown too long keeps its end, and goes on") {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("log-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  const int log = open((folder / "log").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  const std::string line = std::string(99, 'x') + "\n";
  std::string lines;
  while (lines.size() < 9 << 20) lines += line;
  for (const std::string& text : {lines, std::string("the last one\n")}) {
    REQUIRE(write(log, text.data(), text.size()) == ssize_t(text.size()));
    ShortenLog(log);
  }
  const std::string kept = Files(folder).Read("log").value();
  CHECK(kept.size() > 3 << 20);
  CHECK(kept.size() < 5 << 20);
  CHECK(kept.starts_with(line));
  CHECK(kept.ends_with(line + "the last one\n"));
  close(log);
  std::filesystem::remove_all(folder);
}
