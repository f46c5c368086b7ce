#include "tests/play/lineprocess.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ctime>
#include <stdexcept>
#include <utility>

void LineProcess::Start(std::vector<std::string> commandLine) {
  Kill();
  int input[2], output[2];
  if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipes");
  std::vector<char*> values;
  for (std::string& argument : commandLine) values.push_back(argument.data());
  values.push_back(nullptr);
  m_process = fork();
  if (m_process == 0) {
    dup2(input[0], STDIN_FILENO);
    dup2(output[1], STDOUT_FILENO);
    execv(values[0], values.data());
    _exit(127);
  }
  close(input[0]);
  close(output[1]);
  m_input = input[1];
  m_output = output[0];
}

std::string LineProcess::ReadLine(const std::string& beginning) {
  for (std::string said;; said += "\n" + Log.back()) {
    size_t end;
    while ((end = m_rest.find('\n')) == m_rest.npos) {
      char bytes[65536];
      const ssize_t count = read(m_output, bytes, sizeof bytes);
      if (count <= 0) throw std::runtime_error("the other program has ended:" + said);
      m_rest.append(bytes, size_t(count));
    }
    Log.push_back(m_rest.substr(0, end));
    m_rest.erase(0, end + 1);
    if (Log.back().starts_with(beginning)) return Log.back().substr(beginning.size());
  }
}

void LineProcess::Send(const std::string& order) {
  const std::string line = order + "\n";
  if (write(m_input, line.data(), line.size()) != ssize_t(line.size()))
    throw std::runtime_error("the other program has ended");
}

int LineProcess::Wait() {
  int status = 0;
  waitpid(m_process, &status, 0);
  m_process = -1;
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

void LineProcess::Kill() {
  if (m_process > 0) {
    kill(m_process, SIGKILL);
    waitpid(m_process, nullptr, 0);
  }
  m_process = -1;
  for (int* end : {&m_input, &m_output})
    if (*end >= 0) close(std::exchange(*end, -1));
  m_rest.clear();
}

double LineProcess::GetCpuSeconds() const {
  clockid_t clock;
  timespec time{};
  if (clock_getcpuclockid(m_process, &clock) == 0) clock_gettime(clock, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
