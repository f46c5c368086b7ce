#pragma once

#include <utility>

/// A port of this machine that only its own programs reach. Port 0 takes a free one.
class Listener {
 public:
  explicit Listener(int port);
  Listener(Listener&& other) : m_socket(std::exchange(other.m_socket, -1)) {}
  ~Listener();

  int GetPort() const;
  int GetSocket() const { return m_socket; }
  /// The next client's socket, or -1.
  int Accept() const;

 private:
  int m_socket;
};
