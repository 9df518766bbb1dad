#include "abilities/Ability.h"
#include "abilities/Effect.h"
#include "abilities/ModificationUnit.h"
#include "abilities/UnitManager.h"
#include "ground/GridQueries.h"
#include "physics/Collider.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

// Returns where a unit stands after an effect has moved it to `place`. This is on the ground, and a quarter of a cell
// before `place` along both axes. If there is a building at `place`, the position is also moved by half the size of the
// building, which leads from the centre of the building to its corner.
vec3 standingAt(vec3 place) {
  if (!ground().MapCenter) return place;
  const GridInfo* const cell = GridQueries::WorldCoordinateToGridInfo({place.x, place.z});
  vec3 corner = place;
  if (cell && cell->buildInfo && cell->buildInfo->object().child("Build")) {
    corner.x -= static_cast<float>(cell->buildInfo->gridW / 2);
    corner.z -= static_cast<float>(cell->buildInfo->gridH / 2);
  }
  const vec3 stand = corner - GridQueries::mimiVector, center = ground().MapCenter->transform.position();
  const int32_t i = GridQueries::FloatToInt(stand.x - center.x), j = GridQueries::FloatToInt(stand.z - center.z);
  const GridInfo* const under = i >= 1 && j >= 1 ? ground().GridArray.find(i, j) : nullptr;
  return under ? vec3(stand.x, center.y + static_cast<float>(under->gridHeight), stand.z) : corner;
}

}  // namespace

// Changes properties of a unit: (EffectModificationUnit {:Modification {:HP (+ Unit.HP 20.0)}}). Some names, such as
// Position, ScaleChange and SkillCD, aren't stats but actions.
class EffectModificationUnit final : public Effect {
public:
  std::string cType = "SrcUnit";
  DynamicScriptOption<std::shared_ptr<KvUnit::ModificationUnit>> modification;

protected:
  void OnExec(Context& context) override {
    const Ref<Unit> aimed = target();
    const bool isOnOther = cType == "DstUnit";
    const Ref<Unit> changed = isOnOther ? aimed : SrcUnit;
    if (!changed || changed->IsDie() || changed->IsDieing()) return;
    const auto changes = modification(scriptCall(), context).value_or(nullptr);
    if (!changes) return;
    changes->Unit = changed;
    for (const std::string& name : changes->names()) apply(*changed, *changes, name, isOnOther, aimed);
  }

private:
  static void apply(
      Unit& unit, const KvUnit::ModificationUnit& changes, const std::string& name, bool isOnOther, Ref<Unit> aimed) {
    const NodeRef value = changes.GetProperty(name);
    if (!value) return;
    if (name == "BoxCollider") {
      if (const Ref<BoxCollider> body = unit.component<BoxCollider>()) body->setSize(RT::EvalNode_Vector3(value));
    } else if (name == "Position") {
      unit.transform().setPosition(standingAt(RT::EvalNode_Vector3(value)));
      if (isOnOther) return unit.ResetAll();
      if (aimed) unit.transform().lookAt(aimed->transform().position());
      unit.ResetAll2();  // unlike ResetAll, this doesn't stop the skill that moves the unit
    } else if (name == "ScaleChange") {
      const NodeRef time = changes.GetProperty("ChangeTime");
      unit.ChangeScale(RT::EvalNode_IntOrFloat(value), time ? RT::EvalNode_IntOrFloat(time) : 0);
    } else if (name == "SkillCD") {
      // The value is added to the cooldown. Values between -1 and 1 are a share of the whole cooldown, all other values
      // are seconds.
      const float change = RT::EvalNode_IntOrFloat(value);
      if (!unit.ActiveATKAbility) return;
      if (std::abs(change) >= 1)
        unit.ActiveATKAbility->ModifyCDTime(change);
      else
        unit.ActiveATKAbility->ModifyCDPersents(change);
    } else {
      unit.SetProperty_unknowValueType(name, RT::EvalNode_IntOrFloat(value));
      if (name == "HP" && unit.HP() > unit.MaxHP()) unit.SetProperty("HP", unit.MaxHP());
    }
  }
};

const EffectFactory<EffectModificationUnit> kEffectModificationUnit{
    "EffectModificationUnit", {
                                  {":Type", &EffectModificationUnit::cType, kOnWhom},
                                  {":Modification", &EffectModificationUnit::modification, kRequired},
                              }};

}  // namespace Ostra::GameLib::KvUnit
