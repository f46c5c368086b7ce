#include <poll.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <iostream>

#include "base/log.h"
#include "logic/commands/commandmanager.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/world/serverfields.h"
#include "net/wire/compression.h"
#include "net/wire/settings.h"
#include "server/folderlock.h"
#include "server/gameserver.h"
#include "server/steadytime.h"
#include "server/web.h"

// The local server as a program: its arguments, its ports, its clock, and the orders that a test gives on the standard
// input, a line each.

namespace {

constexpr std::string_view c_usage = R"(gameserver [OPTION]...
  --settings FILE    the keys and ports that it shares with its clients
  --free-ports       listens on any free ports, and writes them into the settings for its clients
  --data FOLDER      the game data: LogicData unless named
  --state FOLDER     keeps the world
  --rich-homes       new players begin in a home that has grown for weeks
  --objectives       those of the tutorial wait in such a home, too, and its first red star
  --seed NUMBER      makes every new home from this number, and draws all else from it
  --manual-clock     time stands still until the standard input says "advance MILLISECONDS"
  --name-values      tells the first value by which a client differs, if the client names its own, too
  --time NUMBER      where the manual clock begins, in milliseconds
  --play-again FILE  plays a lost step again and tells where server and client differ
  --help             prints this

While it runs, it takes orders from the standard input, a line each:
  maintenance SECONDS  warns all players, and sends them away then; nobody can log in any more
  maintenance 0        ends the maintenance, or calls it off
  stop                 saves the world and ends, as does a signal to terminate
)";

struct Arguments {
  bool WantsHelp = false;
  std::filesystem::path Settings = LinkSettings::GetDefaultFile();
  bool TakesFreePorts = false;
  std::string DataFolder = "LogicData";
  bool HasManualClock = false;
  std::filesystem::path LostStep;
  GameServer::Options Game{GetDataFolder("Vellmoor") / "server"};
};

/// Whatever is wrong in the simulation stands in the log, and fails the test that did not expect it.
struct ServerCallbacks final : LogicCallbacks {
  void debug_logMessage(const std::string& line) override { std::cout << line << '\n'; }
  void debug_error(const std::string& line) override { std::cout << "error: " << line << '\n'; }
};

/// Clients get the data that their digests are of: that of the start, whoever has edited it since.
struct DataOfStart final : StreamTextFileReader {
  std::map<std::string, std::string> Texts;
  std::string readAllText(const std::string& fileName) override {
    const auto known = Texts.find(fileName);
    return known != Texts.end() ? known->second : Texts[fileName] = StreamTextFileReader::readAllText(fileName);
  }
};

/// An order that nobody has thought through. At worst it leaves behind what no save can hold.
struct Failure final : LogicCommand {
  explicit Failure(bool isWorst) : IsWorst(isWorst) {}
  const bool IsWorst;
  int GetCommandType() const override { return 0; }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override {
    if (IsWorst) ss.Listener->GetServerFields()->FutureCommandsByTick[INT_MAX].push_back(nullptr);
    throw std::logic_error("ordered to fail");
  }
};

volatile std::sig_atomic_t s_isStopped = 0;
int64_t s_manualTime = 0;
int64_t s_clockAhead = 0;  // of the clock on the wall

}  // namespace

static Arguments ReadArguments(int count, char** values) {
  Arguments arguments;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = values[i];
    const auto next = [&]() -> std::string {
      if (i + 1 == count) throw DataError(name, " needs a value: see --help");
      return values[++i];
    };
    const auto readNumber = [&](auto& number) {
      const std::string text = next();
      const char* const end = text.data() + text.size();
      if (std::from_chars(text.data(), end, number) != std::from_chars_result{end, std::errc()})
        throw DataError(name, " needs a number, and \"", text, "\" is none that it can take");
    };
    if (name == "--settings") arguments.Settings = next();
    else if (name == "--free-ports") arguments.TakesFreePorts = true;
    else if (name == "--data") arguments.DataFolder = next();
    else if (name == "--state") arguments.Game.StateFolder = next();
    else if (name == "--play-again") arguments.LostStep = next();
    else if (name == "--manual-clock") arguments.HasManualClock = true;
    else if (name == "--name-values") LogicConfig::NamesValues = true;
    else if (name == "--time") readNumber(s_manualTime);
    else if (name == "--rich-homes") arguments.Game.HasRichHomes = true;
    else if (name == "--objectives") arguments.Game.HasObjectives = true;
    else if (name == "--seed") readNumber(arguments.Game.HomeSeed);
    else if (name == "--help") arguments.WantsHelp = true;
    else throw DataError("unknown argument ", name, ": see --help");
  }
  return arguments;
}

