#include "abilities/AbilityManagerHelper.h"

#include "abilities/EffectManager.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"

namespace Ostra::GameLib::KvUnit {

namespace {

// Defines how the ability is aimed. Tactics without a range aren't aimed.
void setAreas(Ability& ability, const SkillBasicTableItem& row, bool isSpell) {
  const bool isRanged = isSpell || row.SelectRange != 0;
  if (row.SelectRange > 0) ability.RangeArea = std::make_shared<CircleArea>(row.SelectRange);
  if (row.SelectRange == -2) ability.FirstSelectType = SelectPointType::FirstAera;
  if (row.SelectRange == -3) {
    ability.FirstSelectType = SelectPointType::SecondAera;
    if (isSpell) ability.FirstSelectRange = 15;
  }
  if (isSpell && row.SelectRange == 0) return;
  switch (row.EffectRangeType) {
    case 1:
      ability.SelectArea = std::make_shared<CircleArea>(row.EffectRange1);
      ability.SelectType = isRanged ? AreaSelectType::InRangeCircle : AreaSelectType::NoRangeCircle;
      break;
    case 2:
      ability.SelectArea = std::make_shared<LineArea>(row.EffectRange2, row.EffectRange1, vec3(0, 0, 1));
      ability.SelectType = AreaSelectType::Line;
      break;
    case 3:
      ability.SelectArea =
          std::make_shared<FanShapedArea>(row.EffectRange1, row.EffectRange2, isSpell ? vec3(0, 0, 1) : vec3(1, 0, 0));
      ability.SelectType = AreaSelectType::Fan;
      break;
    case 4: {
      constexpr float kMore = 0.4f;  // cells that are added to the attack range of the unit
      const float range = isRanged                ? 0
                          : row.EffectRange1 == 0 ? ability.SrcUnit->GetProperty_float("AttackDistance") + kMore
                          : row.EffectRange1 == -1 || row.EffectRange1 == -2 ? row.EffectRange1
                                                                             : 0;
      ability.SelectArea = std::make_shared<SingleUnitArea>(range);
      ability.SelectType = isRanged ? AreaSelectType::InRangeUnit : AreaSelectType::NoRangeUnit;
      break;
    }
    default: break;
  }
}

template <class Create>
std::shared_ptr<Ability> create(const SkillBasicTableItem& row, Unit& unit, bool isSpell, const Create& createEffect) {
  auto ability = std::make_shared<AbilEffectInstant>();
  ability->Init(unit.UnitContext(), unit);
  ability->SkillBase = &row;
  ability->Name = row.ListID;
  ability->Widget = ability->AbilityType = row.SkillType;
  ability->CoolDownTime(row.CoolDownTime);
  // The cooldown is over at the start, so that the first cast waits only for InitialCoolDownTime.
  ability->addCoolDownTime = row.CoolDownTime;
  ability->InitialCoolDownTime = row.InitialCoolDownTime;
  ability->PreSkillTime = row.PrepareTime;
  ability->Icon = row.Icon;
  ability->SkillDescription = row.SkillDescription;
  ability->PreSkillEffectPath = row.LoopEffectName;
  ability->AbilityCamp = static_cast<UnitCamp>(row.EffectCamp);
  ability->AbilityUnitType = row.EffectUnitType;
  ability->AbilitySortType = toInt(row.SortType);
  const std::string effect(row.SkillEffectGroupID);
  if (!effect.empty()) ability->SetEffect(createEffect(effect, ability->AbilityContext(), ability.get(), &unit));
  setAreas(*ability, row, isSpell);
  return ability;
}

}  // namespace

std::shared_ptr<Ability> AbilityManagerHelper::CreateBySkillBase(std::string_view row, Unit& unit) {
  return CreateBySkillBase(ExcelData::GetSkillBasicDic().find(row), unit);
}

std::shared_ptr<Ability> AbilityManagerHelper::CreateBySkillBase(const SkillBasicTableItem* skillBase, Unit& unit) {
  if (!skillBase) return {};
  return create(
      *skillBase, unit, false, [](const auto&... with) { return EffectManager::Inst().CreateEffect(with...); });
}

std::shared_ptr<Ability> AbilityManagerHelper::CreateBySpellBase(const SpellTableItem& spell, Unit& unit) {
  const SkillBasicTableItem* const row = ExcelData::GetSkillBasicTableItem(spell.SkillName);
  return row ? create(*row, unit, true, SpellManager::CreateSpell) : nullptr;
}

}  // namespace Ostra::GameLib::KvUnit
