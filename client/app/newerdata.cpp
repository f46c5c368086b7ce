#include "client/app/newerdata.h"

#include "base/log.h"
#include "logic/core/datatables.h"
#include "logic/core/version.h"

static const std::string c_folder = "LogicDataOverlay/csv/", c_versionFile = "version.txt";

/// Only the name counts: a newer copy replaces the file wherever it lies.
static std::string_view GetBaseName(std::string_view path) { return path.substr(path.find_last_of("/\\") + 1); }
static std::string GetNewerName(std::string_view fileName) { return c_folder + std::string(GetBaseName(fileName)); }

void NewerData::CheckVersion() const {
  const std::string version = Text(LogicVersion::MAJOR, ".", LogicVersion::MINOR, ".", LogicVersion::CLIENT_REVISION);
  const auto last = m_files.Read(c_versionFile);
  if (last == version) return;
  if (last) NewerData(*this).DropNewerCopies();
  if (!m_files.Write(c_versionFile, version)) Warn("The next start drops newer game data once more");
}

void NewerData::Save(std::string_view fileName, std::string_view data) const {
  const auto& known = LogicDataTables::s_csvFilenames;
  if (std::ranges::find(known, GetBaseName(fileName)) == known.end())
    return Warn("No data file has the name ", fileName);
  if (!m_files.Write(GetNewerName(fileName), data)) throw std::runtime_error(Text(fileName, " cannot be kept"));
  WriteLog(Severity::Information, Text("> Updated ", fileName, ", new size: ", data.size()));
}

std::string NewerData::readAllText(const std::string& fileName) {
  if (auto newer = m_files.Read(GetNewerName(fileName))) return *newer;
  return StreamTextFileReader::readAllText(fileName);
}

bool NewerData::DropNewerCopies() {
  bool hasDropped = false;
  for (const std::string& name : m_files.List(c_folder)) hasDropped |= m_files.Delete(c_folder + name);
  return hasDropped;
}
