#include "client/dialogs/alliances/findpages.h"

#include "client/dialogs/alliances/alliances.h"
#include "engine/base/utf.h"
#include "engine/ui/field.h"
#include "logic/core/datatables.h"
#include "logic/players/alliancedata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"

std::string GetRegionName(int region) {
  const auto& rows = LogicDataTables::Instance->m_lstRegions;
  if (size_t(region) >= rows.size()) return Loc("TID_CORP_REGION_ANY");
  const std::string& name = rows[size_t(region)].m_name;
  std::string id = "TID_CORP_REGION_";
  for (const char letter : name) id += letter == ' ' ? '_' : char(std::toupper(uint8_t(letter)));
  const std::string text = Loc(id);
  return text.empty() ? name : text;
}

// Regions

N SelectRegionDialog::View() { return Window("TID_UI_REGION", List(m_regions).h(900).grow()); }

/// The first row is for all who don't mind. The others follow by name.
void SelectRegionDialog::Show(std::function<void(int region)> callback, bool showAnyOption) {
  m_callback = std::move(callback);
  if (showAnyOption) AddEntry(-1, "BluePreset_Light");
  AddEntry(0, "GreenPreset_Light");
  std::vector<int> rows;
  for (int i = 1; i < int(LogicDataTables::Instance->m_lstRegions.size()); ++i) rows.push_back(i);
  std::ranges::sort(rows, ComesBefore, GetRegionName);
  for (const int region : rows) AddEntry(region, "snow");
  m_regions->ScrollTo(s_scrollPosition, 0);
}

void SelectRegionDialog::AddEntry(int region, std::string_view ink) {
  const auto choose = [this, region] {
    if (Closing) return;
    m_callback(region);
    OnCancelled();
  };
  Add(m_regions->Container,
      btn(choose, txt(GetRegionName(region)).ink(ink).pad(28, 20)).frame("frame/row").tint("edge"));
}

void SelectRegionDialog::HandleCancel() { s_scrollPosition = m_regions->GetScrollPosY(); }

static N RegionButton(Widget& name, std::function<void()> press) {
  return row(txt("TID_UI_REGION").fit(28).grow(), Button(" ", "edge", std::move(press)).w(380).name("region").as(name))
      .gap(16)
      .pad(20, 10)
      .frame("frame/row")
      .tint("edge");
}

// The list of answers

N AllianceList::View() {
  N waiting = col(gap(), row(gap(), img("LoadingGalaxy", 260), gap()), gap());
  return stack(List(m_list), waiting.off().as(m_waiting),
               txt("TID_CORP_NONE_FOUND", "small").align(0.5f).off().as(m_none));
}

void AllianceList::Wait() {
  m_list->DeleteAllItems();
  m_waiting.Show(true);
  m_none.Show(false);
}

void AllianceList::Show(const std::vector<LogicAllianceHeader>& alliances) {
  m_waiting.Show(false);
  m_none.Show(alliances.empty());
  Sync<AllianceItem>(m_list->Container, alliances,
                     [](AllianceItem& item, const LogicAllianceHeader& alliance) { item.SetElement(alliance); });
}

// Recommended alliances

N RecommendedAlliancesPage::View() {
  const auto choose = [this] {
    Toggle<SelectRegionDialog>(
        [page = Ref(this)](int region) {
          if (page) page->Ask(region);
        },
        false);
  };
  return col(RegionButton(m_region, choose), Build(m_results).grow()).gap(16);
}

void RecommendedAlliancesPage::Ask(int region) {
  SetButtonText(m_region, GetRegionName(region));
  m_results->Wait();
  LogicMessageAskForRecommendedAlliances request;
  request.Region = region;
  ClientApplication::Instance->SendMessageToServer(request);
}

// Search

N SearchAlliancesPage::View() {
  const auto choose = [this] {
    Toggle<SelectRegionDialog>(
        [page = Ref(this)](int region) {
          if (page) page->m_regionRow = region;
        },
        true);
  };
  const auto range = [](std::string_view icon, Ref<NumberCounterUI>& min, Ref<NumberCounterUI>& max) {
    return row(img(icon, 44).tint("mist"), gap(), Build(min), txt("–"), Build(max))
        .gap(14)
        .pad(16, 8)
        .frame("frame/row")
        .tint("edge");
  };
  N term = field(Globals().MaxAllianceNameLength).name("term").as(m_term).on(Event::Submit, [this](const Pointer&) {
    OnSearchClicked();
  });
  return col(txt("TID_UI_NAME", "small"), std::move(term), RegionButton(m_region, choose),
             range("icons/alliance", m_minMembers, m_maxMembers),
             range("icons/influence", m_minInfluence, m_maxInfluence),
             Button("icons/search", "TID_CORP_TAB_SEARCH_NEW", "own", [this] { OnSearchClicked(); })
                 .name("search")
                 .as(m_search),
             Build(m_results).grow())
      .gap(14);
}

/// Each pair stays in order: one number pushes the other.
static void Pair(Ref<NumberCounterUI> min, Ref<NumberCounterUI> max, int lowest, int highest, int step,
                 int initialMax) {
  min->Initialize(lowest, highest - step, step, lowest, [=](int value) {
    if (value >= max->GetCurrentValue()) max->SetCurrentValue(value + step);
  });
  max->Initialize(lowest + step, highest, step, initialMax, [=](int value) {
    if (min->GetCurrentValue() >= value) min->SetCurrentValue(value - step);
  });
}

static int GetMostMembers() { return LogicDataTables::Instance->m_lstAllianceLevels.back().MaxMembers; }

void SearchAlliancesPage::OnStart() {
  const LogicGlobals& globals = Globals();
  Pair(m_minMembers, m_maxMembers, 1, GetMostMembers(), 1, GetMostMembers());
  Pair(m_minInfluence, m_maxInfluence, 0, globals.CorpSearchInfluenceMax, globals.CorpSearchInfluenceIncrement,
       globals.CorpSearchInfluenceDefault);
}

void SearchAlliancesPage::OnUpdate() {
  SetButtonText(m_region, GetRegionName(m_regionRow));
  m_search.Show(CanStartSearch());
}

bool SearchAlliancesPage::CanStartSearch() const {
  return m_term.As<Field>()->GetText().find_first_not_of(' ') != std::string::npos || m_regionRow >= 0 ||
         m_minInfluence->GetCurrentValue() > 0 ||
         m_maxInfluence->GetCurrentValue() < Globals().CorpSearchInfluenceMax || m_minMembers->GetCurrentValue() > 1 ||
         m_maxMembers->GetCurrentValue() < GetMostMembers();
}

void SearchAlliancesPage::OnSearchClicked() {
  if (m_searching || !CanStartSearch()) return;
  m_searching = true;
  m_results->Wait();
  LogicMessageSearchForAlliance request;
  request.SearchTerm = m_term.As<Field>()->GetText();
  request.Region = m_regionRow;
  request.MinMembers = m_minMembers->GetCurrentValue();
  request.MaxMembers = m_maxMembers->GetCurrentValue();
  request.MinInfluence = m_minInfluence->GetCurrentValue();
  request.MaxInfluence = m_maxInfluence->GetCurrentValue();
  ClientApplication::Instance->SendMessageToServer(request);
}

void SearchAlliancesPage::OnSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances) {
  m_searching = false;
  m_results->Show(alliances);
}
