#include "benchmarks/frame.h"
#include "benchmarks/measure.h"
#include "client/dialogs/chat/window.h"
#include "client/gallery/samplestar.h"
#include "client/player/settings.h"
#include "client/ui/screen.h"

/// What the chat costs after a long talk: a frame in which a line comes, open and closed, and one in which it opens.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  Stage stage({1080, 1920});
  FitStage({1080, 1920});
  ClientSettingsManager settings(std::filesystem::temp_directory_path());
  ClientSettingsManager::Instance = &settings;
  const SampleStar star(SampleStar::NewHome);
  ChatWindow& chat = *Make<ChatWindow>(stage.Layer("chat"));
  Canvas canvas;
  LogicStreamEntry entry;
  const auto hearLine = [&] {
    entry.entryLine = Text("Line ", ++entry.ID, ": two of my transports are back with relics <quad class=\"1f389\" />");
    chat.AddChatMessage(ChatContainer::LocalStar, entry);
    RunFrame(stage, canvas);
  };
  for (int i = 0; i < 10000; ++i) hearLine();
  Measure("chat_line_while_closed", 1000, hearLine, 500);
  const auto openAndClose = [&] {
    for (const float factor : {1.f, 0.f}) chat.SetOpenFactor(factor), RunFrame(stage, canvas);
  };
  Measure("chat_opened_and_closed", 1000, openAndClose, 500);
  chat.SetChatVisible(true);
  Measure("chat_line_while_open", 1000, hearLine, 500);
  stage.Clear();
}
