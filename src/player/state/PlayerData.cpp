#include "state/PlayerData.h"

#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"

namespace Ostra::GameData {

void PlayerData::SetUserID(int64_t id) {
  session().setUserId(id);
  EventHelper::Do(OnChangeUserID, id);
}

void PlayerData::SetName(std::string name) {
  name_ = std::move(name);
  EventHelper::Do(OnChangePlayerName);
  const auto& clan = HotScriptClassMapping::ClanData;
  if (clan && clan->IsHaveClan() && clan->HasMyClan()) clan->SetMyClanMemInfoName(name_);
}

void PlayerData::CurServerInfo(ServerInfo server) {
  const std::string name = server.Name;
  ServerInfo::Choose(std::move(server));
  EventHelper::Do(OnChangeServer, name);
}

void PlayerData::SetLoginStatus(bool isLogin) {
  session().setLogin(isLogin);
  if (isLogin) return;
  ServerInfo::Leave();
  session().setUserId(0);
  session().setLevel(0);
  name_.clear();
}

const Described<PlayerData> kPlayerData = {
    {"IsLogin", &PlayerData::IsLogin},
    {"userId", &PlayerData::userId},
    {"UserLongId", &PlayerData::UserLongId},
    {"name", &PlayerData::name},
    {"level", &PlayerData::level},
    {"CurServerInfo",
        +[] { return ServerInfo::Current() ? Value(std::make_shared<ServerInfo>(*ServerInfo::Current())) : Value(); }},
    {"SetName", &PlayerData::SetName},
    {"OnChangePlayerName", &PlayerData::OnChangePlayerName},
};

}  // namespace Ostra::GameData
