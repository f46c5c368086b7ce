#pragma once

#include <string>

class Quick;

/// For runs that nobody attends: keeps stars under a name, and lets time run faster where no server sets it.
class AutoplayMenu {
 public:
  void Show(Quick& quick);
  /// A frame. Offline it takes the server's place and tells the client how far it may go.
  void Update();

 private:
  std::string GetFileName() const;  // none for a name that leads elsewhere
  void Save() const;
  void Load() const;
  static void Warp(int seconds);

  std::string m_name = "test01";
  bool m_enableTimeFactor = false;
  int m_timeFactor = 1;
  double m_subticksToCome = 0;  // beyond the usual ones
};
