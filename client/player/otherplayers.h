#pragma once

#include <cstdint>
#include <functional>
#include <set>

struct LogicMessagePlayerInfoResponse;
struct LogicPlayerInfo;

/// Asks the server what another player shows of himself. A later question about the same one takes the answer.
void AskServerForPlayerInfo(int64_t playerId, std::function<void(const LogicMessagePlayerInfoResponse&)> cb);
void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg);

/// Whether the player's rank lets him ask another one into his alliance.
bool CanInviteToAlliance(const LogicPlayerInfo& other);
void InviteToAlliance(int64_t playerId);

/// Whose lines the chat does not show, until the game ends.
inline std::set<int64_t> BlockedChatMembers;
