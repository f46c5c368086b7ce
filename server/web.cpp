#include "server/web.h"

#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

#include "logic/core/text.h"

static std::string MakeAnswer(std::string_view request, bool isInMaintenance) {
  if (!request.starts_with("GET /news/server-status.json "))
    return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
  const std::string page = Text("{\"server_status\": ", isInMaintenance ? 0 : 1, "}");
  return Text("HTTP/1.1 200 OK\r\nContent-Type: application/json\r\nContent-Length: ", page.size(),
              "\r\nConnection: close\r\n\r\n", page);
}

Web::~Web() {
  for (const Visitor& visitor : m_visitors) close(visitor.Socket);
}

void Web::Update(bool isInMaintenance) {
  for (int socket; (socket = m_listener.Accept()) >= 0;) m_visitors.push_back({socket, ""});
  std::erase_if(m_visitors, [&](Visitor& visitor) {
    char bytes[MaxRequestSize];
    const ssize_t count = recv(visitor.Socket, bytes, sizeof bytes, 0);
    visitor.Request.append(bytes, size_t(std::max<ssize_t>(count, 0)));
    const bool isWhole = visitor.Request.find("\r\n\r\n") != std::string::npos;
    if (!isWhole && count < 0 && errno == EAGAIN) return false;
    if (!isWhole && count > 0 && visitor.Request.size() < MaxRequestSize) return false;
    const std::string answer = MakeAnswer(visitor.Request, isInMaintenance);
    send(visitor.Socket, answer.data(), answer.size(), MSG_NOSIGNAL);
    close(visitor.Socket);
    return true;
  });
  if (m_visitors.size() > MaxVisitors) {
    close(m_visitors.front().Socket);
    m_visitors.erase(m_visitors.begin());
  }
}
