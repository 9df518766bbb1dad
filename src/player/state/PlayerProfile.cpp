#include "state/PlayerProfile.h"

#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "state/PlayerData.h"
#include "tables/Feat_levelTableItem.h"

namespace Ostra::GameData {

namespace {

bool isOwnCityShown() { return session().isMyCity && session().isMyCityShown; }

}  // namespace

void PlayerProfile::SetUserID(int64_t id) {
  session().setUserId(id);
  EventHelper::Do(OnChangeUserID, id);
}

void PlayerProfile::SetName(std::string name) {
  name_ = std::move(name);
  EventHelper::Do(OnChangePlayerName);
  const auto& clan = HotScriptClassMapping::ClanData;
  if (clan && clan->IsHaveClan() && clan->HasMyClan()) clan->SetMyClanMemInfoName(name_);
}

void PlayerProfile::CurServerInfo(ServerInfo server) {
  const std::string name = server.Name;
  ServerInfo::Choose(std::move(server));
  EventHelper::Do(OnChangeServer, name);
}

const PlayerHeadModel& PlayerProfile::HeadModel() {
  if (!headModel_.HeadTableItem) headModel_.UpdateHeadModel(head_);
  return headModel_;
}

void PlayerProfile::SetHead(const std::string& head) {
  head_ = head.empty() ? "1" : head;
  headModel_.UpdateHeadModel(head_);
  if (isOwnCityShown()) EventHelper::Do(OnHeadChange);
}

void PlayerProfile::SetTitle(const std::string& title) {
  const Feat_levelTableItem* const feat = player().FeatModel().PlayerFeatLevelTableItem;
  title_ = title.empty() && feat ? feat->Title.str() : title;
  if (isOwnCityShown()) EventHelper::Do(OnTitleChange);
}

void PlayerProfile::SetActivityTitle(std::string title) {
  activityTitle_ = std::move(title);
  if (isOwnCityShown()) EventHelper::Do(OnTitleChange);
}

void PlayerProfile::clear() {
  oUserId = UserTodayOnlinTime = UserOnlinTime = unionId = 0;
  createTime = LoginTime = lastLoginTime = lastProtectTime = {};
  legionRanklevel = levelProgress = ArenaRank = IsFirstLogin = 0;
  head_ = title_ = activityTitle_ = legion = "";
  headModel_ = {};
}

}  // namespace Ostra::GameData
