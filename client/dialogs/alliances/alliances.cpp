#include "client/dialogs/alliances/alliances.h"

#include "client/dialogs/alliances/editpage.h"
#include "client/dialogs/alliances/findpages.h"
#include "client/dialogs/alliances/infopage.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

N AlliancesDialog::View() { return Window("TID_UI_ALLIANCES", stack().h(1300).as(m_content).grow()); }

void AlliancesDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  ShowPages();
}

void AlliancesDialog::ShowPages() {
  const int64_t own = m_ownAllianceId = LocalPlayer()->AllianceId;
  const bool showsOther = m_startingAllianceId != 0 && m_startingAllianceId != own;
  const auto info = [](int64_t id) { return Build<AllianceInfoPage>(id, false); };
  N last = showsOther ? info(m_startingAllianceId) : Build<SearchAlliancesPage>();
  const char* const lastTitle = showsOther ? "TID_CORP_TAB_OTHER_CORP" : "TID_CORP_TAB_SEARCH_NEW";
  while (m_content.ItemCount() > 0) Destroy(m_content.Item(0));
  Add(m_content,
      own ? WithTabs(m_tabs, {"TID_CORP_TAB_MY_CORP", "TID_CORP_TAB_SEARCH_CORP", lastTitle}, info(own).grow(),
                     Build<RecommendedAlliancesPage>().grow(), last.grow())
          : WithTabs(m_tabs, {"TID_CORP_TAB_SEARCH_CORP", "TID_CORP_TAB_CREATE_CORP", lastTitle},
                     Build<RecommendedAlliancesPage>().grow(), Build<CreateOrEditAlliancePage>().grow(), last.grow()));
  m_tabs->SetCurrentPage(showsOther ? 2 : 0);
}

/// Who has joined an alliance or has left his gets other pages.
void AlliancesDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (m_ownAllianceId == LocalPlayer()->AllianceId) return;
  m_startingAllianceId = 0;
  ShowPages();
}

void ShowAlliance(int64_t allianceId) {
  auto* const open = GetOpen<AlliancesDialog>();
  if (open && !FindDialogOver(*open)) open->ShowAllianceFromSearchResult(allianceId);
  else Open<AlliancesDialog>(allianceId);
}

// A tab's pages lie in its column, and only the last one shows.

Widget AlliancesDialog::OpenPage() {
  const Widget column = m_tabs->Pages[size_t(m_tabs->CurrentTab)];
  column.Item(column.ItemCount() - 1).Show(false);
  return column;
}

void AlliancesDialog::ShowAllianceFromSearchResult(int64_t allianceId) {
  Add(OpenPage(), Build<AllianceInfoPage>(allianceId, true).grow());
}

void AlliancesDialog::ShowEditAlliance(const LogicAlliance& alliance) {
  Add(OpenPage(), Build<CreateOrEditAlliancePage>(&alliance).grow());
}

void AlliancesDialog::GoBack() {
  const Widget column = m_tabs->Pages[size_t(m_tabs->CurrentTab)];
  if (column.ItemCount() < 2) return;
  Destroy(column.Item(column.ItemCount() - 1));
  column.Item(column.ItemCount() - 1).Show(true);
}

bool MayHaveAlliance() {
  const int unlockLevel = Globals().AlliancesUnlockLevel;
  const bool isUnlocked = LocalPlayer()->XPManager.GetLevel() + 1 >= unlockLevel;
  if (!isUnlocked) AddHUDMessage(Loc("TID_CORP_UNLOCK_INFO", unlockLevel), true);
  return isUnlocked;
}

N BackRow() {
  N face = row(img("icons/previous", 40), txt("TID_UI_BACK", "head"));
  return btn([] { AlliancesDialog::Instance->GoBack(); }, face.gap(20)).tint("cyan").pad(8, 8).name("back");
}

// What the server tells

template <class Page> void AlliancesDialog::ForEach(auto tell) const {
  for (const Widget& column : m_tabs->Pages)
    for (size_t i = 0; i < column.ItemCount(); ++i)
      if (Page* const page = column.Item(i).As<Page>()) tell(*page);
}

void AlliancesDialog::OnAllianceDataReceived(int64_t allianceId, const LogicAlliance& alliance) {
  ForEach<AllianceInfoPage>([&](AllianceInfoPage& page) {
    if (page.AllianceId == allianceId) page.OnAllianceDataReceived(alliance);
  });
}

void AlliancesDialog::OnRecommendedAlliancesReceived(const std::vector<LogicAllianceHeader>& alliances) {
  ForEach<RecommendedAlliancesPage>(
      [&](RecommendedAlliancesPage& page) { page.OnRecommendedAlliancesRetrieved(alliances); });
}

void AlliancesDialog::OnSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances) {
  ForEach<SearchAlliancesPage>([&](SearchAlliancesPage& page) { page.OnSearchResultsRetrieved(alliances); });
}

// A line of a list

N AllianceItem::View() {
  const auto show = [this] {
    if (AlliancesDialog::Instance) AlliancesDialog::Instance->ShowAllianceFromSearchResult(m_allianceId);
  };
  N members = row(img("icons/alliance", 32).tint("mist"), txt("", "small").as(m_members)).gap(8);
  N relics = row(img("icons/relic", 32), txt("", "small").as(m_relics)).gap(8).as(m_relicsArea);
  N names = col(txt().fit(28).as(m_name), row(std::move(members), std::move(relics)).gap(28)).gap(4);
  return btn(show, row(Build(m_badge, 96.f), names.grow(), img("icons/next", 40).tint("cyan")).gap(24).pad(20, 8))
      .frame("frame/row");
}

void AllianceItem::SetElement(const LogicAllianceHeader& entry) {
  m_allianceId = entry.m_allianceId;
  m_badge->SetBadge(entry.m_badge, entry.AllianceLevel);
  m_name.SetText(entry.m_allianceName, Trust::None);
  m_members.SetText(AmountOf(entry.m_numMembers, entry.GetMaxAllowedMembers()));
  m_relics.SetText(Amount(entry.m_numRelics));
  m_relicsArea.Show(entry.m_numRelics > 0);
  Root.SetTint(FindColour(entry.m_allianceId == LocalPlayer()->AllianceId ? "own" : "edge"));
}
