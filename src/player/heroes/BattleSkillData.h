#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

struct SkillBasicTableItem;
struct SpellTableItem;

// A tactic of the player at a certain level. It is cast in attacks. Each cast costs strategy points, and later casts
// may cost more.
class BattleSkillData {
public:
  explicit BattleSkillData(const Json& json);         // {"codeName", "level"}
  explicit BattleSkillData(const std::string& name);  // not learnt yet
  BattleSkillData(const std::string& name, int32_t level);
  // For stages; `listID`: id of the tactic's row, `isTrue`: ignored, it only selects this constructor.
  BattleSkillData(const std::string& listID, bool isTrue);

  bool IsSelect = false;  // is in the attack lineup

  const std::string& SpellListID() const { return spellListID_; }  // id of its row; names the tactic in a battle
  const std::string& Skill_Name() const { return skillName_; }     // code name, which is the same at all levels
  int32_t Skill_Level() const { return skillLevel_; }              // 0: not learnt
  // Null if the table has no row. An error was then logged.
  const SpellTableItem* StaticSpellTable() const { return spell_; }
  const SkillBasicTableItem* StaticBasicTable() const { return basic_; }

  void UpdateSkillInfo(int32_t level);
  void AddBeUsedCount();  // counts a cast in this battle
  void ResetBeUsedCount() { beUsedCount_ = 0; }
  int32_t GetStrategyPoint() const { return GetStrategyPointByCount(beUsedCount_); }  // the cost of the next cast
  int32_t GetStrategyPointByCount(int32_t count) const;

private:
  void setRow(const SpellTableItem* row, int32_t level);

  std::string spellListID_, skillName_;
  int32_t skillLevel_ = 0;
  const SpellTableItem* spell_ = nullptr;
  const SkillBasicTableItem* basic_ = nullptr;
  int32_t beUsedCount_ = 0;
  std::vector<int32_t> prices_;
};

}  // namespace Ostra
