#pragma once

#include "logic/core/wire.h"

/// What players, systems and streams have come to keep since the first worlds, the newest last. A new field gets a line
/// here, and is kept with IoSince(StateVersion::ItsLine, a, field): so older worlds can still be read.
enum StateVersion : int {
  HasVersion = 1,  // the file begins with its version
  HasDevices,
  HasBoards,
  HasDigest,  // the file ends with it
  CountsLead,
  HasAccounts,
  HasDesignNews,
  HasPayments,
  HasPrizes,
  HasLinkOffer,

  // The end of the list
  Next,
  Newest = Next - 1
};

/// Of the world that is read when the server starts.
inline int ReadStateVersion = StateVersion::Newest;

/// Fields that an older world does not have, and leaves as they are.
template <class... Fields> void IoSince(int version, Wire& a, Fields&... fields) {
  if (!a.IsReading() || ReadStateVersion >= version) a(fields...);
}
