#include "client/dialogs/players/diplomacy.h"

#include "client/dialogs/players/actions.h"
#include "client/player/queries.h"
#include "client/player/spending.h"
#include "client/ui/commondialogs.h"
#include "client/view/highlighter.h"
#include "client/view/object.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuilding.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/social.h"

// Rows: a player, and what one can answer or ask

namespace {

class PlayerItem : public Panel {
 public:
  void SetPlayer(const LogicPlayerInfo& player) {
    m_player = player;
    m_level->RefreshForCustomPlayer(player);
    m_name.SetText(player.PlayerName, Trust::None);
  }

 protected:
  template <class... Pieces> N Row(Pieces&&... pieces) {
    return btn([this] { ShowPlayerActions(m_actions, Root, m_player); },
               row(Build(m_level, 84.f), txt().fit(28).as(m_name).grow(), std::forward<Pieces>(pieces)...)
                   .gap(12)
                   .pad(20, 8))
        .frame("frame/row")
        .tint("edge");
  }
  N Choice(std::string_view text, std::string_view tint, std::function<void()> click) const {
    return Button(text, tint, std::move(click)).w(244).h(80);
  }
  /// The same message accepts, rejects and takes back.
  void Respond(bool response) const {
    LogicMessageRespondToDiplomacyRequest message;
    message.requestingPlayerId = m_player.PlayerID;
    message.response = response;
    message.buildingIndex = DiplomacyLinkDialog::Instance->GetBuildingIndex();
    ClientApplication::Instance->SendMessageToServer(message);
  }

  LogicPlayerInfo m_player;

 private:
  Ref<PlayerLevelIndicator> m_level;
  Widget m_name;
  PopupToggle m_actions;
};

class IncomingDiplomacyRequestItem : public PlayerItem {
 public:
  N View() override {
    return Row(Choice("TID_UI_REJECT", "edge", [this] { Respond(false); }),
               Choice("TID_UI_ACCEPT", "green", [this] { Respond(true); }));
  }
};

class OutgoingDiplomacyRequestItem : public PlayerItem {
 public:
  N View() override {
    return Row(img("icons/time", 44).tint("mist"), Choice("TID_UI_CANCEL", "edge", [this] { Respond(false); }));
  }
};

class RecommendedPlayerItem : public PlayerItem {
 public:
  N View() override {
    return Row(Choice("TID_DIPLOMACY_DLG_ASK", "own", [this] {
      LogicMessageRequestDiplomacyContact request;
      request.targetPlayerId = m_player.PlayerID;
      request.buildingIndex = DiplomacyLinkDialog::Instance->GetBuildingIndex();
      ClientApplication::Instance->SendMessageToServer(request);
    }));
  }
};

}  // namespace

/// New rows for other players: a press that began on one never counts for the next.
template <class Item> static void ShowPlayers(const Widget& list, const std::vector<LogicPlayerInfo>& players) {
  while (list.ItemCount() > 0) Destroy(list.Item(0));
  for (const LogicPlayerInfo& player : players) Make<Item>(list)->SetPlayer(player);
}

// The dialog

N DiplomacyLinkDialog::View() {
  N requests = col(List(m_incoming), N().h(3).frame("frame/bar").as(m_line), col().as(m_outgoing)).gap(16);
  N recommended = stack(List(m_recommended), txt("TID_DIPLOMACY_DLG_NOBODY").wrap().off().as(m_nobody)).h(1200);
  N noDiplomacy = col(txt("TID_ROW_BLD_DIPLOMACYCENTER_INFO", "small").wrap(), recommended.grow()).gap(16);
  return Window("TID_UI_DIPLOMACY", LinkView().grow().off().as(m_areas[LinkArea]),
                requests.grow().off().as(m_areas[RequestsArea]), noDiplomacy.grow().off().as(m_areas[NoDiplomacyArea]));
}

N DiplomacyLinkDialog::LinkView() {
  N figures = row(img("icons/time", 36).tint("mist"), txt("", "number").size(30).as(m_duration), N().w(12),
                  img("icons/credits", 36), txt("", "number").size(30).as(m_totalCredits));
  N partner =
      row(Build(m_partnerLevel, 140.f), col(txt("", "title").fit(28).as(m_partnerName), figures.gap(10)).gap(10).grow(),
          img("icons/next", 40).tint("cyan"));
  N strip = btn([this] { ShowPlayerActions(m_actions, m_partnerStrip, m_partner); }, partner.gap(28).pad(26, 20));
  return col(strip.frame("frame/tile").tint("edge").name("partner").as(m_partnerStrip), Build(m_income), gap(),
             Button("TID_DIPLOMACY_DLG_END_RELATIONS", "red", [this] { OnEndRelationsClicked(); }))
      .gap(16);
}

void DiplomacyLinkDialog::Show(const LogicSpaceBuilding& building) {
  m_buildingId = building.ObjectID;
  CreateHighlighter(Root, ViewOf<ClientObject>(&building));
}

bool DiplomacyLinkDialog::IsAbout(const LogicGameObject& building) const { return building.ObjectID == m_buildingId; }

uint8_t DiplomacyLinkDialog::GetBuildingIndex() const {
  const auto* const building = FindObject<LogicSpaceBuilding>(m_buildingId);
  return building ? building->GetDiplomacyBuildingIndex() : 255;
}

