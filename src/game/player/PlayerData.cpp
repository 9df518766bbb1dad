#include "player/PlayerData.h"

#include "core/EventHelper.h"

namespace Ostra::GameData {

void PlayerData::SetUserID(int64_t id) {
  session().setUserId(id);
  EventHelper::Do(OnChangeUserID, id);
}

void PlayerData::SetName(std::string name) {
  name_ = std::move(name);
  EventHelper::Do(OnChangePlayerName);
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

}  // namespace Ostra::GameData
