#include "tests/play/serverprocess.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <ctime>
#include <sstream>
#include <stdexcept>
#include <utility>

ServerProcess::ServerProcess(std::filesystem::path folder, std::vector<std::string> arguments)
    : m_folder(std::move(folder)), m_arguments(std::move(arguments)) {
  Start();
}

void ServerProcess::Start() {
  Settings.Key = "0123456789abcdef";
  Settings.IV = "fedcba9876543210";
  Settings.Ports = {0, 0};
  Settings.WebPort = 0;
  Settings.Save(m_folder / "server.json");

  int input[2], output[2];
  if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipes");
  std::vector<std::string> arguments{GAMESERVER, "--settings",       m_folder / "server.json",
                                     "--state",  m_folder / "state", "--manual-clock"};
  if (m_time) arguments.insert(arguments.end(), {"--time", std::to_string(m_time)});
  arguments.insert(arguments.end(), m_arguments.begin(), m_arguments.end());
  std::vector<char*> values;
  for (std::string& argument : arguments) values.push_back(argument.data());
  values.push_back(nullptr);
  m_process = fork();
  if (m_process == 0) {
    dup2(input[0], STDIN_FILENO);
    dup2(output[1], STDOUT_FILENO);
    execv(GAMESERVER, values.data());
    _exit(127);
  }
  close(input[0]);
  close(output[1]);
  m_input = input[1];
  m_output = output[0];

  std::string line;
  while (!line.starts_with("listening ")) line = ReadLine();
  std::istringstream(line.substr(10)) >> Settings.Ports[0] >> Settings.Ports[1] >> Settings.WebPort;
}

ServerProcess::~ServerProcess() { Kill(); }

std::string ServerProcess::ReadLine() {
  size_t end;
  while ((end = m_rest.find('\n')) == m_rest.npos) {
    char bytes[65536];
    const ssize_t count = read(m_output, bytes, sizeof bytes);
    if (count <= 0) throw std::runtime_error("the server has ended");
    m_rest.append(bytes, size_t(count));
  }
  Log.push_back(m_rest.substr(0, end));
  m_rest.erase(0, end + 1);
  return Log.back();
}

int ServerProcess::Count(const std::string& end) const {
  return int(std::ranges::count_if(Log, [&](const std::string& line) { return line.ends_with(end); }));
}

double ServerProcess::GetCpuSeconds() const {
  clockid_t clock;
  timespec time{};
  if (clock_getcpuclockid(m_process, &clock) == 0) clock_gettime(clock, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

std::string ServerProcess::Order(const std::string& order) {
  const std::string line = order + "\n";
  if (write(m_input, line.data(), line.size()) != ssize_t(line.size()))
    throw std::runtime_error("the server has ended");
  std::string answer;
  while (!answer.starts_with("> ")) answer = ReadLine();
  if (answer.starts_with("> at ")) m_time = std::stoll(answer.substr(5));
  return answer.substr(2);
}

int ServerProcess::Stop() {
  Order("stop");
  int status = 0;
  waitpid(m_process, &status, 0);
  m_process = -1;
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

void ServerProcess::Kill() {
  if (m_process > 0) {
    kill(m_process, SIGKILL);
    waitpid(m_process, nullptr, 0);
  }
  m_process = -1;
  for (int* end : {&m_input, &m_output})
    if (*end >= 0) close(std::exchange(*end, -1));
}

void ServerProcess::Restart(int millisecondsLater) {
  Kill();
  m_time += millisecondsLater;
  m_rest.clear();
  Start();
}
