#include "client/app/callbacks.h"
#include "client/dialogs/chat/window.h"

void EngineCallbacks::ResetSolarSystemChatMessages(LogicSolarSystem& system) {
  ChatWindow::Instance->ResetAllStarSystemMessages(system);
}

void EngineCallbacks::onSolarSystemChatMessageReceived(const LogicStreamEntry& entry, bool showPing) {
  ChatWindow::Instance->AddChatMessage(ChatContainer::LocalStar, entry, showPing);
}

void EngineCallbacks::OnAllianceChatReceived(const LogicStreamEntry& entry) {
  ChatWindow::Instance->AddChatMessage(ChatContainer::Alliance, entry);
}

void EngineCallbacks::onGlobalChatMessagesReceived(const std::vector<LogicStreamEntry>& entries) {
  for (const LogicStreamEntry& entry : entries) ChatWindow::Instance->AddChatMessage(ChatContainer::Global, entry);
}
