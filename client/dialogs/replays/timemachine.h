#pragma once

#include "client/dialogs/replays/timeline.h"
#include "client/ui/lists.h"
#include "client/ui/popup.h"
#include "logic/world/timemachine.h"

/// Turns the time of a white star: ahead, where all planned orders run, and back into what has been recorded. Orders
/// that are given there wait for their tick. Nothing of it touches the live star, which comes back when it is closed.
class TimeMachineHUD : public Panel {
 public:
  static inline Ref<TimeMachineHUD> Instance;
  static void Open();  // over the shown star
  void Close() const;

  // Answers from the server
  void SetFutureCommands(const CommandsByTick& orders);
  bool IsWaitingForPast() const { return m_recording == Asked; }
  void OnPastReplayDataReceived(const LogicReplay* recording);
  bool IsWaitingForPresent(const LogicSolarSystem& star) const;  // whether this is the live star that it has asked for
  void OnStarSystemReceived(std::shared_ptr<LogicSolarSystem> present);

  void OnCommandCancelled(int tick);

  void OnForwardPressed();
  void OnForwardReleased();

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  static constexpr float MaxAdvanceRate = 36000, RapidTapTime = 0.1f, CoverSpeed = 10;
  static constexpr int LongStep = 240;  // seconds: nobody could follow the effects of a longer one

  N Controls();
  N Orders();

  void Turn();
  void GoAhead(float seconds);
  void OnBackPressed();
  void OnBackReleased();
  bool HidesStar() const;
  void Rewind();
  void GoBackTo(float time);
  Routine Jump();

  int GetTickPeriod() const;
  int GetBrowsedTick() const;
  void StartFrom(std::shared_ptr<LogicSolarSystem> present);
  void AskForOrders() const;
  void ShowFromStart();
  void ShowAnew();
  void ForgetFailedPast();

  void MoveCover() const;
  void ShowTime() const;
  void PlaceOrders() const;

  float m_time = 0;  // where he looks, in seconds from the present that is known: the past lies below 0

  // The buttons that are held
  bool m_isHeld = false, m_isRewinding = false;  // ahead; back
  double m_pressedAt = 0;
  Spring m_rate;  // seconds of the star in one of the player's
  struct {
    float Start = 0, End = 0;
  } m_rewind;  // where the way back began, and how far it can go

  // Ahead
  std::shared_ptr<LogicTimeMachine> m_future;
  float m_secondsToNextTick = 0;  // of the live star. Below 0, the known present is out of date
  bool m_hasOrders = false;       // they have come: only then it is known what will be
  bool m_isWaitingForPresent = false;

  // Back
  std::shared_ptr<LogicTimeMachine> m_past;
  enum { Unknown, Asked, Known } m_recording = Unknown;
  bool m_hasPastFailed = false;

  Ref<RunningRoutine> m_jump;  // to a time that has to be made anew from its start
  PopupToggle m_hint;
  Ref<TimeLine> m_line;
  Ref<ScrollArea2> m_orders;
  Widget m_cover, m_controls, m_title, m_light, m_status, m_timeText, m_ordersArea, m_numOrders;
};
