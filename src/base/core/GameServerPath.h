#pragma once

#include <string>

#include "values/OrderedMap.h"

namespace Ostra::GameServerPath {

// The server environments. Their addresses are in the resource "ServerPaths".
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
  std::string ServerPath;   // URL of the account centre; {0} is replaced by the path of a service
  std::string PostLogPath;  // URL to which the client sends its log lines; empty: it doesn't send them
  // URL to which the client reports the steps of its start and login, each once per device. Empty: no reports.
  std::string TrackPath;
  // First message that the game server expects on a connection. It is secret: never log it.
  std::string Verification;
};

class ServerPathManager {
public:
  static ServerPathManager& Instance();

  // Returns the server environments that the resource "ServerPaths" contains. Reads the resource at the first call.
  const OrderedMap<ServerPathType, ServerPathTypeValueAttribute>& ServerPathDictionary();
  // Returns the addresses of a server environment. If the resource "ServerPaths" doesn't contain it, logs an error and
  // returns null.
  const ServerPathTypeValueAttribute* Item(ServerPathType type);

private:
  OrderedMap<ServerPathType, ServerPathTypeValueAttribute> serverPathDictionary_;
};

}  // namespace Ostra::GameServerPath
