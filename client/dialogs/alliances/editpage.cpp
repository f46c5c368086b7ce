#include "client/dialogs/alliances/editpage.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/alliances/findpages.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "engine/ui/field.h"
#include "logic/core/datatables.h"
#include "logic/core/text.h"
#include "logic/players/alliancedata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"

using JoinType = LogicAlliance::AllianceJoinType;

std::string_view GetAllianceJoinTypeDescription(JoinType type) {
  return type == JoinType::OpenToAll     ? "TID_CORP_TYPE_OPEN"
         : type == JoinType::ApplyToJoin ? "TID_CORP_TYPE_REQUEST"
                                         : "TID_CORP_TYPE_CLOSED";
}

static N Hero(Ref<CorporationBadge>& badge, float size) {
  constexpr vec2 middle{0.5f, 0.5f};
  return stack(img("badgelight", size).place({middle, middle, middle, {}, {size, size}}), Build(badge, size))
      .w(size)
      .h(size);
}

// The badge

/// Symbols and their colours lie on the first layer of the data, borders on the second.
static uint8_t& GetPicture(LogicBadge& badge, int layer) { return layer ? badge.BorderIdx : badge.SymbolIdx; }
static uint8_t& GetColour(LogicBadge& badge, int layer) { return layer ? badge.Color2Idx : badge.Color1Idx; }

N EditBadgePage::View() {
  return col(row(gap(), Hero(m_badge, 300), gap()).pad(0, 30), Heading("TID_UI_SYMBOL"), Pictures(0), Colours(0),
             Heading("TID_UI_BORDER"), Pictures(1), Colours(1), gap(),
             Button("TID_OK", "own", m_done).name("badge-done"))
      .gap(14);
}

N EditBadgePage::Pictures(int layer) {
  N all = wrap().gap(8).cell(100);
  for (const LogicBadgeIconData& icon : LogicDataTables::Instance->m_lstBadgeIconData) {
    if ((icon.Layer != 0) != (layer != 0)) continue;
    const auto choose = [this, layer, row = uint8_t(icon.m_dataIndex)] {
      GetPicture(m_shown, layer) = row;
      SetBadge(m_shown);
    };
    N picture = row(gap(), img("badges/" + icon.IconFile, 76).tint("white"), gap()).pad(0, 8);
    all.add(btn(choose, std::move(picture)).frame("frame/tile").name(std::to_string(icon.m_dataIndex)));
  }
  return all.as(m_pictures[layer]);
}

N EditBadgePage::Colours(int layer) {
  N all = row().gap(10);
  for (const LogicBadgeColorData& colour : LogicDataTables::Instance->m_lstBadgeColorData) {
    if ((colour.Layer != 0) != (layer != 0)) continue;
    const auto choose = [this, layer, row = uint8_t(colour.m_dataIndex)] {
      GetColour(m_shown, layer) = row;
      SetBadge(m_shown);
    };
    Widget swatch;
    N face = N().frame("frame/swatch").h(58).as(swatch);
    swatch.SetTint(GetBadgeColour(colour));
    all.add(btn(choose, stack(std::move(face)).pad(8, 8))
                .frame("frame/tile")
                .name(std::to_string(colour.m_dataIndex))
                .w(0)
                .grow());
  }
  return all.as(m_colours[layer]);
}

void EditBadgePage::SetBadge(LogicBadge badge) {
  badge.Validate();
  m_shown = badge;
  m_badge->SetBadge(badge);
  Mark();
}

void EditBadgePage::Mark() const {
  static const Input s_on("on");
  const auto mark = [](const Widget& choices, int chosen) {
    for (size_t i = 0; i < choices.ItemCount(); ++i) {
      const Widget choice = choices.Item(i);
      const bool isChosen = choice.Get()->Name == std::to_string(chosen);
      choice.Set(s_on, isChosen);
      choice.SetTint(FindColour(isChosen ? "cyan" : "edge"));
    }
  };
  LogicBadge badge = m_shown;
  for (int layer = 0; layer < 2; ++layer) {
    mark(m_pictures[layer], GetPicture(badge, layer));
    mark(m_colours[layer], GetColour(badge, layer));
  }
}

// The alliance

CreateOrEditAlliancePage::CreateOrEditAlliancePage(const LogicAlliance* allianceToEdit) : m_isEdited(allianceToEdit) {
  if (!allianceToEdit) return;
  m_header = allianceToEdit->m_header;
  m_description = allianceToEdit->m_description;
  m_joinType = allianceToEdit->JoinType;
  m_region = allianceToEdit->AllianceRegion;
  m_minInfluence = allianceToEdit->MinInfluenceToJoin;
}

N CreateOrEditAlliancePage::View() {
  return stack(MainView().as(m_main), Build(m_badgeEditor, [this] {
                 m_header.m_badge = m_badgeEditor->GetBadge();
                 ShowBadgeEditor(false);
               }));
}

