#include "client/dialogs/inbox/offlinereport.h"

#include "client/dialogs/shipdesign.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "engine/ui/scroll.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/staticobjectnamesdata.h"
#include "net/client/clientapplication.h"
#include "net/client/clientutils.h"
#include "net/messages/requests/social.h"

using Report = LogicOfflinePlayerReport;

// The server names rows by their numbers. One that is not in the table has no text.
template <class Row> static const Row* FindRow(const std::vector<Row>& rows, int index) {
  return index >= 0 && index < std::ssize(rows) ? &rows[size_t(index)] : nullptr;
}

static N ViewGains(const Report& report) {
  const struct {
    int Amount;
    const char *Text, *Icon;
  } gains[] = {
      {report.TotalCREarnedFromDeliveries, "TID_OFFLINE_REPORT_DLG_CR_FROM_SHIPMENTS", "icons/credits"},
      {report.TotalCREarnedFromTax, "TID_OFFLINE_REPORT_DLG_CR_FROM_TAX", "icons/credits"},
      {report.TotalFuelEarnedFromDeliveries, "TID_OFFLINE_REPORT_DLG_FUEL_FROM_SHIPMENTS", "icons/hydrogen"},
      {report.MineralsCollected, "TID_OFFLINE_REPORT_DLG_MINERAL_COLLECTED", "icons/hydrogen"},
  };
  N view = wrap().cell(478).gap(12);
  for (const auto& gain : gains)
    if (gain.Amount > 0)
      view.add(row(img(gain.Icon, 52), txt(Loc(gain.Text, Amount(gain.Amount)), "strong").fit(28).grow())
                   .gap(18)
                   .pad(24, 20)
                   .frame("frame/row")
                   .tint("edge"));
  return view;
}

/// Influence that was won or lost in a red star, the place in a blue one.
static N ViewSupernova(const Report& report) {
  const int score = report.SupernovaStarScore;
  N result = report.SupernovaIsBlueStar
                 ? row(txt(Text("#", score), "title"))
                 : row(img("icons/influence", 56), txt(Text(score < 0 ? "" : "+", score), "title")).gap(16);
  N name = txt(Escape(report.SupernovaStarName), "title").fit(28);
  N kind = txt(report.SupernovaIsBlueStar ? "TID_BLUE_STAR" : "TID_RED_STAR", "small");
  return row(img(report.SupernovaIsBlueStar ? "Stars/BlueStar" : "Stars/RedStar", 180),
             col(std::move(name), std::move(kind)).gap(6).grow(), std::move(result))
      .gap(24)
      .pad(24, 14)
      .frame("frame/row")
      .tint("edge");
}

static N ViewUpgradedPlanet(const Report::OfflineReportPlanetUpgradedInfo& planet) {
  const auto* const usual = FindRow(LogicDataTables::Instance->m_lstStaticObjectNamesData, planet.PlanetNameIdx);
  const std::string name = !planet.PlanetCustomName.empty() ? planet.PlanetCustomName : usual ? usual->m_name : "";
  return row(img("icons/world", 48).tint("cyan"),
             txt(Loc("TID_OFFLINE_REPORT_DLG_PLANET_UPGRADED", name, planet.PlanetNewLevel + 1)).fit(28).grow())
      .gap(28)
      .pad(28, 16)
      .frame("frame/row")
      .tint("edge");
}

static N ViewLostShip(const Report::OfflineReportShipLostInfo& ship) {
  constexpr const char* stars[] = {"Stars/YellowStar", "Stars/RedStar", "Stars/WhiteStar", "Stars/BlueStar"};
  const auto* const data = FindRow(LogicDataTables::Instance->m_lstShipData, ship.ShipDataIndex);
  N picture = stack().w(60);
  if (data)
    picture.add(img(GetShipIcon(*data, std::clamp(ship.ShipUpgradeLevel, 0, data->m_levels - 1)), 60).tint("own"));
  N place = row().gap(10);
  if (ship.StarType >= 0 && ship.StarType < std::ssize(stars)) place.add(img(stars[ship.StarType], 36));
  place.add(txt(Escape(ship.StarName), "small"));
  const std::string name = !ship.ShipCustomName.empty() ? Escape(ship.ShipCustomName) : data ? Loc(data->TID) : "";
  return row(std::move(picture), col(txt(name).fit(28), std::move(place)).gap(2).grow(),
             txt("TID_UI_LOST").ink("RedPreset_Light"))
      .gap(22)
      .pad(22, 10)
      .frame("frame/row")
      .tint("red");
}

N OfflineReportDialog::View() {
  const Report& report = LocalPlayer()->OfflineReport;
  std::string time = ClientUtils::getFormattedTime(report.SecondsSinceLastLogin, true, true, false);
  if (time.ends_with(' ')) time.pop_back();
  N lastLogin = txt(Loc("TID_OFFLINE_REPORT_DLG_LAST_LOGIN", time), "small");
  if (report.SecondsSinceLastLogin < 1) lastLogin.off();

  N changes = col().gap(8);
  for (const auto& planet : report.PlanetUpgradeInfos) changes.add(ViewUpgradedPlanet(planet));
  for (const auto& ship : report.ShipLostInfos) changes.add(ViewLostShip(ship));
  constexpr size_t mostInView = 6;
  const size_t numChanges = std::min(changes.Get()->Children.size(), mostInView);

  N content = col(std::move(lastLogin), ViewGains(report)).gap(16);
  if (report.SupernovaStarId != 0) content.add(ViewSupernova(report));
  if (numChanges > 0) content.add(scroll(std::move(changes)).h(float(numChanges) * 100).grow());
  else content.add(gap());
  return Window("TID_UI_OFFLINE_REPORT", content.grow(), Button("TID_UI_CONTINUE", "own", [this] { OnCancelled(); }));
}

void OfflineReportDialog::HandleCancel() {
  ClientApplication::Instance->SendMessageToServer(LogicMessageConfirmOfflineReportSeen());
}
