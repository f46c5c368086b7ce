#pragma once

#include <cstdint>
#include <functional>

struct LogicMessagePlayerInfoResponse;

/// Asks the server what another player shows of himself. A later question about the same one takes the answer.
void AskServerForPlayerInfo(int64_t playerId, std::function<void(const LogicMessagePlayerInfoResponse&)> cb);
void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg);
