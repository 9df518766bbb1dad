#include "abilities/Ability.h"
#include "abilities/BattleFormulaModule.h"
#include "abilities/Effect.h"
#include "abilities/UnitManager.h"
#include "match/BattleState.h"

namespace Ostra::GameLib::KvUnit {

// Damages or heals a unit: (EffectDamage {:DistanceType 2}). In a replay, the damage comes from the record.
class EffectDamage final : public Effect {
public:
  static constexpr int32_t kHeal = 2;
  int32_t distanceType = 0;  // 0: melee; 1: ranged; 2: healing
  float baseCrit = 0, baseCritDamage = 0, attackPercent = 1, attackConstant = 0;
  std::string camp, cType, unitType;
  DynamicScriptOption<float> attackValue;  // replaces the result of the damage formula
  DynamicScriptOption<float> hpSteal;      // share of the damage that heals the attacker, in thousandths

protected:
  void OnExec(Context& context) override {
    const Ref<Unit> aimed = target();
    const bool isForItself = cType == "SrcUnit";
    const Ref<Unit> hit = isForItself ? SrcUnit : aimed;
    if (!hit) return;
    const UnitCamp usual = distanceType == kHeal || isForItself ? UnitCamp::Self : UnitCamp::Enemy;
    if (!UnitManager::IsSelectUnitType(unitType, *hit) ||
        !UnitManager::IsSelectCamp(UnitManager::campOf(camp, usual), *hit, *SrcUnit))
      return;
    if (battleState().isReplay) return strikeAgain(*hit, context);

    auto [damage, isCrit] = BattleFormulaModule::CalcDamage(
        *SrcUnit, *hit, {distanceType, baseCrit, baseCritDamage, attackPercent, attackConstant});
    if (const auto value = attackValue(scriptCall(), context)) damage = distanceType == kHeal ? -*value : *value;
    const std::shared_ptr<Ability> cause = ability();
    hit->BeAttackEffect(SrcUnit, cause.get(), distanceType, damage, isCrit);
    if (SrcUnit && SrcUnit->hasListener("Damage")) SrcUnit->CallEvent("Damage", {cause, isCrit, distanceType, isCrit});
    if (hit && hit->hasListener("BeDamage")) hit->CallEvent("BeDamage", {distanceType, isCrit});
    if (const float share = hpSteal(scriptCall(), context).value_or(0) * 0.001f; share > 0 && SrcUnit)
      SrcUnit->BeAttack(hit, {.amount = -std::abs(damage * share), .isCrit = isCrit});
  }

private:
  void strikeAgain(Unit& hit, Context& context) {
    hit.BeAttackEffect(SrcUnit, nullptr, distanceType, 0, false);
    if (SrcUnit && hpSteal(scriptCall(), context).value_or(0) > 0) SrcUnit->BeAttack(hit, {});
  }
};

const EffectFactory<EffectDamage> kEffectDamage{"EffectDamage", {
                                                                    {":BaseCrit", &EffectDamage::baseCrit},
                                                                    {":BaseCritDamage", &EffectDamage::baseCritDamage},
                                                                    {":DistanceType", &EffectDamage::distanceType},
                                                                    {":AttackPercent", &EffectDamage::attackPercent},
                                                                    {":AttackConstant", &EffectDamage::attackConstant},
                                                                    {":Camp", &EffectDamage::camp, kCamps},
                                                                    {":Type", &EffectDamage::cType, kOnWhom},
                                                                    {":UnitType", &EffectDamage::unitType, kUnitTypes},
                                                                    {":HPSteal", &EffectDamage::hpSteal},
                                                                    {":AttackValue", &EffectDamage::attackValue},
                                                                }};

}  // namespace Ostra::GameLib::KvUnit
