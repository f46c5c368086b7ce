#include "server/web.h"

#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

#include "logic/core/text.h"

Web::~Web() {
  for (const Visitor& visitor : m_visitors) close(visitor.Socket);
}

/// The file that is asked for. What follows a question mark is for others.
static std::string_view ReadFileName(std::string_view request) {
  constexpr std::string_view get = "GET /";
  if (!request.starts_with(get)) return "";
  return request.substr(get.size(), request.find_first_of(" ?\r\n", get.size()) - get.size());
}

/// Other files are no pages.
static std::string_view FindType(std::string_view fileName) {
  constexpr std::pair<std::string_view, std::string_view> types[] = {{".html", "text/html; charset=utf-8"},
                                                                     {".css", "text/css"},
                                                                     {".json", "application/json"},
                                                                     {".jpg", "image/jpeg"}};
  for (const auto& [ending, type] : types)
    if (fileName.ends_with(ending)) return type;
  return "";
}

std::string Web::MakeAnswer(std::string_view request, bool isInMaintenance) const {
  const std::string_view name = ReadFileName(request), type = FindType(name);
  std::optional<std::string> page;
  if (name == "news/server-status.json") page = Text("{\"server_status\": ", isInMaintenance ? 0 : 1, "}");
  else if (!type.empty()) page = m_pages.Read(name);
  if (!page) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";

  // Pictures are named by their whole address, and only the server knows its port.
  constexpr std::string_view site = "{site}";
  if (type == "application/json")
    for (size_t at; (at = page->find(site)) != page->npos;)
      page->replace(at, site.size(), Text("http://127.0.0.1:", GetPort()));
  return Text("HTTP/1.1 200 OK\r\nContent-Type: ", type, "\r\nContent-Length: ", page->size(),
              "\r\nConnection: close\r\n\r\n", *page);
}

bool Web::Serve(Visitor& visitor, bool isInMaintenance) const {
  const auto isThere = [](ssize_t count) { return count > 0 || (count < 0 && errno == EAGAIN); };
  if (visitor.Answer.empty()) {
    char bytes[MaxRequestSize];
    const ssize_t count = recv(visitor.Socket, bytes, sizeof bytes, 0);
    const bool isListening = isThere(count);
    visitor.Request.append(bytes, size_t(std::max<ssize_t>(count, 0)));
    if (visitor.Request.find("\r\n\r\n") == std::string::npos)
      return isListening && visitor.Request.size() < MaxRequestSize;
    visitor.Answer = MakeAnswer(visitor.Request, isInMaintenance);
  }
  const ssize_t count = send(visitor.Socket, visitor.Answer.data(), visitor.Answer.size(), MSG_NOSIGNAL);
  if (!isThere(count)) return false;
  visitor.Answer.erase(0, size_t(std::max<ssize_t>(count, 0)));
  return !visitor.Answer.empty();
}

void Web::Update(bool isInMaintenance) {
  for (int socket; (socket = m_listener.Accept()) >= 0; m_visitors.push_back({socket, "", ""}))
    if (m_visitors.size() == MaxVisitors) {  // the oldest has had his time, and each takes a file
      close(m_visitors.front().Socket);
      m_visitors.erase(m_visitors.begin());
    }
  std::erase_if(m_visitors, [&](Visitor& visitor) {
    if (Serve(visitor, isInMaintenance)) return false;
    close(visitor.Socket);
    return true;
  });
}
