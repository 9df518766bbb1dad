#include "state/PlayerExperience.h"

#include "core/EventHelper.h"
#include "rules/Levels.h"
#include "rules/Purse.h"
#include "state/BattleHooks.h"
#include "state/CityPropertyValueData.h"
#include "state/PlayerData.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/exp_levelsTableItem.h"

namespace Ostra::GameData {

namespace {

const exp_levelsTableItem* levelRow(int32_t level) { return ExcelData::Getexp_levelsTableItem(std::to_string(level)); }

CityPropertyValueData& properties() { return CityPropertyValueData::Instance(); }

}  // namespace

int32_t PlayerExperience::GetExp() const { return level() <= 1 ? exp_ : exp_ - GetTotalMaxExpByLv(level() - 1); }

int32_t PlayerExperience::GetMaxExp() const {
  if (level() < 1) return 0;  // the level is 0 after a logout, while the city is still visible
  const auto row = levelRow(level());
  return row ? row->ExpPoints : 0;
}

int32_t PlayerExperience::GetTotalMaxExpByLv(int32_t level) {
  int32_t sum = 0;
  for (int32_t i = 1; i <= level; ++i) {
    const auto row = levelRow(i);
    if (!row) break;
    sum += row->ExpPoints;
  }
  return sum;
}

void PlayerExperience::AddExp(int32_t num) {
  if (num < 0 || level() < 1) return;  // messages may arrive after a logout
  LevelUpNum = 0;
  exp_ = rules::changed(exp_, num);
  const int32_t levels = rules::levelAfter(level(), exp_, ExcelData::Getexp_levelsDic()) - level();
  levelUp(levels);
  LevelUpNum = levels;
  EventHelper::Do(OnExpChange);
  EventHelper::Do(player().OnTokenChange);
}

void PlayerExperience::levelUp(int32_t levels) {
  if (levels <= 0) return;
  BeginLevel = level();
  battleHooks().unlocked("", level() + levels, level());
  session().setLevel(level() + levels);
  player().RefreshApMax();
  player().RefreshEPMax();
  EventHelper::Do(OnLevelup);
}

void PlayerExperience::SetPrivilege(int32_t privilege) {
  privilege_ = privilege;
  EventHelper::Do(OnPrivilegeChange);
}

int32_t PlayerExperience::Vip_Level() const { return VipData::Instance().VipLevel(); }
void PlayerExperience::Vip_Level(int32_t level) { VipData::Instance().RefreshVipLevel(level); }
int32_t PlayerExperience::Exp_Vip() const { return VipData::Instance().VipExp(); }
void PlayerExperience::Exp_Vip(int32_t exp) { VipData::Instance().RefreshVipExp(exp); }

void PlayerExperience::AddVipExp(int32_t num) {
  if (num < 0) return;
  Exp_Vip(rules::changed(Exp_Vip(), num));
  Vip_Level(rules::vipLevel(Exp_Vip(), ExcelData::Getvip_levelsDic()));
  EventHelper::Do(player().OnTokenChange);
}

int32_t PlayerExperience::Honor() const { return properties().GetIntValue(CityPropertyValueType::Honor); }
void PlayerExperience::SetHonor(int32_t honor) {
  properties().SetIntValue(CityPropertyValueType::Honor, honor);
  SetHonorSection(honor);
  EventHelper::Do(player().OnTokenChange);
}
void PlayerExperience::SetHonorSection(int32_t honor) { honorSection_ = TableHelper::GetHonorSection(honor); }
int32_t PlayerExperience::GetHonorRank() const { return properties().GetIntValue(CityPropertyValueType::HonorRank); }
void PlayerExperience::SetHonorRank(int32_t rank) {
  if (rank >= 1 && rank > GetHonorRank()) properties().SetIntValue(CityPropertyValueType::HonorRank, rank);
}
int32_t PlayerExperience::ClanTask() const { return properties().GetIntValue(CityPropertyValueType::ClanTask); }
void PlayerExperience::SetClanTask(int32_t tasks) { properties().SetIntValue(CityPropertyValueType::ClanTask, tasks); }
int32_t PlayerExperience::onlineTime() const { return properties().GetIntValue(CityPropertyValueType::OnlineTime); }
void PlayerExperience::onlineTime(int32_t time) { properties().SetIntValue(CityPropertyValueType::OnlineTime, time); }

void PlayerExperience::clear() {
  BeginLevel = EndLevel = LevelUpNum = 0;
  exp_ = privilege_ = honorSection_ = 0;
}

}  // namespace Ostra::GameData