/// Plays a lost step again from the save that both sides had, and tells where it differs from what the client had.
static int PlayAgain(const std::filesystem::path& file) {
  const std::optional<std::string> bytes = Files(file.parent_path()).Read(file.filename().string());
  if (!bytes) throw DataError("there is no ", file.string());
  const auto stream = Compression::Decompress({reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()});
  Reader reader(stream);
  LogicReplay replay;
  replay.Load(reader, true);
  const std::shared_ptr<LogicSolarSystem> system = replay.Restart();
  if (system->m_tickConfig)
    system->CatchUpToTick(replay.EndSubtickOrTick, system->m_commandManager->ClientPreviewCommands);
  for (const auto& [subtick, clients] : replay.ReplayChecksums) {
    if (system->m_tickConfig) system->VisitSolarSystem(subtick);
    while (system->CurrentSubtick < subtick) system->Subtick();
    ChecksumDebugger sum, values;
    sum.addParam("checksum", system->CalculateChecksum());
    StateSink names(&values);
    system->AddState(names);
    std::string difference = clients.FirstDifference(sum);
    if (!difference.empty() && !difference.starts_with("checksum")) difference = clients.FirstDifference(values);
    std::cout << "subtick " << subtick << ": " << (difference.empty() ? "as the client" : "client " + difference)
              << '\n';
  }
  return 0;
}

/// The system finds a free port for a 0.
static LinkSettings LoadSettings(const Arguments& arguments) {
  LinkSettings settings = LinkSettings::Load(arguments.Settings);
  if (arguments.TakesFreePorts) settings.Ports = {0, 0}, settings.WebPort = 0;
  return settings;
}

namespace {

class Program {
 public:
  explicit Program(const Arguments& arguments)
      : m_hasManualClock(arguments.HasManualClock),
        m_settings(LoadSettings(arguments)),
        m_lock(arguments.Game.StateFolder),
        m_web(m_settings.WebPort),
        m_listeners(m_settings.Ports.begin(), m_settings.Ports.end()),
        m_game(arguments.Game) {
    m_settings.Ports = {m_listeners[0].GetPort(), m_listeners[1].GetPort()};
    m_settings.WebPort = m_web.GetPort();
    if (arguments.TakesFreePorts) m_settings.Save(arguments.Settings);
    std::cout << "listening " << m_settings.Ports[0] << ' ' << m_settings.Ports[1] << ' ' << m_settings.WebPort
              << std::endl;
  }

  int Run() {
    while (!s_isStopped && (m_hasInput || !m_hasManualClock)) {  // else nobody moves its clock any more
      Wait();
      Turn();
      ReadOrders();
      std::cout.flush();
      for (const int log : {STDOUT_FILENO, STDERR_FILENO}) ShortenLog(log);
    }
    if (m_game.Stop(m_lines)) return m_game.HasLostStep;
    const int seconds = m_game.GetSecondsUnsaved();
    std::cerr << "The last " << (seconds < 120 ? seconds : seconds / 60) << (seconds < 120 ? " seconds" : " minutes")
              << " could not be saved.\n";
    return 2;
  }

 private:
  static constexpr size_t MostLines = 800, MostComingAtOnce = 100;

  void Turn() {
    for (const Listener& listener : m_listeners)
      for (int socket; m_lines.size() < MostLines + MostComingAtOnce && (socket = listener.Accept()) >= 0;) {
        MakeRoom();
        m_lines.push_back(std::make_unique<ClientLine>(m_encryptor, socket));
      }
    m_game.Update(m_lines);
    m_web.Update(m_game.IsInMaintenance);
  }

  /// Each line takes a file, and some must be left for saving. When all are taken, the one that has been silent longest
  /// gives way: a stranger's, unless few are left, for who is new must have the time to log in.
  void MakeRoom() {
    constexpr size_t fewStrangers = 100;
    if (m_lines.size() < MostLines) return;
    std::vector<ClientLine*> lines, strangers;
    for (const auto& line : m_lines)
      if (line->IsConnected()) {
        lines.push_back(line.get());
        if (line->PlayerId == 0) strangers.push_back(line.get());
      }
    if (lines.size() < MostLines) return;
    (*std::ranges::min_element(strangers.size() > fewStrangers ? strangers : lines, {}, &ClientLine::LastHeardAt))
        ->Shutdown();
  }

