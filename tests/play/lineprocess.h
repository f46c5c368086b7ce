#pragma once

#include <string>
#include <vector>

/// A program of its own that obeys lines, and answers each with one that begins with "> ".
class LineProcess {
 public:
  ~LineProcess() { Kill(); }

  std::vector<std::string> Log;  // all that it has said

  /// Starts it, or starts it again.
  void Start(std::vector<std::string> commandLine);
  /// Waits for the next line that begins so, and gives its rest.
  std::string ReadLine(const std::string& beginning);
  void Send(const std::string& order);
  std::string Order(const std::string& order) {
    Send(order);
    return ReadLine("> ");
  }
  /// Waits for its end, and tells its exit status.
  int Wait();
  /// Ends it at once, whatever it is doing.
  void Kill();
  /// How long it has kept a processor busy.
  double GetCpuSeconds() const;

 private:
  int m_process = -1, m_input = -1, m_output = -1;
  std::string m_rest;
};
