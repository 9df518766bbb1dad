#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "heroes/HeroRecords.h"
#include "values/Json.h"
#include "world/Event.h"

namespace Ostra {

struct PVP_Limit_BattleTableItem;

namespace GameData {

// The drill, a mode of the arena whose rules change each season. Has today's battles, the ranking and the opponent.
class PerformingData : public Singleton<PerformingData>, public CallbackReceiver {
public:
  int32_t AttackCount = 0, BuyCount = 0;  // today's battles, and battles bought today
  int32_t Type = -1;                      // ListID of the season's rules; -1: not received yet
  int32_t CurRankValue = 0, CurStageIntegral = 0;
  std::vector<std::string> LimitCareers;  // careers that aren't allowed this season
  std::vector<BattleRankTopVO> RankList;
  std::shared_ptr<ArenaSimVO> OppArenaSimVO;  // null: no opponent was received
  std::vector<std::string> ReceivedRewards;
  int32_t StreakCount = 0;

  // Called each fixed step during the season. Receives the remaining time as text; "00:00": the season is over.
  Callback<const std::string&> OnTimer;
  Callback<> OnUpdateUI;  // the lineup or the season has changed, so the drill's screen must be updated
  Event<> OnRefOppArenaSimVO;

  void Clear();
  void InitNumber(const Json& json);      // reads "arenaRank" in the server's data about a city
  void InitPerforming(const Json& json);  // reads the answer to C2S_ArenaRank_Get_Info
  void RefOppArenaSimVO(const Json& json);
  void AddReceived(const std::string& key);

  int32_t secondsLeft() const;  // until the season ends
  int32_t freeMaxCount() const;
  int32_t MaxCanBuyCount() const;
  int32_t MaxCanCount() const { return freeMaxCount() + BuyCount; }
  int32_t RemainingCount() const { return MaxCanCount() - AttackCount; }
  // The rules of the season; null: not received yet, or the table has no such row.
  const PVP_Limit_BattleTableItem* CurTable() const;
  std::string GetCurRankReward(int32_t rank) const;   // ListID of the reward in the table req; empty: no reward
  bool IsLimitCareer(int32_t career) const;

private:
  void startSeasonTimer(int64_t endTime);
  void handleOnSeasonTime(float);

  std::shared_ptr<CoolTimeInfo> seasonTimer_;
  int64_t seasonEnd_ = 0;
};

}  // namespace GameData
}  // namespace Ostra
