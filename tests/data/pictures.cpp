#include "tests/data/pictures.h"

#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/alliancedata.h"
#include "logic/players/distinctiondata.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/stationdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/stardata.h"

std::map<std::string, std::string> ListPictures() {
  std::map<std::string, std::string> pictures;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto add = [&](const LogicData& row, std::string_view folder, std::string_view name) {
    if (!name.empty()) pictures.emplace(Text(folder, name), row.m_name);
  };
  const auto addPortraits = [&](const auto& rows) {
    for (const LogicData& row : rows) add(row, "portraits/", row.ConceptImage);
  };

  addPortraits(tables.m_lstStarData);
  for (const LogicStarData& star : tables.m_lstStarData) {
    for (const std::string& model : star.Models) add(star, "Stars/", model);
    add(star, "Stars/", star.Icon);
    add(star, "stars/", star.SupernovaFX);
  }
  addPortraits(tables.m_lstPlanetData);
  for (const LogicPlanetData& planet : tables.m_lstPlanetData)
    for (const std::string& folder : planet.ModelFolders) add(planet, "planets/", folder + "/lv0");
  for (const LogicProjectileData& projectile : tables.m_lstProjectiles)
    for (const auto* path : {&projectile.Model, &projectile.LaunchFX, &projectile.ImpactFX, &projectile.DestroyedFX})
      add(projectile, "", *path);
  addPortraits(tables.m_lstSpaceBuildingData);
  for (const LogicSpaceBuildingData& building : tables.m_lstSpaceBuildingData)
    for (const auto* name :
         {&building.Model, &building.PrefabModel, &building.PrefabModel_BuildMenu, &building.StargateModel})
      add(building, "spacebuildings/", *name);
  addPortraits(tables.m_lstKorvathStationData);
  for (const LogicKorvathStationData& station : tables.m_lstKorvathStationData) {
    add(station, "korvathStations/", station.Model);
    add(station, "vfx/", station.WeaponFx);
  }

  addPortraits(tables.m_lstShipData);
  for (const LogicCapitalShipData& ship : tables.m_lstShipData) {
    add(ship, "module_fx/", ship.SpawnFx);
    if (ship.Model.starts_with('!')) add(ship, "ships/", ship.Model.substr(1));  // one for all levels
    for (int level = 1; level <= ship.m_levels; ++level) {
      const int shown = ship.MaxDisplayLevels ? std::min(level, ship.MaxDisplayLevels) : level;
      if (!ship.Model.starts_with('!')) add(ship, "ships/", Text(ship.Model, "_lv", shown));
      if (!ship.CanBeBuilt) continue;
      add(ship, "ships/", Text(ship.m_name, "_lv", level));  // in lists of designs
      add(ship, "ships/modules/", Text(ship.m_name, "_lv", level));
    }
  }
  addPortraits(tables.m_lstModuleData);
  for (const LogicModuleData& module : tables.m_lstModuleData) {
    add(module, "modules/", module.Icon);
    if (module.WeaponEffectType == "bullets") add(module, "vfx/", module.WeaponFx);
    for (const auto* effect : {&module.ClientActivationFx, &module.ActivateFX, &module.SustainedFX})
      add(module, "module_fx/", *effect);
  }

  for (const LogicArtifactData& artifact : tables.m_lstArtifactData) add(artifact, "artifacts/", artifact.Model);
  pictures.emplace(tables.Globals.RelicModel, "RelicModel");
  for (const LogicBadgeIconData& icon : tables.m_lstBadgeIconData) {
    add(icon, "badges/", icon.IconFile);
    add(icon, "badges/", icon.OutlineFile);
  }
  for (const LogicDistinctionData& distinction : tables.m_lstDistinctions)
    add(distinction, "badges/playerBadges/", distinction.Icon);
  for (const LogicLanguageData& language : tables.m_lstLanguages) add(language, "languages/", language.Code);
  return pictures;
}