  /// Until someone speaks, or the next subtick is due.
  void Wait() {
    std::vector<pollfd> sockets{{m_web.GetSocket(), POLLIN, 0}};
    if (m_hasInput) sockets.push_back({STDIN_FILENO, POLLIN, 0});
    for (const Listener& listener : m_listeners) sockets.push_back({listener.GetSocket(), POLLIN, 0});
    for (const auto& line : m_lines)
      if (line->IsListening()) sockets.push_back({line->GetSocket(), POLLIN, 0});
    poll(sockets.data(), sockets.size(), LogicTime::MillisecondsPerSubtick / 2);
  }

  void ReadOrders() {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    while (m_hasInput && poll(&input, 1, 0) > 0) {
      char bytes[4096];
      const ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
      if (count > 0) m_input.append(bytes, size_t(count));
      else m_hasInput = false;
      for (size_t end; (end = m_input.find('\n')) != m_input.npos; m_input.erase(0, end + 1)) {
        const std::string answer = Obey(std::istringstream(m_input.substr(0, end)));  // which says much itself
        std::cout << "> " << answer << std::endl;
      }
    }
  }

  std::string Obey(std::istringstream order) {
    std::string name;
    order >> name;
    const auto next = [&] {
      int64_t number = 0;
      order >> number;
      return number;
    };
    if (name == "advance") return Advance(next());
    if (name == "hold" || name == "release") return m_game.IsHolding = name == "hold", name;
    if (name == "refuse") return Text("refuse ", m_game.RefusedWith = int(next()));
    if (name == "maintenance") {
      int seconds = 0;
      if (!(order >> seconds)) return "maintenance needs a number of seconds";
      m_game.SetMaintenance(seconds);
      return seconds > 0 ? Text("maintenance in ", seconds, " seconds") : "no maintenance";
    }
    if (name == "fail" || name == "fail-badly") {
      HostedSystem* host = m_game.FindSystem(next());
      if (!host) return "no such system";
      LogicSolarSystem& system = host->Wake();
      system.m_commandManager->ScheduleCommand(std::make_shared<Failure>(name != "fail"), system.CurrentSubtick + 1);
      return name;
    }
    if (name == "stall") return Text("at ", s_manualTime += next());
    if (name == "clock") return Text("clock ", s_clockAhead += next());
    if (name == "stop") return s_isStopped = 1, name;
    if (name == "hp") {
      HostedSystem* system = m_game.FindSystem(next());
      LogicCapitalShip* ship = system ? system->Wake().GetCapitalShipByObjectId(int(next())) : nullptr;
      if (!ship) return "no such ship";
      ship->SetHP(int(next()));
      return Text("hp ", ship->CurrentHP());
    }
    return Text("unknown order ", name, ": see --help");
  }

  std::string Advance(int64_t milliseconds) {
    const int64_t end = s_manualTime + milliseconds;
    while (s_manualTime < end) {
      s_manualTime = std::min(s_manualTime + LogicTime::MillisecondsPerSubtick, end);
      Turn();
    }
    m_game.FinishSaving();  // the disk has its own time
    return Text("at ", s_manualTime);
  }

  const bool m_hasManualClock;
  LinkSettings m_settings;
  const LogicEncryption m_encryptor{m_settings.Key, m_settings.IV};
  // In this order: a server that cannot run touches no world
  const FolderLock m_lock;
  Web m_web;
  const std::vector<Listener> m_listeners;
  GameServer m_game;
  std::vector<std::unique_ptr<ClientLine>> m_lines;
  bool m_hasInput = true;
  std::string m_input;
};

}  // namespace

int main(int count, char** values) try {
  const Arguments arguments = ReadArguments(count, values);
  if (arguments.WantsHelp) {
    std::cout << c_usage;
    return 0;
  }
  for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGPIPE}) std::signal(signal, [](int) { s_isStopped = 1; });
  if (!s_manualTime) s_manualTime = LogicTime::ReadLocalClock();
  if (arguments.HasManualClock) {
    ClientLine::IsLogging = true;
    GetSteadyTime = [] { return s_manualTime; };
    LogicTime::LocalClock = [] { return s_manualTime + s_clockAhead; };
  }
  LogicCallbacks::Instance = std::make_unique<ServerCallbacks>();
  const bool isServer = arguments.LostStep.empty();
  LogicConfig::initialize(isServer, arguments.DataFolder);
  LogicConfig::CustomTextReader = std::make_unique<DataOfStart>();
  LogicDataTables::LoadAll();
  if (!isServer) return PlayAgain(arguments.LostStep);
  return Program(arguments).Run();
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 2;
}