DiplomacyLinkDialog::Areas DiplomacyLinkDialog::FindArea(const LogicSpaceBuilding& building) const {
  const LogicDiplomacyManager& diplomacy = LocalPlayer()->DiplomacyManager;
  const int64_t partnerId = building.LinkedDiplomacyPlayerId;
  if (partnerId != 0) return diplomacy.PlayerInfos.contains(partnerId) ? LinkArea : NoArea;
  const bool hasAsked = diplomacy.HasOutgoingRequestForBuilding(building.GetDiplomacyBuildingIndex());
  // Without a free slot the link comes with the next tick: he need look for nobody.
  const bool isAlone = diplomacy.m_incomingRequests.empty() && !hasAsked && diplomacy.HasFreeDiplomacySlots();
  return isAlone ? NoDiplomacyArea : RequestsArea;
}

void DiplomacyLinkDialog::OnUpdate() {
  Dialog::OnUpdate();
  const auto* const building = FindObject<LogicSpaceBuilding>(m_buildingId);
  if (!building) {
    m_income->Root.Show(false);  // its numbers may go while the dialog fades
    return OnCancelled();
  }
  const Areas area = FindArea(*building);
  if (std::exchange(m_area, area) != area && area == NoDiplomacyArea)
    ClientApplication::Instance->SendMessageToServer(LogicMessageAskForRecommendedDiplomacyPlayers());
  for (int i = 0; i < NumAreas; ++i) m_areas[i].Show(i == area);
  if (area == LinkArea) RefreshExistingLinkDisplay(building->LinkedDiplomacyPlayerId);
  if (area == RequestsArea) RefreshIncomingAndOutgoingDisplay();
}

void DiplomacyLinkDialog::RefreshExistingLinkDisplay(int64_t partnerId) {
  LogicDiplomacyManager& diplomacy = LocalPlayer()->DiplomacyManager;
  m_partner = diplomacy.PlayerInfos.at(partnerId);
  m_partnerLevel->RefreshForCustomPlayer(m_partner);
  m_partnerName.SetText(m_partner.PlayerName, Trust::None);
  auto& contacts = diplomacy.m_diplomacyContacts;
  const auto contact = std::ranges::find(contacts, partnerId, &DiplomacyContact::playerId);
  m_income->Root.Show(contact != contacts.end());
  if (contact == contacts.end()) return;
  m_duration.SetText(Duration(LogicTime::GetSecondsSinceTimestamp(contact->tsContactEstablished)));
  m_totalCredits.SetText(Amount(contact->totalTaxCollected));
  m_income->SetReports(Credits, contact->IncomeHistory);
}

void DiplomacyLinkDialog::OnEndRelationsClicked() const {
  ShowConfirmDialog(Loc("TID_DIPLOMACY_DLG_CONFIRM_END_RELATIONS"), [id = m_partner.PlayerID](std::string_view) {
    if (!LocalPlayer()->DiplomacyManager.HasEstablishedDiplomaticRelationsWith(id)) return;
    LogicMessageRemoveDiplomacyContact message;
    message.targetPlayerId = id;
    ClientApplication::Instance->SendMessageToServer(message);
  });
}

/// Only of players of whom the server has told.
void DiplomacyLinkDialog::RefreshIncomingAndOutgoingDisplay() {
  constexpr float rowHeight = 110, mostUpright = 8 * rowHeight, between = 35;
  const LogicDiplomacyManager& diplomacy = LocalPlayer()->DiplomacyManager;
  std::vector<LogicPlayerInfo> incoming, outgoing;
  for (const int64_t id : diplomacy.m_incomingRequests)
    if (const auto info = diplomacy.PlayerInfos.find(id); info != diplomacy.PlayerInfos.end())
      incoming.push_back(info->second);
  if (const LogicPlayerInfo* const asked = diplomacy.GetOutgoingRequestForBuilding(GetBuildingIndex()))
    outgoing.push_back(*asked);

  const auto getIds = [](const std::vector<LogicPlayerInfo>& players) {
    std::vector<int64_t> ids;
    for (const LogicPlayerInfo& player : players) ids.push_back(player.PlayerID);
    return ids;
  };
  if (KeysChanged(m_incomingIds, getIds(incoming)))
    ShowPlayers<IncomingDiplomacyRequestItem>(m_incoming->Container, incoming);
  if (KeysChanged(m_outgoingIds, getIds(outgoing))) ShowPlayers<OutgoingDiplomacyRequestItem>(m_outgoing, outgoing);
  m_line.Show(!incoming.empty() && !outgoing.empty());
  const auto getHeight = [](const Widget& area) { return area.GetRect().Size().y; };
  const float room = getHeight(m_areas[RequestsArea]) - getHeight(m_outgoing) - between;
  m_incoming->Root.SetSize({-1, std::min(float(incoming.size()) * rowHeight, IsLandscape() ? room : mostUpright)});
}

void DiplomacyLinkDialog::ReceiveRecommendedPlayersList(const std::vector<LogicPlayerInfo>& players) {
  std::vector<LogicPlayerInfo> others = players;
  std::erase_if(others, [](const LogicPlayerInfo& player) {
    return player.PlayerID == LocalPlayer()->Id ||
           LocalPlayer()->DiplomacyManager.HasEstablishedDiplomaticRelationsWith(player.PlayerID);
  });
  ShowPlayers<RecommendedPlayerItem>(m_recommended->Container, others);
  m_nobody.Show(others.empty());
}
