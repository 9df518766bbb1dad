#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "heroes/HeroRecords.h"
#include "values/Event.h"
#include "values/Json.h"

namespace Ostra {

struct PVP_Limit_BattleTableItem;

namespace GameData {

// The drill in the arena: today's battles, the season's rules and ranking, and who stands opposite.
class PerformingData : public Singleton<PerformingData>, public Bindable {
public:
  int32_t AttackCount = 0, BuyCount = 0;  // today's
  int32_t Type = -1;                      // the row of the season; -1 before the server said it
  int32_t CurRankValue = 0, CurStageIntegral = 0;
  std::vector<std::string> LimitCareers;  // barred this season
  std::vector<BattleRankTopVO> RankList;
  std::shared_ptr<ArenaSimVO> OppArenaSimVO;  // none when there is no opponent
  std::vector<std::string> ReceivedRewards;
  int32_t StreakCount = 0;

  Callback<const std::string&> OnTimer;  // often: the rest of the season, with padded numbers; "00:00": it is over
  Callback<> OnUpdateUI;                 // the lineup or the season has changed: the drill's screen shows it anew
  Event<> OnRefOppArenaSimVO;

  void Clear();
  void InitNumber(const Json& json);      // from the login
  void InitPerforming(const Json& json);  // from the drill's own answer
  void RefOppArenaSimVO(const Json& json);
  void AddReceived(const std::string& key);

  int32_t secondsLeft() const;  // of the season
  int32_t freeMaxCount() const;
  int32_t MaxCanBuyCount() const;
  int32_t MaxCanCount() const { return freeMaxCount() + BuyCount; }
  int32_t RemainingCount() const { return MaxCanCount() - AttackCount; }
  const PVP_Limit_BattleTableItem* CurTable() const;  // none before the server said it
  std::string GetCurRankReward(int32_t rank) const;   // a req row; empty: none
  bool IsLimitCareer(int32_t career) const;

private:
  void startSeason(int64_t endTime);
  void handleOnSeasonTime(float);

  std::shared_ptr<CoolTimeInfo> season_;
  int64_t seasonEnd_ = 0;
};

}  // namespace GameData
}  // namespace Ostra
