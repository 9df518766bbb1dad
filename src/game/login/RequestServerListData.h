#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/ServerInfo.h"
#include "values/Json.h"

namespace Ostra {

// The player's character on one game server. An account has at most one on each server.
struct UserServerInfo {
  int32_t ServerId = 0;
  std::string userName;
};

// The account centre's answer to a login, with the player's account and the servers.
struct RequestServerListData {
  static constexpr int32_t kMaintenance = 3;  // a value of SystemStatus; all others mean normal operation

  RequestServerListData() = default;
  explicit RequestServerListData(const Json& answer);  // throws if a field is missing or has the wrong type

  int32_t SystemStatus = 0;
  // Id of the publisher to which the account belongs; none: the client keeps the id that it has.
  std::optional<std::string> ChannelId;
  std::string Token;
  int64_t UserId = 0;
  bool band = false;
  int32_t CreateRoleFlag = 0;  // 0: the account has no role yet
  std::vector<ServerInfo> ServerInfoArray;
  bool IsNewUser = false;
  std::string CheckId;   // identifies the login in later requests
  int32_t ServerId = 0;  // the preselected server
  std::vector<UserServerInfo> userServerInfoArray;

  const UserServerInfo* GetUserServerInfo(int32_t serverId) const;  // null: no role on this server
  const ServerInfo* GetServerInfo(int32_t serverId) const;          // the last server with this id; null: there is none
};

}  // namespace Ostra
