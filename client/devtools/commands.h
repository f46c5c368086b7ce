#pragma once

#include "engine/ui/quick.h"
#include "logic/commands/server/debug.h"

/// Sends a developer's wish, with what he has selected. What it does is the server's affair.
void SendDebugCommand(DebugCommandType type);

/// All commands in their categories, of which one is open: its index, or -1.
void ShowDebugCommands(Quick& quick, int& openCategory);
