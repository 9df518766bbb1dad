#include "heroes/PerformingData.h"

#include <algorithm>
#include <limits>

#include "core/EventHelper.h"
#include "core/Session.h"
#include "heroes/LineupData.h"
#include "net/XqProtocol.h"
#include "rules/Ranks.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/PVP_Limit_BattleTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra::GameData {

namespace {

template <class T>
T read(const Json& json, const char* key) {
  T value{};
  XqProtocol::StrictReading reading(fmt::format("arena \"{}\"", key));
  TypeConverter<T>::read(json.at(key), value, reading);
  return value;
}

std::vector<std::string> readTexts(const Json& json) {  // numbers are converted to texts
  std::vector<std::string> texts;
  if (!json.is_null())
    for (const Json& entry : json.as_array()) texts.push_back(jsonText(entry));
  return texts;
}

}  // namespace

const PlayerDataReset kDrill({
    .clear = [] { PerformingData::Instance().Clear(); },
    .beginDay = [] { reset(PerformingData::Instance().AttackCount, PerformingData::Instance().BuyCount); },
});

void PerformingData::Clear() {
  if (seasonTimer_) CoolTimeManager::Instance().RemoveCoolTimeEvent(seasonTimer_);
  Type = -1;
  reset(AttackCount, BuyCount, CurRankValue, CurStageIntegral, LimitCareers, RankList, OppArenaSimVO, ReceivedRewards,
      StreakCount, seasonTimer_);
}

void PerformingData::InitNumber(const Json& json) {
  AttackCount = jsonInteger<int32_t>(json.at("attackTimes"));
  BuyCount = jsonInteger<int32_t>(json.at("buyCount"));
}

void PerformingData::InitPerforming(const Json& json) {
  const Json& rank = json.at("battleRankVO");
  startSeasonTimer(jsonInteger<int64_t>(json.at("endTime")));
  Type = jsonInteger<int32_t>(json.at("type"));
  CurRankValue = jsonInteger<int32_t>(rank.at("value"));
  CurStageIntegral = jsonInteger<int32_t>(rank.at("rewardValue"));
  LimitCareers = readTexts(json.at("heroType"));
  RankList = read<std::vector<BattleRankTopVO>>(rank, "top");
  OppArenaSimVO = read<std::shared_ptr<ArenaSimVO>>(json, "oppArenaSimVO");

  if (const Json* const streak = member(json, "winTimes")) StreakCount = jsonInteger<int32_t>(*streak);
  LineupVO own = read<LineupVO>(json, "selfLineupVO");
  if (!own.lineupHeros) own.lineupHeros = std::make_shared<std::vector<LineupHero>>();
  if (!own.spells) own.spells = std::make_shared<std::vector<std::string>>();
  auto& lineups = LineupData::Instance();
  if (lineups.Add(BattleLineupType::Performing, own) == DataOperateResult::HasItem)
    lineups.UpdateData(BattleLineupType::Performing, own);

  ReceivedRewards = readTexts(json.at("userReward"));
}

// Starts the countdown to the end of the season, and replaces the previous countdown. It uses the server's clock,
// because the game's own time stops while the device sleeps, and can run faster in battles.
void PerformingData::startSeasonTimer(int64_t endTime) {
  auto& timers = CoolTimeManager::Instance();
  if (seasonTimer_) timers.RemoveCoolTimeEvent(seasonTimer_);
  seasonEnd_ = endTime;
  seasonTimer_ = std::make_shared<CoolTimeInfo>();
  seasonTimer_->CoolTime = std::numeric_limits<float>::max();
  seasonTimer_->IgnoreTimeScale = true;
  seasonTimer_->OnTime = {this, &PerformingData::handleOnSeasonTime};
  timers.AddCoolTimeEvent(seasonTimer_);
}

void PerformingData::handleOnSeasonTime(float) {
  const double left = TimeHelper::GetCurrentToTarget(seasonEnd_);
  if (left <= 0) CoolTimeManager::Instance().RemoveCoolTimeEvent(seasonTimer_);
  EventHelper::Do(OnTimer, left <= 0 ? std::string("00:00") : TimeHelper::ToTimeText4(toInt(left)));
}

void PerformingData::RefOppArenaSimVO(const Json& json) {
  XqProtocol::StrictReading reading("arena opponent");
  TypeConverter<std::shared_ptr<ArenaSimVO>>::read(json, OppArenaSimVO, reading);
  EventHelper::Do(OnRefOppArenaSimVO);
}

void PerformingData::AddReceived(const std::string& key) {
  if (std::ranges::find(ReceivedRewards, key) == ReceivedRewards.end()) ReceivedRewards.push_back(key);
}

int32_t PerformingData::secondsLeft() const { return std::max(0, toInt(TimeHelper::GetCurrentToTarget(seasonEnd_))); }

int32_t PerformingData::freeMaxCount() const { return Globals::number("PVP_LIMIT_BATTLE_DAILY_FREE_TIMES"); }
int32_t PerformingData::MaxCanBuyCount() const { return Globals::number("PVP_LIMIT_BATTLE_DAILY_BUY_TIMES"); }

const PVP_Limit_BattleTableItem* PerformingData::CurTable() const {
  if (Type == -1) return nullptr;
  const auto* const row = ExcelData::GetPVP_Limit_BattleDic().find(fmt::format_int(Type).str());
  if (!row) EventHelper::DoException("PVP_Limit_Battle表未找到ListID:{}", Type);
  return row;
}

std::string PerformingData::GetCurRankReward(int32_t rank) const {
  const PVP_Limit_BattleTableItem* const row = CurTable();
  const bool isShown = row && rank < Globals::number("PVP_LIMIT_BATTLE_SHOW_LIMIT_NUM");
  return isShown ? std::string(rules::rankPrize(*row, rank)) : std::string();
}

bool PerformingData::IsLimitCareer(int32_t career) const {
  return std::ranges::find(LimitCareers, fmt::format_int(career).str()) != LimitCareers.end();
}

const MemberTable<PerformingData> kPerformingData = Members<&PerformingData::Instance, &PerformingData::AttackCount,
    &PerformingData::BuyCount, &PerformingData::Type, &PerformingData::CurRankValue, &PerformingData::CurStageIntegral,
    &PerformingData::LimitCareers, &PerformingData::RankList, &PerformingData::OppArenaSimVO,
    &PerformingData::ReceivedRewards, &PerformingData::StreakCount, &PerformingData::OnTimer,
    &PerformingData::OnUpdateUI, &PerformingData::OnRefOppArenaSimVO, &PerformingData::InitNumber,
    &PerformingData::InitPerforming, &PerformingData::RefOppArenaSimVO, &PerformingData::AddReceived,
    &PerformingData::secondsLeft, &PerformingData::freeMaxCount, &PerformingData::MaxCanBuyCount,
    &PerformingData::MaxCanCount, &PerformingData::RemainingCount, &PerformingData::CurTable,
    &PerformingData::GetCurRankReward, &PerformingData::IsLimitCareer>{};

}  // namespace Ostra::GameData
