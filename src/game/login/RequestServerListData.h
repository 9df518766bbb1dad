#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/ServerInfo.h"
#include "values/Json.h"

namespace Ostra {

// A role of the account: it has at most one on each server.
struct UserServerInfo {
  int32_t ServerId = 0;
  std::string userName;
};

// What the account centre answers to a login: who the player is, and where he can play.
struct RequestServerListData {
  static constexpr int32_t kMaintenance = 3;  // a SystemStatus; any other is normal

  RequestServerListData() = default;
  explicit RequestServerListData(const Json& answer);  // throws when something is missing or of another kind

  int32_t SystemStatus = 0;
  std::optional<std::string> ChannelId;  // of the publisher's account, where there is one
  std::string Token;
  int64_t UserId = 0;
  bool band = false;
  int32_t CreateRoleFlag = 0;  // 0: the account has no role yet
  std::vector<ServerInfo> ServerInfoArray;
  bool IsNewUser = false;
  std::string CheckId;   // shown to whoever is asked next
  int32_t ServerId = 0;  // preselected
  std::vector<UserServerInfo> userServerInfoArray;

  const UserServerInfo* GetUserServerInfo(int32_t serverId) const;  // none: no role there
  const ServerInfo* GetServerInfo(int32_t serverId) const;          // the last with this id
};

}  // namespace Ostra
