#include "server/inbox.h"

#include "server/absence.h"
#include "server/handlers.h"
#include "server/player.h"

// What a player has read of what the server wrote to him.

static void Handle(Player& player, LogicMessageMarkEventsAsRead&) { Inbox::MarkAsRead(player); }

static void Handle(Player& player, LogicMessageDeleteEvent& m) {
  Inbox::Delete(player, m.eventType, m.objectId, m.timestamp);
}

static void Handle(Player& player, LogicMessageConfirmOfflineReportSeen&) { Absence::Forget(player); }

static const Topic s_topic(HandleMessage<Player>);
