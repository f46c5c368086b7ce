#pragma once

/// Client and server play together when they agree on the first two.
struct LogicVersion {
  static constexpr int MAJOR = 2, MINOR = 245, CLIENT_REVISION = 0;
};
