#include "hud/BattleSkillManager.h"

#include "core/KvEventManager.h"
#include "field/BattleManager.h"
#include "fighters/FighterAttacks.h"
#include "heroes/BattleSkillData.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "tables/Globals.h"

namespace Ostra {

using namespace GameBattle;

void BattleSkillManager::Begin() {
  StrategyPointCount = 0;
  for (const auto& [id, tactic] : BattleData::Instance().Attacker->BattleSkillDatas) tactic->ResetBeUsedCount();
}

void BattleSkillManager::GetStrategyPointBuildingDestoryPercent(int32_t percent) {
  constexpr int32_t kAll = 100;
  if (percent <= 0 || percent >= kAll) return;
  const int32_t step = Globals::number("BUILD_DESTORY_PER_RATE");
  int32_t points = Globals::number("BUILD_DESTORY_PER_RATE_STRATEGY_VALUE");
  const auto& buffs = BattleData::Instance().Defender->buffs_effect_list;
  if (const UserBuff::BuffItem* const buff = buffs.find(UserBuff::BuffAction::BattleStrategy))
    points = buff->applyWhole(static_cast<float>(points));
  const int32_t steps = step > 0 ? percent / step : 0;
  const int32_t gained = (steps - std::exchange(StrategyPointCount, steps)) * points;
  if (gained != 0) battleState().AddStrategyPoint(gained);
}

void BattleSkillManager::ConfirmCastSkill(const std::string& spellListID) {
  BattleAttackerItem& attacker = *BattleData::Instance().Attacker;
  const auto tactic = attacker.GetBattleSkillByID(spellListID);
  if (!tactic) return;
  battleState().AddStrategyPoint(-tactic->GetStrategyPoint());
  attacker.AddBattleSkillBeUsedCount(spellListID);
  ++battleState().TacticsUsed;
  KvEventManager::Inst().CallEvent("BattleSkill.RefreshItemStrategyPoint", {spellListID, Ref<Object>()});
  if (battleState().IsInBattle) KvEventManager::Inst().CallEvent("BattleLog.UseBattleSkill", {tactic->Skill_Name()});
}

namespace {

Ref<Fighter> casterOf(const std::string& spellListID) {
  for (const Ref<Fighter>& each : battleUnits().Spells)
    if (each && each->listID == spellListID) return each;
  return {};
}

}  // namespace

Ref<Fighter> BattleSkillManager::spell(const std::string& spellListID) {
  const Ref<Fighter> caster = casterOf(spellListID);
  return caster ? caster : BattleManager::Instance().AddCitySpell(spellListID, battleScreen().GetShootPos());
}

bool BattleSkillManager::isCasting(const std::string& spellListID) {
  const Ref<Fighter> caster = casterOf(spellListID);
  return caster && caster->combat->IsCasting();
}

}  // namespace Ostra
