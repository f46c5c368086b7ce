#include "net/wire/settings.h"

#include <nlohmann/json.hpp>
#include <random>

#include "base/files.h"
#include "logic/core/text.h"

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(LinkSettings, Key, IV, Hosts, Ports, WebHost, WebPort)

static std::string NewKey() {
  std::random_device chance;
  std::string key(16, ' ');
  for (char& c : key) c = "0123456789abcdefghijkmnopqrstuvw"[chance() % 32];
  return key;
}

std::filesystem::path LinkSettings::GetDefaultFile() { return GetDataFolder("Vellmoor") / "link.json"; }

LinkSettings LinkSettings::Load(const std::filesystem::path& file) {
  const Files folder(file.parent_path());
  if (const auto text = folder.Read(file.filename().string())) try {
      return nlohmann::json::parse(*text).get<LinkSettings>();
    } catch (const nlohmann::json::exception& error) {
      throw DataError(file.string(), ": ", error.what());
    }
  LinkSettings settings;
  settings.Key = NewKey();
  settings.IV = NewKey();
  settings.Save(file);
  return settings;
}

void LinkSettings::Save(const std::filesystem::path& file) const {
  if (!Files(file.parent_path()).Write(file.filename().string(), nlohmann::json(*this).dump(2), true))
    throw DataError("cannot write ", file.string());
}
