#include "heroes/BattleSkillData.h"

#include <algorithm>

#include "heroes/LineupData.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/TableHelper.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::vector<int32_t> pricesOf(std::string_view list) {  // parses a list such as "3;5;8"
  std::vector<int32_t> prices;
  while (!list.empty()) {
    const size_t end = std::min(list.find(';'), list.size());
    if (end > 0) prices.push_back(jsonInteger<int32_t>(Json(list.substr(0, end))));
    list.remove_prefix(std::min(end + 1, list.size()));
  }
  return prices;
}

}  // namespace

BattleSkillData::BattleSkillData(const Json& json) {
  const std::string name = jsonText(json.at("codeName"));
  const auto level = jsonInteger<int32_t>(json.at("level"));
  setRow(TableHelper::GetSpellByLevel(name, level), level);
  if (!spell_) Log::error("不存在的新战法Key: {} level: {}", name, level);
}

BattleSkillData::BattleSkillData(const std::string& name) {
  setRow(TableHelper::GetSpellByLevel(name, 1), 0);
  if (!spell_) Log::error("不存在的战法Key{}", name);
}

BattleSkillData::BattleSkillData(const std::string& name, int32_t level) {
  setRow(TableHelper::GetSpellByLevel(name, level), level);
  if (!spell_) Log::error("不存在的战法Key{}", name);
}

BattleSkillData::BattleSkillData(const std::string& listID, bool) {
  const SpellTableItem* const row = ExcelData::GetSpellDic().find(listID);
  setRow(row, row ? row->Level : 0);
  if (!row) Log::error("不存在的战法ListID{}", listID);
}

void BattleSkillData::setRow(const SpellTableItem* row, int32_t level) {
  if (!row) return;
  spell_ = row;
  basic_ = ExcelData::GetSkillBasicDic().find(row->SkillName);
  if (!basic_) Log::error("不存在的技能Key: {}", row->ClientCodename);
  spellListID_ = row->ListID;
  skillName_ = row->ClientCodename;
  skillLevel_ = level;
  prices_ = pricesOf(row->StrategyPoint);
  beUsedCount_ = 0;
}

void BattleSkillData::UpdateSkillInfo(int32_t level) {
  const SpellTableItem* const row = TableHelper::GetSpellByLevel(skillName_, level);
  if (!row) return Log::error("不存在的新战法Key{}", skillName_);
  if (!ExcelData::HasSkillBasicListID(row->SkillName)) return Log::error("不存在的技能Key{}", skillName_);
  auto& lineups = GameData::LineupData::Instance();
  if (IsSelect) lineups.RemoveSpells(BattleLineupType::Attack, skillName_);
  setRow(row, level);
  if (IsSelect) lineups.AddSpells(BattleLineupType::Attack, skillName_);
}

void BattleSkillData::AddBeUsedCount() {
  if (beUsedCount_ + 1 < static_cast<int32_t>(prices_.size())) ++beUsedCount_;
}

int32_t BattleSkillData::GetStrategyPointByCount(int32_t count) const {
  if (prices_.empty()) return 0;
  return count >= 0 && static_cast<size_t>(count) < prices_.size() ? prices_[static_cast<size_t>(count)]
                                                                   : prices_.back();
}

const MemberTable<BattleSkillData> kBattleSkillData = {
    Members<&BattleSkillData::IsSelect, &BattleSkillData::SpellListID, &BattleSkillData::Skill_Name,
        &BattleSkillData::Skill_Level, &BattleSkillData::StaticSpellTable, &BattleSkillData::StaticBasicTable,
        &BattleSkillData::UpdateSkillInfo, &BattleSkillData::AddBeUsedCount, &BattleSkillData::ResetBeUsedCount,
        &BattleSkillData::GetStrategyPoint, &BattleSkillData::GetStrategyPointByCount>{},
    {"Of", &made<BattleSkillData, std::string, int32_t>},  // receives the code name and the level
};

}  // namespace Ostra
