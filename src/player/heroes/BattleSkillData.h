#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

struct SkillBasicTableItem;
struct SpellTableItem;

// A tactic that the player casts in an attack, at one level. Each cast costs strategy points, and later ones more.
class BattleSkillData {
public:
  explicit BattleSkillData(const Json& json);         // {"codeName", "level"}
  explicit BattleSkillData(const std::string& name);  // not learnt yet
  BattleSkillData(const std::string& name, int32_t level);
  BattleSkillData(const std::string& listID, bool isTrue);  // of a stage, by its row

  bool IsSelect = false;  // it stands in the attack lineup

  const std::string& SpellListID() const { return spellListID_; }  // its key in a battle
  const std::string& Skill_Name() const { return skillName_; }     // its key in the collection: the same at all levels
  int32_t Skill_Level() const { return skillLevel_; }              // 0: not learnt
  const SpellTableItem* StaticSpellTable() const { return spell_; }  // none, and reported, without a row
  const SkillBasicTableItem* StaticBasicTable() const { return basic_; }

  void UpdateSkillInfo(int32_t level);
  void AddBeUsedCount();  // one cast more in this battle
  void ResetBeUsedCount() { beUsedCount_ = 0; }
  int32_t GetStrategyPoint() const { return GetStrategyPointByCount(beUsedCount_); }  // what the next cast costs
  int32_t GetStrategyPointByCount(int32_t count) const;

private:
  void take(const SpellTableItem* row, int32_t level);

  std::string spellListID_, skillName_;
  int32_t skillLevel_ = 0;
  const SpellTableItem* spell_ = nullptr;
  const SkillBasicTableItem* basic_ = nullptr;
  int32_t beUsedCount_ = 0;
  std::vector<int32_t> prices_;
};

}  // namespace Ostra
