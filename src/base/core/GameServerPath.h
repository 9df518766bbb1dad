#pragma once

#include <string>

#include "values/OrderedMap.h"

namespace Ostra::GameServerPath {

// The environments that a build can be made for. Their addresses stand in the resource "ServerPaths".
enum class ServerPathType : int32_t {
  Corvan = -2,
  Pellam = -1,
  Trunk = 1,
  Test = 2,
  Lnt_Test = 151,
  Lnt = 152,
  SEA_Test = 161,
  SEA = 162,
  TEV_Test = 171,
  TEV = 172,
};

struct ServerPathTypeValueAttribute {
  std::string ServerPath;    // the account centre: {0} takes the path of a service
  std::string PostLogPath;   // where error lines are sent; empty: nowhere
  std::string TrackPath;     // where steps of the player are sent; empty: nowhere
  std::string Verification;  // what the game server wants to hear first on a connection: a secret, never logged
};

class ServerPathManager {
public:
  static ServerPathManager& Instance();

  // In the order of the resource; read when first asked for.
  const OrderedMap<ServerPathType, ServerPathTypeValueAttribute>& ServerPathDictionary();
  // None, and logged, for an environment without addresses.
  const ServerPathTypeValueAttribute* Item(ServerPathType type);

private:
  OrderedMap<ServerPathType, ServerPathTypeValueAttribute> serverPathDictionary_;
};

}  // namespace Ostra::GameServerPath
