#pragma once

#include "client/dialogs/players/badge.h"
#include "client/player/spendbutton.h"
#include "client/ui/controls.h"
#include "logic/players/alliance/alliance.h"

/// Makes a badge of a symbol, a border and their colours.
class EditBadgePage : public Panel {
 public:
  explicit EditBadgePage(std::function<void()> done) : m_done(std::move(done)) {}

  void SetBadge(LogicBadge badge);
  LogicBadge GetBadge() const { return m_shown; }

  N View() override;

 private:
  N Pictures(int layer);
  N Colours(int layer);
  void Mark() const;

  const std::function<void()> m_done;
  LogicBadge m_shown = LogicBadge::GetDefaultBadge();
  Ref<CorporationBadge> m_badge;
  Widget m_pictures[2], m_colours[2];  // of the symbol and of the border
};

/// Founds an alliance, or changes what the player's own one says of itself.
class CreateOrEditAlliancePage : public Panel {
 public:
  explicit CreateOrEditAlliancePage(const LogicAlliance* allianceToEdit = nullptr);

  N View() override;
  void OnStart() override;

 private:
  N MainView();
  void Refresh() const;
  void ChangeMinInfluence(bool isUp);
  void OnEditClicked();
  void OnCreateClicked();
  bool MayCreate() const;
  void ShowBadgeEditor(bool isShown);

  const bool m_isEdited;
  LogicAllianceHeader m_header;
  std::string m_description;
  LogicAlliance::AllianceJoinType m_joinType = LogicAlliance::AllianceJoinType::OpenToAll;
  int m_region = 0, m_minInfluence = 0;

  Widget m_main, m_name, m_descriptionField, m_regionName, m_joinTypeText, m_minInfluenceText, m_less, m_more;
  Ref<CorporationBadge> m_badge;
  Ref<EditBadgePage> m_badgeEditor;
};

std::string_view GetAllianceJoinTypeDescription(LogicAlliance::AllianceJoinType type);  // a text id
