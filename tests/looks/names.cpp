#include <doctest/doctest.h>

#include "engine/draw/look.h"
#include "engine/platform/sound.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/stardata.h"
#include "tests/data/pictures.h"
#include "tests/looks/faults.h"

/// What the client's code names: its pictures are no data, but they must exist as well.
static const char* const c_pictures[] = {"RadialIcon_Info",
                                         "RadialIcon_Move",
                                         "RadialIcon_ConfirmMove",
                                         "RadialIcon_AddWaypoint",
                                         "RadialIcon_BuildingSkill",
                                         "RadialIcon_Production",
                                         "RadialIcon_CancelMove",
                                         "RadialIcon_ClearRoute",
                                         "RadialIcon_Upgrade",
                                         "RadialIcon_ShipModules",
                                         "RadialIcon_FinishNow",
                                         "RadialIcon_Shipments",
                                         "RadialIcon_Colonize",
                                         "RadialIcon_PlayerInfo",
                                         "RadialIcon_Jump",
                                         "RadialIcon_VisitStar",
                                         "RadialIcon_RevealSector",
                                         "RadialIcon_ActivateTimeModulator",
                                         "RadialIcon_DeactivateTimeModulator",
                                         "CorpLeaderIcon",
                                         "CorpColeaderIcon",
                                         "CorpElderIcon",
                                         "CorpMemberIcon",
                                         "Stars/star_red",
                                         "Stars/star_blue",
                                         "Stars/star_white",
                                         "portraits/portrait_EmptySpace",
                                         "portraits/portrait_Asteroids",
                                         "portraits/portrait_AlphaRocket",
                                         "portraits/portrait_Planet",
                                         "portraits/portrait_Anomaly",
                                         "settings/icon2_round_in_game",
                                         "settings/facebook",
                                         "settings/instagram",
                                         "settings/twitter",
                                         "settings/twitch_tv",
                                         "settings/discord",
                                         "generic/credits_icon",
                                         "generic/fuel_icon",
                                         "UI/FleetIconDragGhost",
                                         "Skybox/VornaSkybox_Landscape",
                                         "moon",
                                         "module_fx/Offload_Fx",
                                         "stars/WhiteStarExplode_FX",
                                         "quad/cr",
                                         "quad/fuel"};

static const char* const c_sounds[] = {"UI_DialogOpenedSFX",
                                       "UI_DialogClosedSFX",
                                       "UI_TabClickSFX",
                                       "ObjectSelectionSFX",
                                       "ButtonClick",
                                       "SlideInSfx",
                                       "SlideOutSfx",
                                       "OnErrorSfx",
                                       "GainCreditsSfx",
                                       "GainHydrogenSfx",
                                       "GainCrystalsSfx",
                                       "LevelUpSfx",
                                       "SelectModuleSlotSfx",
                                       "SpeedUpProgressSfx",
                                       "ArtifactRewardsSfx",
                                       "PushNotificationSfx",
                                       "TutorialSectionSlideDownAutomatically",
                                       "PingSfx",
                                       "DefaultMusic",
                                       "RedStarMusic",
                                       "BlueStarMusic",
                                       "WhiteStarMusic"};

TEST_CASE("looks and sounds can be read") {
  for (const std::string& fault : g_faults) FAIL_CHECK(fault);
}

TEST_CASE("whatever the data or the code names has its picture or sound") {
  for (const auto& [picture, row] : ListPictures()) {
    INFO(row, " names ", picture);
    CHECK(FindLook(picture));
  }
  for (const char* picture : c_pictures) {
    INFO(picture);
    CHECK(FindLook(picture));
  }
  for (const char* sound : c_sounds) {
    INFO(sound);
    CHECK(FindSound(sound));
  }
  for (const std::string_view name : LookNames())
    for (const LookPart& part : FindLook(name)->Parts) {
      INFO(name, " uses ", part.Name);
      CHECK((part.Kind != LookPart::Use || FindLook(part.Name)));
    }
}

TEST_CASE("what is played once ends by itself, and what lasts does not") {
  const auto check = [](std::string_view folder, const std::string& name, bool ends) {
    if (name.empty()) return;
    INFO(folder, name);
    const Look* const look = FindLook(std::string(folder) + name);
    if (look) CHECK((look->Life > 0) == ends);
  };
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const LogicModuleData& module : tables.m_lstModuleData) {
    check("module_fx/", module.ClientActivationFx, true);
    check("module_fx/", module.ActivateFX, true);
    check("module_fx/", module.SustainedFX, false);
    if (module.WeaponEffectType == "bullets") check("vfx/", module.WeaponFx, false);
  }
  for (const LogicProjectileData& projectile : tables.m_lstProjectiles) {
    check("", projectile.Model, false);
    for (const auto* effect : {&projectile.LaunchFX, &projectile.ImpactFX, &projectile.DestroyedFX})
      check("", *effect, true);
  }
  for (const LogicCapitalShipData& ship : tables.m_lstShipData) check("module_fx/", ship.SpawnFx, true);
  for (const LogicStarData& star : tables.m_lstStarData) check("stars/", star.SupernovaFX, true);
}
