#include <doctest/doctest.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <nlohmann/json.hpp>

#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"
#include "tests/play/headlessclient.h"
#include "tests/play/testfolder.h"

static int Connect(const ServerProcess& server) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(uint16_t(server.Settings.WebPort));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  REQUIRE(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0);
  return line;
}

/// All that the server answers.
static std::string Ask(const ServerProcess& server, const std::string& request) {
  const int line = Connect(server);
  send(line, request.data(), request.size(), MSG_NOSIGNAL);
  std::string answer;
  char bytes[4096];
  for (ssize_t count; (count = recv(line, bytes, sizeof bytes, 0)) > 0;) answer.append(bytes, size_t(count));
  close(line);
  return answer;
}

/// The content of a page of its site; empty when there is none.
static std::string Get(const ServerProcess& server, std::string address) {
  const std::string site = "http://127.0.0.1:" + std::to_string(server.Settings.WebPort);
  REQUIRE(address.starts_with(site + "/"));
  address.erase(0, site.size());
  const std::string answer = Ask(server, "GET " + address + " HTTP/1.1\r\n\r\n");
  return answer.starts_with("HTTP/1.1 200") ? answer.substr(answer.find("\r\n\r\n") + 4) : "";
}

TEST_CASE("in every language there are news with pictures, and the pages that the settings open") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  HeadlessClient(folder.Path, server).Load();
  for (const LogicLanguageData& language : LogicDataTables::Instance->m_lstLanguages) {
    CAPTURE(language.Code);
    const auto news = nlohmann::json::parse(Get(server, Format(Globals().NewsURL, {language.Code})));
    int lastId = 0;
    for (const auto& item : news.at("items")) {
      CHECK(item.at("global_id") > lastId);
      lastId = item.at("global_id");
      const std::string picture = item.at("image");
      CHECK(Get(server, picture).starts_with("\xff\xd8"));  // as every JPEG begins
    }
    CHECK(lastId == 3);
    for (const std::string& address :
         {Globals().TermsOfServiceURL, Globals().PrivacyPolicyURL, Globals().SupportWebURL})
      CHECK(Get(server, Format(address, {language.Code, "7", "code"})).starts_with("<!doctype html>"));
  }
  CHECK(!Get(server, Globals().GooglePlayDownloadURL).empty());
}

TEST_CASE("the web pages are all that the web gets from the server") {
  const TestFolder folder;
  const ServerProcess server(folder.Path);
  for (const char* request : {"GET /../web.cpp", "GET /news/../../../LogicData/csv/globals.csv", "GET //etc/passwd",
                              "GET /news/pictures.look", "GET /news", "GET /", "GET http://127.0.0.1/terms_en.html",
                              "POST /terms_en.html", "\r\n\r\n"}) {
    CAPTURE(request);
    CHECK(Ask(server, std::string(request) + " HTTP/1.1\r\n\r\n").starts_with("HTTP/1.1 404"));
  }
  CHECK(Ask(server, std::string(10000, 'x')).empty());
  const std::string request = "GET /terms_en.html?from=settings HTTP/1.0\r\n\r\n";
  CHECK(Ask(server, request).starts_with("HTTP/1.1 200"));

  // Those who say nothing give way to others.
  std::vector<int> idle(150);
  for (int& line : idle) line = Connect(server);
  CHECK(Ask(server, request).starts_with("HTTP/1.1 200"));
  const auto isClosed = [](int line) {
    char byte;
    return recv(line, &byte, 1, MSG_DONTWAIT) == 0;
  };
  CHECK(std::ranges::count_if(idle, isClosed) == 51);
  for (const int line : idle) close(line);
}
