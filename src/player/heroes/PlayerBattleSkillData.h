#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/Singletons.h"
#include "heroes/BattleSkillData.h"
#include "state/DataDictionary.h"
#include "tables/ReckonByTimeModel.h"

namespace Ostra {

// The player's tactics by code name, and the tactic that is being studied.
class PlayerBattleSkillData : public GameData::DataDictionary<std::string, std::shared_ptr<BattleSkillData>>,
                              public Singleton<PlayerBattleSkillData>,
                              public CallbackReceiver {
public:
  PlayerBattleSkillData();
  ~PlayerBattleSkillData();

  Callback<> OnSkillUpdate;   // no tactic is being studied any more
  std::string StudySkillKey;  // the tactic that is being studied; empty: none
  int32_t StudyLevel = 0;
  ReckonByTimeModel StudyTime{nullptr};

  bool IsStudingSkill() const { return !StudySkillKey.empty(); }
  bool IsHaveCouldStudySkill() const;
  int32_t GetMaxSkillCount() const;  // number of slots for tactics in the attack lineup

  void StartStudySkill(const std::string& name, int32_t level, WallTime startTime, int32_t length);
  // Pays gems to finish the study of the tactic at once. Returns false if the player isn't studying a tactic or doesn't
  // have enough gems.
  bool StudyFinishNow();
  void StopStudy();
  GameData::DataOperateResult Clear() override;  // also forgets which tactic is being studied

private:
  std::shared_ptr<BattleSkillData> studied() const;  // null: the player isn't studying a tactic
  void OnStudyFinish();
  void finish(const std::string& key);
  void clear();
  void handleRefused(const std::string& messageType, const std::string& reason);
};

}  // namespace Ostra
