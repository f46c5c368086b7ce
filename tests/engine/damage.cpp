#include <doctest/doctest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "base/log.h"
#include "engine/base/json.h"
#include "engine/draw/look.h"
#include "engine/draw/photo.h"
#include "engine/draw/type.h"
#include "engine/platform/sound.h"
#include "tests/engine/picturefile.h"
#include "tests/play/testfolder.h"

/// Changes, drops, repeats and adds a few pieces of a text.
static std::string Damage(std::string text, std::mt19937& random) {
  constexpr const char* additions[] = {"-", "1e38", "999999999", "(",      ")",    "/0",  "<",   "\"", ",",
                                       "=", "\n",   "rnd(",      "{1..9}", "\xF0", ">1>", "nan", "t",  " copies=9e9"};
  for (size_t changes = random() % 6; changes > 0 && !text.empty(); --changes) {
    const size_t at = random() % text.size(), length = random() % 20;
    const uint32_t kind = random() % 4;
    if (kind == 0) text[at] = char(random());
    if (kind == 1) text.erase(at, length);
    if (kind == 2) text.insert(random() % text.size(), text.substr(at, length));
    if (kind == 3) text.insert(at, additions[random() % std::size(additions)]);
  }
  return text;
}

namespace {
struct Tree {
  std::vector<Tree> Items;
  int32_t Count = 0;
  std::string Name;
  void Io(Json& j) { j("Items", Items), j("Count", Count), j("Name", Name); }
};
}  // namespace

/// Lines of looks, without the heads that would replace them.
static std::vector<std::string> ReadParts() {
  std::vector<std::string> parts;
  for (const char* name : {"/skin/base.look", "/gallery/parts.look"}) {
    std::ifstream file(ENGINE_FOLDER + std::string(name));
    bool isLook = false;
    for (std::string line; std::getline(file, line);)
      if (line.starts_with('[')) isLook = true;
      else if (isLook) parts.push_back(line + "\n");
  }
  return parts;
}

static void ReadDamaged(int seed) {
  static const std::string pictures[] = {MakePictureFile(true, 30, 20), MakePictureFile(false, 30, 20)};
  const std::string records = R"({"Items":[{"Count":1,"Name":"\u00e9"},{"Items":[{}]}],"Count":-5,"Name":"x"})";
  const std::string words =
      "An <color=#8ccbffff>order</color> <a name=\"x\"><size=52>costs</size></a> "
      "<quad class=\"1f469-1f680\" /> 船 👩‍🚀 שלום";
  const std::string sounds =
      "[Damaged] gain=.2 loop=5\ntone 440>587,880 .03 step=.1 gain=.4 at=.02\npad 73.4 32 every=48 pan=-1\n";
  static const std::vector<std::string> parts = ReadParts();
  const TestFolder folder;
  const std::string path = folder.Path / "damaged";
  std::mt19937 random(seed);
  Canvas canvas;
  for (const std::string& picture : pictures)
    if (const auto photo = Photo::Decode(Damage(picture, random))) photo->Draw(canvas, {}, {}, {60, 60}, {});
  Tree tree;
  if (Json::Read(Damage(records, random), tree) && !Json::Read(Json::Write(tree), tree)) std::abort();
  for (const Trust trust : {Trust::Ours, Trust::Player, Trust::None}) {
    const Paragraph text = Type::The().Lay(Damage(words, random), Type::The().FindStyle("body"), 200, trust);
    Type::The().Draw(canvas, {}, {}, text, {});
  }

  std::string look;
  for (int i = 0; i < 5; ++i) look += parts[random() % parts.size()];
  std::ofstream(path) << "[damaged]\n" << Damage(look, random);
  ReadLooks(path);
  LookArgs args;
  args.inputs.fill(float(random() % 100) - 20);
  for (args.age = 0; args.age < 3; args.age += 1) FindLook("damaged")->Draw(canvas, {}, Xf::At({}, 100), args);
  FindLook("damaged")->Bounds();
  canvas.Sort();

  std::ofstream(path) << Damage(sounds, random);
  ReadSounds(path);
  std::vector<vec2> moments(2 * Sound::Rate);
  if (const Sound* sound = FindSound("Damaged")) sound->Add(4, moments);
}

TEST_CASE("whatever became of pictures, records, texts, looks and sounds, they are shown or refused") {
  const char* const runs = std::getenv("DAMAGE_RUNS");  // for a longer search
  const int last = runs ? std::atoi(runs) : 300;
  int* const seed =
      static_cast<int*>(mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  // In a process of its own, for damaged looks leave their inputs behind.
  const pid_t child = fork();
  if (child == 0) {
    SetLogReader([](Severity, const std::string&) {});
    for (; *seed < last; ++*seed) ReadDamaged(*seed);
    _exit(0);
  }
  int status = -1;
  waitpid(child, &status, 0);
  CAPTURE(*seed);
  CHECK(status == 0);
}
