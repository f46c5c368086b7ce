#include "client/devtools/options.h"

#include "base/log.h"
#include "logic/commands/server/debug.h"

void DebugOptions::Take(std::vector<std::string_view>& arguments) {
  const auto take = [&](std::string_view name) { return std::erase(arguments, name) > 0; };
  LogicDebugCommand::ENABLE_DEBUG_COMMANDS = true;
  AutoplayMode = take("--autoplay");
  OfflineMode = take("--offline");
  SolarSystemGeneratorTest = take("--generate-stars");
  if (SolarSystemGeneratorTest && !OfflineMode) Warn("SolarSystemGeneratorTest setting only works in offline mode");
}
