#include "abilities/Ability.h"
#include "abilities/Behavior.h"
#include "abilities/Effect.h"
#include "abilities/UnitManager.h"
#include "match/NeededAssets.h"

namespace Ostra::GameLib::KvUnit {

// Adds buffs to a unit: (EffectApplyBehavior {:Behavior ["Stunned"] :Type "DstUnit"})
class EffectApplyBehavior final : public Effect {
public:
  std::vector<std::string> behaviorNameList;
  std::string type = "SrcUnit", camp, unitType;
  Ref<Unit> subUnit;

protected:
  void OnInit(const BuiltinCallContext& call) override {
    if (subUnit) storeForLaterSteps("SubUnit", unitNode(subUnit));
    // While the assets for a battle are collected, creates each buff once, because this adds its assets to
    // neededAssets(). A buff can apply itself, so creating it again each time would never end.
    if (neededAssets().isOpen && call.unit)
      for (const std::string& name : behaviorNameList)
        if (neededAssets().buffs.insert(name).second)
          BehaviorManager::Create(name, *call.unit, &call.context, call.ability);
  }

  void OnExec(Context&) override {
    const Ref<Unit> aimed = target();
    const bool isOnOther = type == "DstUnit";
    const UnitCamp side = UnitManager::campOf(camp, UnitCamp::All);
    for (const std::string& name : behaviorNameList) {
      const Ref<Unit> carrier = isOnOther ? aimed : SrcUnit;
      if (!carrier || carrier->IsDie()) return;
      if (isOnOther &&
          (!UnitManager::IsSelectUnitType(unitType, *carrier) || !UnitManager::IsSelectCamp(side, *carrier, *SrcUnit)))
        continue;
      const std::shared_ptr<Ability> cause = ability();
      carrier->AddBehavior(
          BehaviorManager::Create(name, *SrcUnit, EffectContext, cause.get()), isOnOther ? SrcUnit : aimed);
    }
  }
};

const EffectFactory<EffectApplyBehavior> kEffectApplyBehavior{
    "EffectApplyBehavior", {
                               {":Behavior", &EffectApplyBehavior::behaviorNameList, kRequired},
                               {":Type", &EffectApplyBehavior::type, kOnWhom},
                               {":SetSubUnit", &EffectApplyBehavior::subUnit},
                               {":Camp", &EffectApplyBehavior::camp, kCamps},
                               {":UnitType", &EffectApplyBehavior::unitType, kUnitTypes},
                           }};

// Removes buffs from a unit: (EffectClearBuff {:BuffImpactType ["DeBuff"]})
class EffectClearBuff final : public Effect {
public:
  std::vector<std::string> buffFlagTypeList, buffImpactTypeList, buffNamesList;
  bool forceRemove = false;
  std::string ctype = "SrcUnit";

protected:
  void OnExec(Context&) override {
    const Ref<Unit> aimed = target();
    const Ref<Unit> carrier = ctype == "DstUnit" && aimed ? aimed : SrcUnit;
    if (!carrier->IsDie()) carrier->RemoveBehavior(buffFlagTypeList, buffImpactTypeList, buffNamesList, forceRemove);
  }
};

const EffectFactory<EffectClearBuff> kEffectClearBuff{
    "EffectClearBuff", {
                           {":BuffFlagType", &EffectClearBuff::buffFlagTypeList},
                           {":BuffImpactType", &EffectClearBuff::buffImpactTypeList},
                           {":BuffNames", &EffectClearBuff::buffNamesList},
                           {":ForceRemove", &EffectClearBuff::forceRemove},
                           {":Type", &EffectClearBuff::ctype, kOnWhom},
                       }};

}  // namespace Ostra::GameLib::KvUnit
