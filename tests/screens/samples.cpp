#include "client/dialogs/credits.h"
#include "client/player/spendbutton.h"
#include "client/player/spending.h"
#include "client/ui/commondialogs.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/ui/tabs.h"
#include "engine/platform/screen.h"

// The dialogs and widgets of client/ui with sample data.

static const Screen s_confirm{
    "confirm", [](Widget at) { Make<ConfirmDialog>(at)->InitConfirmDialog(Loc("TID_MSG_QUIT_GAME"), nullptr); }};

static const Screen s_confirmWithToggle{"confirmwithtoggle", [](Widget at) {
                                          auto* const dialog = Make<ConfirmDialogWithToggle>(at);
                                          dialog->InitConfirmDialog(Loc("TID_MSG_QUIT_GAME"), nullptr);
                                          dialog->SetToggleText(Loc("TID_CHANGE_NAME_WARNING"));
                                        }};

static const Screen s_spend{"spend", [](Widget at) {
                              Make<ConfirmCurrencySpendDialog>(at)->InitConfirmDialog(
                                  2, 1234567, 100000, Loc("TID_CONFIRM_SECTOR_SPEEDUP"), nullptr);
                            }};

static const Screen s_message{"message", [](Widget at) {
                                Make<SimpleDialog>(at)->InitSimpleDialog(Loc("TID_CONNECTION_ERROR"),
                                                                         Loc("TID_CONNECTION_ERROR_OUT_OF_SYNC"),
                                                                         "TID_RECONNECT", nullptr);
                              }};

static const Screen s_name{"name", [](Widget at) {
                             Make<ChangeNameDialog>(at)->InitChangeNameDialog(Loc("TID_CHANGE_NAME_PROMPT"),
                                                                              Loc("TID_CHANGE_NAME_WARNING"), "Vega", 1,
                                                                              14, nullptr, true);
                           }};

static const Screen s_credits{"credits", [](Widget at) { Make<CreditsScreenDialog>(at); }};

namespace {
/// Whatever a dialog may hold.
class SampleDialog : public Dialog<SampleDialog> {
 public:
  N View() override {
    N spending =
        row(SpendCRButton(m_credits, "TID_UI_SEND").w(0).grow(), SpendFuelButton(m_fuel, "TID_UI_JUMP").w(0).grow());
    N switches = row(Build<Checkbox>(), Build<Checkbox>().as(m_on), Build<NumberCounterUI>().as(m_counter), gap());
    return WithHints(m_hints, Window("TID_HOME_STAR",
                                     WithTabs(m_tabs, {"TID_RED_STAR", "TID_BLUE_STAR", "TID_WHITE_STAR"},
                                              List(m_stats).h(600).grow(), txt("TID_YOUR_EMPIRE"), gap()),
                                     std::move(switches).gap(32), spending.gap(16)));
  }
  void InitializeDialog() override {
    m_credits->SetPrice(12450, "");
    m_fuel->SetPrice(300, "");
    m_on.As<Checkbox>()->SetChecked(true);
    m_counter.As<NumberCounterUI>()->Initialize(0, 10, 1, 7, nullptr);
    const std::vector<int> numbers{1200, 45, 8, 300, 2, 77, 120, 9, 40, 5, 6, 7};
    Sync<StatItem>(m_stats->Container, numbers, [&](StatItem& item, int number) {
      item.StatName.SetText(Loc("TID_OTHER_STARS"));
      item.StatValue.SetText(Amount(number));
      item.SetResourceIcon(number % 4);
      item.PopupContainer = m_hints;
      if (number % 2) item.SetHintText(Loc("TID_CHANGE_NAME_WARNING"));
    });
  }

 private:
  Ref<TabContainer> m_tabs;
  Ref<ScrollArea2> m_stats;
  Ref<InfoPopupWithDim> m_hints;
  Ref<SpendButton> m_credits, m_fuel;
  Widget m_on, m_counter;
};
}  // namespace
static const Screen s_sample{"sample", [](Widget at) { Make<SampleDialog>(at); }};

static const Screen s_popup{
    "popup", [](Widget at) {
      const Widget owner = Add(at, Button("TID_OK", "own", [] {}).place({{}, {}, {}, {60, 700}, {300, 88}}));
      auto* const popup = Make<StatInfoPopup>(at);
      popup->OwnerTransform = owner;
      popup->Title.SetText(Loc("TID_HOME_STAR"));
      popup->DescriptionText.SetText(Loc("TID_CHANGE_NAME_WARNING"));
    }};

