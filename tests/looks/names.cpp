/*
 * Holds the names of pictures and sounds against the looks and sounds that main has read before
 * the tests run. Picture names come from the data tables, from quoted text in the client's sources
 * and from a list kept by hand; sound names come from a list alone. Another test compares the life
 * of an effect's look with the way the effect is played. The sources are found by the relative
 * path client, so the tests must start in the folder above it.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/draw/look.h"
#include "engine/platform/sound.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/stardata.h"
#include "tests/data/pictures.h"
#include "tests/looks/faults.h"

/// What the client's code names in other ways than by a path, or makes of pieces.
static const char* const c_pictures[] = {"CorpLeaderIcon",
                                         "CorpColeaderIcon",
                                         "CorpElderIcon",
                                         "CorpMemberIcon",
                                         "moon",
                                         "portraits/portrait_EmptySpace",
                                         "portraits/portrait_Asteroids",
                                         "portraits/portrait_AlphaRocket",
                                         "portraits/portrait_Anomaly",
                                         "generic/credits_icon",
                                         "generic/fuel_icon",
                                         "module_fx/Offload_Fx",
                                         "quad/cr",
                                         "quad/fuel"};

/// The paths of pictures that stand in the client's code, and the icons of its actions, each with the file.
static std::map<std::string, std::string> ListPicturesInCode() {
  // The first part of a look's path, as quad in quad/fuel, tells a picture path from other quoted
  // text with a slash.
  std::set<std::string_view> folders;
  for (const std::string_view look : LookNames())
    if (look.find('/') != look.npos) folders.insert(look.substr(0, look.find('/')));
  // Text counts as a picture if it has only letters, digits, _ and /, and begins with RadialIcon_
  // or a known folder. The slash must come before the last character, so a bare quad/ is left out.
  // Empty text is left out too: find gives npos, and size() - 1 wraps round to the same value.
  const auto isPicture = [&](std::string_view text) {
    // std::isalnum is undefined for negative values, so the bytes of UTF-8 text have to arrive as
    // unsigned char.
    const auto isPartOfPath = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '/'; };
    return std::ranges::all_of(text, isPartOfPath) &&
           (text.starts_with("RadialIcon_") ||
            (text.find('/') < text.size() - 1 && folders.contains(text.substr(0, text.find('/')))));
  };
  // A name used in several files stays with the first one found, since emplace does not replace.
  std::map<std::string, std::string> pictures;
  for (const auto& file : std::filesystem::recursive_directory_iterator("client")) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    std::ifstream code(file.path());
    for (std::string line; std::getline(code, line);) {
      // Cut at its quotation marks, a line has the quoted text at the odd places, which is why the
      // loop starts at 1 and steps by 2.
      const std::vector<std::string_view> pieces = Split(line, "\"");
      for (size_t i = 1; i < pieces.size() && !line.starts_with("#include"); i += 2)
        if (isPicture(pieces[i])) pictures.emplace(pieces[i], file.path().string());
    }
  }
  return pictures;
}

// No search of the sources gathers these, so a sound that the code begins to use is checked only
// once it is added here.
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
  // FAIL_CHECK lets the test go on, so one run lists all the faults.
  for (const std::string& fault : g_faults) FAIL_CHECK(fault);
}

TEST_CASE("whatever the data or the code names has its picture or sound") {
  for (const auto& [picture, row] : ListPictures()) {
    INFO(row, " names ", picture);
    CHECK(FindLook(picture));
  }
  // Code may hold only the front of a name and add the rest as it runs, so a look that begins with
  // it is enough, while names from the data must match in full.
  for (const auto& [picture, file] : ListPicturesInCode()) {
    INFO(file, " names ", picture);
    const auto begins = [&](std::string_view look) { return look.starts_with(picture); };  // a number may follow
    CHECK(std::ranges::any_of(LookNames(), begins));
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
      // Only a part of kind Use has to name another look. doctest cannot take apart an expression
      // with ||, hence the second pair of parentheses.
      CHECK((part.Kind != LookPart::Use || FindLook(part.Name)));
    }
}

TEST_CASE("what is played once ends by itself, and what lasts does not") {
  const auto check = [](std::string_view folder, const std::string& name, bool ends) {
    if (name.empty()) return;
    INFO(folder, name);
    const Look* const look = FindLook(std::string(folder) + name);
    // A name without a look is passed over, for this test judges only looks that exist; a Life
    // above zero means that the look ends.
    if (look) CHECK((look->Life > 0) == ends);
  };
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const LogicModuleData& module : tables.m_lstModuleData) {
    for (const std::string& effect : {module.ActivateFX, module.SustainedFX}) {
      INFO(effect, ": what covers a ship grows with it from afar, what covers an area does not");
      if (const Look* const look = FindLook("module_fx/" + effect))
        CHECK(module.ScaleEffectsWithZoom == !look->Point("area"));
    }
    check("module_fx/", module.ClientActivationFx, true);
    check("module_fx/", module.ActivateFX, true);
    check("module_fx/", module.SustainedFX, false);
    // WeaponFx is judged for bullets only; weapons of another effect type are passed over.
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
