#include <arpa/inet.h>
#include <doctest/doctest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "base/log.h"
#include "engine/base/http.h"
#include "engine/base/json.h"
#include "engine/base/utf.h"
#include "engine/draw/photo.h"
#include "tests/engine/picturefile.h"

TEST_CASE("a record is written on one line, and what its text lacks keeps its value") {
  struct Star {
    int64_t Id = -1;
    std::vector<std::string> Names;
    void Io(Json& j) { j("Id", Id), j("Names", Names); }
  };
  struct Settings {
    bool IsOn = true;
    int32_t Count = 7;
    float Zoom = 0.1f;
    std::vector<Star> Stars{{}, {}};
    void Io(Json& j) { j("IsOn", IsOn), j("Count", Count), j("Zoom", Zoom), j("Stars", Stars); }
  };
  Settings settings;
  settings.Stars[0] = {9007199254740993, {"a \"b\"\n", "🚀"}};
  const std::string text = Json::Write(settings);
  CHECK(text == R"({"IsOn":true,"Count":7,"Zoom":0.1,"Stars":[{"Id":9007199254740993,"Names":["a \"b\"\n","🚀"]},)"
                R"({"Id":-1,"Names":[]}]})");
  Settings read{false, 0, 0, {}};
  CHECK((Json::Read(text, read) && Json::Write(read) == text));

  CHECK(Json::Read(R"({"Zoom":2,"Count":3000000000,"IsOn":"no","More":{},"Stars":[{"Id":5},7]})", read));
  CHECK(Json::Write(read) == R"({"IsOn":true,"Count":7,"Zoom":2.0,"Stars":[{"Id":5,"Names":["a \"b\"\n","🚀"]},)"
                             R"({"Id":-1,"Names":[]}]})");
  for (const char* broken : {"", "[]", "{\"Count\":1", "{\"Count\":1}}", "{\"Zoom\":1e99}", "null"}) {
    CAPTURE(broken);
    CHECK((!Json::Read(broken, read) && read.Count == 7));
  }
}

TEST_CASE("broken characters are replaced one by one, and the rest of a text stays") {
  for (const std::string broken :
       {"\xFF", "\xC0\xAF", "\xE2\x82", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xF0\x80\x80\xAF"}) {
    CAPTURE(broken);
    std::u32string read;
    const std::string text = "é" + broken + "🚀";
    for (std::string_view rest = text; !rest.empty();) read += TakeCharacter(rest);
    CHECK(read == U'é' + std::u32string(broken.size(), 0xFFFD) + U'🚀');
  }
}

TEST_CASE("lists put names in the order of the alphabet, whatever their capitals and accents") {
  std::vector<std::string> names{"Océanie", "asie", "Ásia", "Europa", "Occitan", "Азия", "Asie"};
  std::ranges::sort(names, ComesBefore);
  CHECK(names == std::vector<std::string>{"Ásia", "Asie", "asie", "Europa", "Occitan", "Océanie", "Азия"});
}

namespace {
/// Answers each connection with one of its pages, then closes it.
class Server {
 public:
  Server() {
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    bind(m_socket, reinterpret_cast<sockaddr*>(&address), size);
    listen(m_socket, 10);
    getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
    Address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    m_thread = std::thread([this] {
      for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0; close(client)) Answer(client);
    });
  }
  ~Server() {
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    close(m_socket);
  }
  std::string Address;
  std::atomic<bool> MayEnd = false;

 private:
  void Answer(int client) {
    char request[1000] = {};
    if (read(client, request, sizeof request - 1) <= 0) return;
    const std::string_view path = std::string_view(request).substr(4, std::string_view(request).find(' ', 4) - 4);
    const auto send = [&](const std::string& text) { ::send(client, text.data(), text.size(), MSG_NOSIGNAL); };
    if (path == "/half") {
      send("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf");
      while (!MayEnd) std::this_thread::yield();
      send("full");
    } else if (path == "/large") {
      send("HTTP/1.1 200 OK\r\n\r\n" + std::string((8 << 20) + 1, 'x'));
    } else if (path == "/file") {
      send("HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\n\r\n");
    } else if (path == "/moved") {
      send("HTTP/1.1 302 Found\r\nLocation: /half\r\n\r\n");
    } else {
      send("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
    }
  }
  int m_socket = socket(AF_INET, SOCK_STREAM, 0);
  std::thread m_thread;
};
}  // namespace

TEST_CASE("a page is fetched in the background, and every failure leaves none") {
  SetLogReader([](Severity, const std::string&) {});
  Server server;
  HttpGet page(server.Address + "/moved");
  while (page.Progress() == 0) std::this_thread::yield();
  CHECK((page.Progress() == 0.5f && !page.Done() && !page.Body()));
  server.MayEnd = true;
  while (!page.Done()) std::this_thread::yield();
  CHECK((page.Body() && *page.Body() == "halffull"));
  for (const std::string& address : {server.Address + "/gone", server.Address + "/file", server.Address + "/large",
                                     std::string("file:///etc/hostname"), std::string()}) {
    CAPTURE(address);
    HttpGet failure(address);
    while (!failure.Done()) std::this_thread::yield();
    CHECK(!failure.Body());
  }
  SetLogReader(nullptr);
}

TEST_CASE("a downloaded picture keeps its shape, and one that claims to be huge is refused") {
  SetLogReader([](Severity, const std::string&) {});
  for (const bool isPng : {true, false}) {
    std::string file = MakePictureFile(isPng, 300, 200);
    const std::shared_ptr<Photo> picture = Photo::Decode(file);
    REQUIRE(picture);
    Canvas canvas;
    picture->Draw(canvas, {}, {}, {60, 60}, {});
    CHECK((canvas.Vertices()[0].At == vec2{-30, -20} && canvas.Vertices()[2].At == vec2{30, 20}));

    const std::string width("\x01\x2C", 2);  // 300, in both formats
    file.replace(file.find(width), 2, "\x7F\xFF");
    CHECK(!Photo::Decode(file));
    CHECK(!Photo::Decode(file.substr(0, 20)));
  }
  CHECK(!Photo::Decode("GIF89a"));
  SetLogReader(nullptr);
}