N CreateOrEditAlliancePage::MainView() {
  const auto setting = [](N name, N control) {
    return row(name.fit(28).grow(), std::move(control)).gap(16).pad(20, 8).frame("frame/row").tint("edge");
  };
  const auto chooseRegion = [this] {
    Toggle<SelectRegionDialog>(
        [page = Ref(this)](int region) {
          if (page) page->m_region = region, page->Refresh();
        },
        false);
  };
  const auto nextJoinType = [this] {
    m_joinType = m_joinType == JoinType::OpenToAll     ? JoinType::ApplyToJoin
                 : m_joinType == JoinType::ApplyToJoin ? JoinType::InviteOnly
                                                       : JoinType::OpenToAll;
    Refresh();
  };
  N influence = row(StepButton("icons/minus", [this] { ChangeMinInfluence(false); }).name("less-influence").as(m_less),
                    StepButton("icons/plus", [this] { ChangeMinInfluence(true); }).name("more-influence").as(m_more))
                    .gap(16);
  // It stays for good.
  N chosenName = m_isEdited ? txt(Escape(m_header.m_allianceName), "strong").fit(28)
                            : field(Globals().MaxAllianceNameLength).name("alliance-name").as(m_name);
  N name = col(gap(), txt("TID_UI_NAME", "small"), std::move(chosenName), gap());
  Ref<SpendButton> create;
  N done = m_isEdited ? Button("TID_OK", "own", [this] { OnEditClicked(); }) : SpendCRButton(create, "TID_UI_CREATE");
  if (create) {
    create->SetPrice(Globals().CorporationCreationCost, "ccorp");
    create->IsSpendValidCallback = [this] { return MayCreate(); };
    create->SpendSuccessCallback = [page = Ref(this)] {
      if (page) page->OnCreateClicked();
    };
  }
  // The field takes a quarter of what the server does, but nothing is cut that stands there already.
  const int limit = std::max(Globals().MaxAllianceDescriptionLength / 4, GetUtf16Length(m_description));
  return col(m_isEdited ? BackRow() : N().off(),
             row(btn([this] { ShowBadgeEditor(true); }, Hero(m_badge, 280)).name("edit-badge"), name.gap(10).grow())
                 .gap(60)
                 .pad(40, 40),
             txt("TID_UI_DESCRIPTION", "small"), area(limit).h(200).as(m_descriptionField),
             setting(txt("TID_UI_REGION"), Button(" ", "edge", chooseRegion).w(420).as(m_regionName)),
             setting(txt("TID_UI_WHO_MAY_JOIN"),
                     Button(" ", "edge", nextJoinType).each().w(420).name("join-type").as(m_joinTypeText)),
             setting(txt(" ").as(m_minInfluenceText), std::move(influence)), gap(), done.name("done"))
      .gap(12);
}

void CreateOrEditAlliancePage::OnStart() {
  m_descriptionField.As<Field>()->SetText(m_description);
  ShowBadgeEditor(false);
  Refresh();
}

void CreateOrEditAlliancePage::ShowBadgeEditor(bool isShown) {
  m_main.Show(!isShown);
  m_badgeEditor->Root.Show(isShown);
  if (isShown) m_badgeEditor->SetBadge(m_header.m_badge);
  m_badge->SetBadge(m_header.m_badge);
}

void CreateOrEditAlliancePage::Refresh() const {
  SetButtonText(m_regionName, GetRegionName(m_region));
  SetButtonText(m_joinTypeText, Loc(GetAllianceJoinTypeDescription(m_joinType)));
  m_minInfluenceText.SetText(Loc("TID_CORP_INFO_MININFLUENCE_VAL", Amount(m_minInfluence)));
  m_less.SetTouchable(m_minInfluence > 0);
  m_more.SetTouchable(m_minInfluence < Globals().CorpMaxMinInfluence);
}

/// Small steps below the bound, large ones above it. From an old value in between, to the next of today's.
void CreateOrEditAlliancePage::ChangeMinInfluence(bool isUp) {
  const LogicGlobals& globals = Globals();
  const int bound = globals.CorpMinInfluenceDiv;
  const bool isSmall = isUp ? m_minInfluence < bound : m_minInfluence <= bound;
  const int step = globals.CorpMinInfuenceIncrements[isSmall ? 0 : 1];
  const int next = (isUp ? m_minInfluence / step + 1 : (m_minInfluence - 1) / step) * step;
  m_minInfluence = std::clamp(next, 0, globals.CorpMaxMinInfluence);
  Refresh();
}

bool CreateOrEditAlliancePage::MayCreate() const {
  if (!MayHaveAlliance()) return false;
  return GetUtf16Length(m_name.As<Field>()->GetText()) >= Globals().MinAllianceNameLength ||
         Fail("TID_HUD_CORP_NAME_TOO_SHORT");
}

void CreateOrEditAlliancePage::OnEditClicked() {
  LogicMessageEditAlliance request;
  request.AllianceEditInfo = m_header;
  request.NewDescription = m_descriptionField.As<Field>()->GetText();
  request.NewJoinType = uint8_t(m_joinType);
  request.Region = m_region;
  request.MinInfluence = m_minInfluence;
  ClientApplication::Instance->SendMessageToServer(request);
  AlliancesDialog::Instance->GoBack();
}

void CreateOrEditAlliancePage::OnCreateClicked() {
  LogicMessageCreateAlliance request;
  request.AllianceToCreate = m_header;
  request.AllianceToCreate.m_allianceName = m_name.As<Field>()->GetText();
  request.Description = m_descriptionField.As<Field>()->GetText();
  request.JoinType = uint8_t(m_joinType);
  request.Region = m_region;
  request.MinInfluence = m_minInfluence;
  Buy(request, {LogicCommand::Price::Credits, Globals().CorporationCreationCost});
  Run(Rest(m_main, 3));  // the answer brings another page
}
