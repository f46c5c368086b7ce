#pragma once

/// The keys with which developers send commands and try things out. Nobody hears them while he types or chats.
void RunDebugShortcuts();
