#pragma once

#include "client/player/settings.h"
#include "client/ui/pieces.h"
#include "logic/fwd.h"

// What the dialogs of the scanners share. Each shows one page for every state of its mission.

/// Pages over each other: the next one fades into the place of the last.
class FadingPages : public Panel {
 public:
  explicit FadingPages(N pages);  // a stack

  void SetShown(int page);
  void SetDim(bool isDim) { m_isDimmed = isDim; }  // what was pressed there waits for the server

  N View() override { return std::move(m_content); }
  void OnUpdate() override;

 private:
  static constexpr float TransitionFadeTime = 0.15f;

  N m_content;
  int m_shown = -1;
  bool m_isDimmed = false;
};

/// While a search runs, it always shows another hint of those whose text ids begin so.
class SearchHint : public Panel {
 public:
  SearchHint(std::string_view textIds, int count, int seconds)
      : m_textIds(textIds), m_count(count), m_period(seconds) {}

  N View() override;
  void OnStart() override { ShowNextHint(); }
  void OnUpdate() override;

 private:
  void ShowNextHint();

  const std::string m_textIds;
  const int m_count, m_period;
  int m_currentScanTextIdx = -1;
  float m_scanningTextTimer = 0;
};

/// Whether a mission is over and the player has yet to read its result.
bool HasNewResult(const LogicStarManager& mission, int64_t ClientSettingsManager::Settings::*lastSeen);

/// Watch a mission that is over, or share it with the alliance.
class ReplayButtons : public Panel {
 public:
  void Offer(int64_t starId, bool canReplay);

  N View() override;

 private:
  void OnShareReplayClicked() const;

  int64_t m_starId = 0;
  Widget m_view, m_share;
};

/// A search under way: a ring that fills over the pale star, and the time that is left.
struct RunningSearch {
  Widget Time, Progress;
  N View(std::string_view star, std::string_view tint);
  N TimeView() { return txt("", "number").size(48).align(0.5f).as(Time); }
  void Show(const LogicStarManager& mission) const;
};

/// The star that a search has found, and how long it will be there.
struct FoundStar {
  Widget Name, Supernova;
  N View();
  void Show(std::string_view name, int supernovaTimestamp) const;
};

/// Where a star's picture lies in a page. Its light may go beyond.
inline constexpr Place InMiddle{{0.5f, 0.5f}, {0.5f, 0.5f}};
/// Below the star stands what there is to say, and at the bottom what there is to do.
N LayOutPage(N star, N texts, N buttons);
