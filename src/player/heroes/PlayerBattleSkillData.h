#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/Singletons.h"
#include "heroes/BattleSkillData.h"
#include "state/DataDictionary.h"
#include "tables/ReckonByTimeModel.h"

namespace Ostra {

// The player's tactics, by code name, and the one that is being studied.
class PlayerBattleSkillData : public GameData::DataDictionary<std::string, std::shared_ptr<BattleSkillData>>,
                              public Singleton<PlayerBattleSkillData>,
                              public Bindable {
public:
  PlayerBattleSkillData();
  ~PlayerBattleSkillData();

  Callback<> OnSkillUpdate;   // a study has ended
  std::string StudySkillKey;  // empty: none
  int32_t StudyLevel = 0;
  ReckonByTimeModel StudyTime{nullptr};

  bool IsStudingSkill() const { return !StudySkillKey.empty(); }
  bool IsHaveCouldStudySkill() const;
  int32_t GetMaxSkillCount() const;  // places for tactics in the attack lineup

  void StartStudySkill(const std::string& name, int32_t level, WallTime startTime, int32_t length);
  bool StudyFinishNow();  // for gems. False when it can't be
  void StopStudy();
  GameData::DataOperateResult Clear() override;  // with what is studied

private:
  std::shared_ptr<BattleSkillData> studied() const;  // none when no study runs
  void OnStudyFinish();
  void finish(const std::string& key);
  void clear();
  void handleRefused(const std::string& messageType, const std::string& reason);
};

}  // namespace Ostra
