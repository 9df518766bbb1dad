#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

struct SkillBasicTableItem;
struct SpellTableItem;

// A tactic at a certain level. It is cast in attacks. Each cast costs strategy points, and later casts may cost more.
class BattleSkillData {
public:
  explicit BattleSkillData(const Json& json);         // from the server's data: {"codeName", "level"}
  explicit BattleSkillData(const std::string& name);  // a tactic that isn't learnt yet
  BattleSkillData(const std::string& name, int32_t level);
  // For the tactics of stages. `listID` is the id of the tactic's row. `isTrue` is ignored; it only selects this
  // constructor.
  BattleSkillData(const std::string& listID, bool isTrue);

  bool IsSelect = false;  // whether the tactic is in the attack lineup

  const std::string& SpellListID() const { return spellListID_; }  // id of the tactic's row; battles use it as the name
  const std::string& Skill_Name() const { return skillName_; }     // code name, which is the same at all levels
  int32_t Skill_Level() const { return skillLevel_; }              // 0: not learnt
  // These two functions return null if the tables have no row for the tactic. The constructor has then logged an error.
  const SpellTableItem* StaticSpellTable() const { return spell_; }
  const SkillBasicTableItem* StaticBasicTable() const { return basic_; }

  void UpdateSkillInfo(int32_t level);
  void AddBeUsedCount();  // call it for each cast in a battle, because later casts may cost more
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
