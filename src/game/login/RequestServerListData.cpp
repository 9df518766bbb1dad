#include "login/RequestServerListData.h"

#include <algorithm>
#include <charconv>

#include "net/XqProtocol.h"

namespace Ostra {

namespace {

int32_t wholeNumber(const Json& json, std::string_view what) {
  const std::string text = jsonText(json);
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw Error("{}: '{}' isn't a whole number", what, text);
  return number;
}

}  // namespace

RequestServerListData::RequestServerListData(const Json& answer) {
  XqProtocol::readStrictly(typeOf<RequestServerListData>(), this, answer);
  ServerId = wholeNumber(answer.at("serverId"), "The preselected server");  // the only number that comes as a text
}

const UserServerInfo* RequestServerListData::GetUserServerInfo(int32_t serverId) const {
  const auto found = std::ranges::find(userServerInfoArray, serverId, &UserServerInfo::ServerId);
  return found == userServerInfoArray.end() ? nullptr : &*found;
}

const ServerInfo* RequestServerListData::GetServerInfo(int32_t serverId) const {
  const auto found = std::find_if(ServerInfoArray.rbegin(), ServerInfoArray.rend(),
      [serverId](const ServerInfo& server) { return server.Id == serverId; });
  return found == ServerInfoArray.rend() ? nullptr : &*found;
}

const MemberTable<UserServerInfo> kUserServerInfo = {
    {"serverId", &UserServerInfo::ServerId},
    Members<&UserServerInfo::userName>{},
};

// The names of the fields in the account centre's answer. The constructor reads "serverId" separately.
const MemberTable<RequestServerListData> kRequestServerListData = {
    {"systemStatus", &RequestServerListData::SystemStatus},
    {"channelId", &RequestServerListData::ChannelId},
    {"appToken", &RequestServerListData::Token},
    {"userId", &RequestServerListData::UserId},
    Members<&RequestServerListData::band>{},
    {"createRoleFlag", &RequestServerListData::CreateRoleFlag},
    {"servers", &RequestServerListData::ServerInfoArray},
    {"isnewuser", &RequestServerListData::IsNewUser},
    {"checkId", &RequestServerListData::CheckId},
    {"userServers", &RequestServerListData::userServerInfoArray},
};

}  // namespace Ostra
