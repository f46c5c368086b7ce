#include "tests/play/serverprocess.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>
#include <stdexcept>

#include "logic/core/config.h"

ServerProcess::ServerProcess(std::filesystem::path folder, std::vector<std::string> arguments)
    : m_folder(std::move(folder)), m_arguments(std::move(arguments)) {
  Start();
}

/// The one that was built with the tests. The environment may name another, such as one of another compiler.
static std::string GetProgram() {
  const char* const other = std::getenv("GAMESERVER");
  return other ? other : GAMESERVER;
}

void ServerProcess::Start() {
  Settings.Key = "0123456789abcdef";
  Settings.IV = "fedcba9876543210";
  const std::filesystem::path settings = m_folder / "server.json";
  Settings.Save(settings);

  std::vector<std::string> commandLine{GetProgram(), "--settings",       settings,        "--free-ports",
                                       "--state",    m_folder / "state", "--manual-clock"};
  if (LogicConfig::NamesValues) commandLine.push_back("--name-values");
  if (m_time) commandLine.insert(commandLine.end(), {"--time", std::to_string(m_time)});
  commandLine.insert(commandLine.end(), m_arguments.begin(), m_arguments.end());
  LineProcess::Start(std::move(commandLine));
  ReadLine("listening ");
  Settings = LinkSettings::Load(settings);
}

int ServerProcess::Count(const std::string& end) const {
  return int(std::ranges::count_if(Log, [&](const std::string& line) { return line.ends_with(end); }));
}

int ServerProcess::Connect(int device) const {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const auto use = [&](auto& call, uint32_t host, int port) {
    address.sin_addr.s_addr = htonl(host);
    address.sin_port = htons(uint16_t(port));
    if (call(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
      throw std::runtime_error("no way to the server");
  };
  use(bind, INADDR_LOOPBACK - 1 + uint32_t(device), 0);
  use(connect, INADDR_LOOPBACK, Settings.Ports[1]);
  return line;
}

std::string ServerProcess::Order(const std::string& order) {
  const std::string answer = LineProcess::Order(order);
  if (answer.starts_with("at ")) m_time = std::stoll(answer.substr(3));
  return answer;
}

int ServerProcess::Stop() {
  Order("stop");
  return Wait();
}

void ServerProcess::Restart(int millisecondsLater) {
  Kill();
  m_time += millisecondsLater;
  Start();
}
