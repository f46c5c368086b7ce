#include "base/log.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/world/staticobjectnamesdata.h"
#include "net/wire/compression.h"
#include "server/gameserver.h"
#include "server/handlers.h"

namespace {

/// Someone who may still have to log in.
struct Visitor {
  GameServer& Server;
  ClientLine& Line;
};

}  // namespace

static void Refuse(const Visitor& visitor, int result) {
  LogicMessageLoginResult answer;
  answer.m_resultCode = uint8_t(result);
  answer.FilenameHashToMD5Map = visitor.Server.m_csvHashes.FilenameHashToMD5Map;
  visitor.Line.Say(answer);
}

static void Handle(Visitor& visitor, LogicMessageRequestLogin& m) {
  if (const int result = visitor.Server.m_entrance.CheckClient(m.VersionMajor, m.VersionMinor, m.overallMD5))
    return Refuse(visitor, result);
  if (!visitor.Server.m_accounts.IsPassword(m.Id, m.Password))
    return Refuse(visitor, LogicMessageLoginResult::UnknownAccount);
  LogicAccount account;
  account.m_Id = m.Id;
  account.m_password = m.Password;
  visitor.Server.LogIn(visitor.Line, account, false, LogicDataTables::Instance->m_lstPlayerDefaultNamesData[0].m_name);
}

static void Handle(Visitor& visitor, LogicMessageRequestNewAccount& m) {
  if (const int result = visitor.Server.m_entrance.CheckClient(m.VersionMajor, m.VersionMinor, m.overallMD5))
    return Refuse(visitor, result);
  if (visitor.Line.PlayerId != 0) return visitor.Line.Disconnect(LogicMessageDisconnectForReason::HeavyLoad);
  m.ValidateParameters(LogicHumanPlayer());
  LogicAccount account;
  account.m_Id = visitor.Server.m_accounts.NewId();
  account.m_password = visitor.Server.m_accounts.AddPassword(account.m_Id);
  visitor.Server.LogIn(visitor.Line, account, true, m.requestedName);
}

/// A data file as it travels. It is read and packed once, and a long one is always packed: else no message holds it.
static LogicMessageCsvFile& GetDataFile(const std::string& name) {
  constexpr size_t longest = 65000;
  static std::map<std::string, LogicMessageCsvFile> s_files;
  if (const auto known = s_files.find(name); known != s_files.end()) return known->second;
  LogicMessageCsvFile file;
  const std::string text = LogicConfig::CustomTextReader->readAllText(LogicConfig::GetFilePath(name));
  file.filename = name;
  file.data.assign(text.begin(), text.end());
  if (Globals().CompressCSVUpdates || file.data.size() > longest) file.data = Compression::Compress(file.data);
  return s_files[name] = std::move(file);
}

static void Handle(Visitor& visitor, LogicMessageRequestCsv& m) {
  const auto& names = visitor.Server.m_csvHashes.FilenameHashToFilenameMap;
  for (const int hash : m.FilenameHashes)
    if (const auto name = names.find(hash); name != names.end() && visitor.Line.DataFilesHeard.insert(hash).second)
      visitor.Line.Say(GetDataFile(name->second));
}

static void Handle(Visitor&, LogicMessageKeepAlive&) {}

static void Handle(Visitor& visitor, LogicMessageClientRequestsDisconnect&) { visitor.Line.Shutdown(); }

void HandleClientMessage(GameServer& server, ClientLine& line, LogicMessage& message) {
  Visitor visitor{server, line};
  try {
    if (HandleMessage(visitor, message)) return;
  } catch (const std::exception& error) {
    server.LogOut(line);
    Refuse(visitor, LogicMessageLoginResult::ServerError);
    return line.Complain(Text("a login failed: ", error.what()));
  }
  Player* player = server.FindPlayer(line.PlayerId);
  auto* request = dynamic_cast<ClientToServerMessage*>(&message);
  if (!player || !request) return line.Complain(Text("message ", message.MessageType(), " is not for him"));
  HandleRequest(*player, *request);
}

/// What goes wrong ends the request, not the server.
void HandleRequest(Player& player, ClientToServerMessage& request) try {
  player.RefreshCountdowns();
  if (!request.ValidateParameters(player.Data)) {
    player.Push();  // he does not know how things are
    return Warn("player ", player.Data.Id, " may not send message ", request.MessageType());
  }
  if (!Topic::Handle(player, request))
    Warn("player ", player.Data.Id, ": nothing answers message ", request.MessageType());
} catch (const std::exception& error) {
  Warn("player ", player.Data.Id, ", message ", request.MessageType(), ": ", error.what());
}
