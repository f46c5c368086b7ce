#include "base/files.h"

#include <doctest/doctest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>

#include "base/log.h"

namespace fs = std::filesystem;

TEST_CASE("a file is replaced whole or not at all, and a secret is its user's alone") {
  const fs::path root = fs::temp_directory_path() / ("files" + std::to_string(getpid()));
  const Files files(root / "new");
  SetLogReader([](Severity, const std::string&) {});
  const std::string bytes("a\r\n\0ü", 6);
  CHECK((files.Write("csv/b.txt", bytes) && files.Write("csv/a.txt", "") && files.Read("csv/b.txt") == bytes));
  CHECK((files.List("csv") == std::vector<std::string>{"a.txt", "b.txt"} && files.List("none").empty()));

  CHECK(files.Write("login.info", "old", true));
  CHECK(fs::status(root / "new/login.info").permissions() == (fs::perms::owner_read | fs::perms::owner_write));
  // The disk is "full" after four bytes.
  rlimit before, full{4, RLIM_INFINITY};
  getrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, SIG_IGN);
  full.rlim_max = before.rlim_max;
  setrlimit(RLIMIT_FSIZE, &full);
  const bool isWritten = files.Write("login.info", "longer", true);
  setrlimit(RLIMIT_FSIZE, &before);
  CHECK((!isWritten && files.Read("login.info") == "old" && files.List().size() == 1));

  for (const std::string_view name : {"../new/login.info", "/etc/passwd", "csv\\b.txt", "csv/../login.info"}) {
    CAPTURE(name);
    CHECK((!files.Read(name) && !files.Write(name, "") && !files.Delete(name)));
  }
  CHECK_THROWS(files.Read("csv"));  // what is there but cannot be read is not missing
  CHECK((files.Delete("login.info") && !files.Read("login.info") && !files.Delete("csv")));
  SetLogReader(nullptr);
  fs::remove_all(root);
}
