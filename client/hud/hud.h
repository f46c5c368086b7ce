#pragma once

#include "client/ui/dialog.h"
#include "client/ui/messages.h"
#include "client/view/touch/placement.h"
#include "logic/commands/command.h"
#include "logic/players/records.h"

/// What lies over the star system, and the hub of the client: it turns taps into selections and picks, asks the player,
/// tells him things, leads from star to star and opens every screen.
class HUD : public Panel {
 public:
  static inline Ref<HUD> Instance;

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

  HUDMessageManager MessageManager;
  bool IsTransitioning = false;  // the next star system is on its way
  void SetHUDAlpha(float alpha) { m_hudAlpha = alpha; }

  // What the program tells it
  void _OnSelectedObjectChanged();
  void NotifyNewLevelReady() { SetDefaultSpeedForCurrentStar(); }  // a new system is shown
  void OnLocalPlayerRefreshed();
  void RefreshPlayerInfo() {}
  void OnPlayerLevelUp();

  // Taps on the world, in pixels
  void OnBackgroundClicked(vec2 pixel);
  void OnRightMouseClick(vec2 pixel);
  ClientObject* GetObjectAtTouchPosition(vec2 pixel, bool moveDestinationOnly) const;
  // A hard press shows an object's information while it lasts.
  float HardTouchFactor = 0;
  bool InQuickInfoMode = false;
  static inline float PointerY = 0;
  void EnterQuickInfoMode(ClientObject* object, float pointerY);
  void ExitQuickInfoMode(bool promoteQuickInfoDialogToOpenDialog);

  // The player picks an object or a place.
  enum PickObjectType { StaticObject, Fleet, Sector, WarpLane };
  using OnGameObjectPicked = std::function<bool(ClientObject&)>;  // false: he has to pick another
  using OnPickModeCancelled = std::function<void()>;
  void EnterPickGameObjectMode(std::string_view prompt, OnGameObjectPicked callback, PickObjectType objectType,
                               OnPickModeCancelled cbCancel = nullptr);
  bool IsPicking(PickObjectType type) const { return m_pick && m_pick->Type == type; }
  /// The player chooses where a building is to stand: EnterPlacementMode(kind, builder), or (building) to move it.
  void EnterPlacementMode(const auto&... building) {
    OnCancelPlacementButtonClicked();
    m_placement = std::make_unique<BuildingPlacement>(building...);
    ShowPlacement();
  }
  bool IsInPlacementOrMovementMode() const { return m_pick || m_placement; }
  void OnCancelPlacementButtonClicked();

  // Questions. Texts are final, but for titles and buttons: those are ids.
  using DialogConfirmCallback = ModalDialogBase::DialogConfirmCallback;
  using SimpleCallback = std::function<void()>;
  SimpleDialog* ShowSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTextId = "",
                                 DialogConfirmCallback callback = nullptr, bool surviveLevelTransition = false);
  void ShowConfirmDialog(std::string_view text, DialogConfirmCallback callback, SimpleCallback cb_NoPressed = nullptr,
                         SimpleCallback cb_destroyed = nullptr, std::string_view titleTID = "",
                         bool survivesAreaTransition = false);
  void ShowNameChangeDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                            bool allowCancellation, DialogConfirmCallback callback, int maxLength);

  // What an object of the star system has brought, over it
  void ShowBCAwardIndicator(const ClientObject& object, int totalAmount, int bonusAmount);
  void ShowFuelAwardIndicator(const ClientObject& object, int amount);
  void ShowCrystalAwardIndicator(const ClientObject& object, int amount);
  void ShowRelicAwardIndicator(const ClientObject& object, int newRelics, int partialAmountPCt);
  void ShowExtraShipmentAwardIndicator(const ClientObject& object, int amount);

  // Orders. A refused one is told.
  bool CheckCommandValidity(LogicCommand& cmd);
  bool SendOrder(const CommandRef& order);

  // Paying. The callback runs at once, or when the player has bought what he lacks.
  enum Currency { Credits, Hydrogen, Crystals };
  void ConfirmBCSpend(int bcAmount, SimpleCallback cb, std::string_view itemAnalyticsName);
  void ConfirmFuelSpend(int fuelAmount, SimpleCallback cb, std::string_view itemAnalyticsName);
  /// Asks whether it is to be spent. The tutorial does not ask.
  void ShowConfirmCurrencySpendDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                                      DialogConfirmCallback callback, std::string_view titleTID = "");
  bool CheckForPremiumCurrencySpend(int pcAmount);

  // Star systems
  void StartTransitionToSolarSystem(int64_t targetSystemId, bool force = false);
  void StartTransitionToPlayersSystem(int64_t playerId);
  void RequestReplay(int64_t ssId, bool isOngoingSystem);
  void OnReturnHomeClicked();
  void GoToShip(const LogicPlayerShipInventory::PlayerShipInfo& shipInfo);
  void CancelTransition();

  // Screens
  void ShowObjectInfoDialog(ClientObject& object);
  void ShowUpgradeDialog(ClientObject& planetOrBuilding);
  void ShowProductionDialog(const LogicGameObject& planetOrShipyard);
  void ShowJumpDialog(const LogicCapitalShip& ship);
  void ShowResearchDialog(const LogicSpaceBuilding& station);
  void ShowBuyArtifactDialog();
  void ShowRedStarDialog(const LogicSpaceBuilding& scanner);
  void ShowTradeJobsDialog(const LogicStaticObject& obj, const LogicCapitalShip* transportFleet);
  void ShowShipModulesDialog(const LogicCapitalShip& ship);
  void ShowTechnologyDialog();
  void ShowPlayerInfoDialog();
  void ShowIAPDialog();
  void ShowLeaderboardsDialog(int playerModeOverride);
  void ShowAlliancesDialog(int64_t allianceId);
  void ShowSettingsDialog();
  void ShowResearchRewardsDialog(const LogicMessageArtifactRewards& msg);
  void ShowOfflineReportDialog();

 private:
  struct Pick {
    OnGameObjectPicked Callback;
    PickObjectType Type;
    OnPickModeCancelled Cancelled;
  };

  void SelectObjectAt(vec2 pixel);
  void CheckForDoubleTap(vec2 pixel, ClientObject* object);
  void CompletePickGameObjectMode(vec2 pixel);
  ClientObject* FindPick(vec2 pixel) const;
  void EndPick();
  void ShowPlacement();
  void PlaceBuilding(vec2 pixel);

  int GetSpendable(Currency currency) const;
  void ConfirmSpend(Currency currency, int amount, SimpleCallback cb, std::string_view itemAnalyticsName);

  bool StartTransitioning();
  void SetDefaultSpeedForCurrentStar();

  void CheckForChangeNameDialog();

  float m_hudAlpha = 1;
  bool m_shownNameChangeDialog = false;

  // The tap that may become a double one
  double m_lastTapTime = -1;
  vec2 m_lastTapPixel;
  Ref<ClientObject> m_lastObjectTappedOn;

  std::array<int, 3> m_promised{};  // what orders cost that were sent since the server last sent the player

  std::optional<Pick> m_pick;
  int m_numPicks = 0;  // tells whether an answer has led to another pick
  std::unique_ptr<BuildingPlacement> m_placement;
  Widget m_prompt, m_promptText;
};
