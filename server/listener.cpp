#include "server/listener.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "logic/core/text.h"

static sockaddr_in MakeAddress(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(uint16_t(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

Listener::Listener(int port) : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  const int yes = 1;
  setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  const sockaddr_in address = MakeAddress(port);
  if (bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || listen(m_socket, 128) != 0)
    throw DataError("port ", port, " is taken: does another server run?");
}

Listener::~Listener() {
  if (m_socket >= 0) close(m_socket);
}

int Listener::GetPort() const {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

int Listener::Accept() const { return accept4(m_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC); }
