#include "abilities/DelayDestory.h"
#include "abilities/Effect.h"
#include "abilities/Mover.h"
#include "abilities/UnitManager.h"
#include "assets/PoolManager.h"
#include "core/OstraUtil.h"
#include "ui/effects/SceneEffects.h"
#include "units/UnitVisual.h"

namespace Ostra::GameLib::KvUnit {

namespace {

// Removes a created unit as soon as its creator is gone, because nothing else would remove it.
class OrphanedUnitRemover final : public Mover {
public:
  explicit OrphanedUnitRemover(Ref<Unit> maker) : maker_(maker) {}
  void OnUpdate() override {
    if (!maker_) SrcUnit->Kill();
  }

private:
  Ref<Unit> maker_;
};

}  // namespace

// Creates a unit that the script file defines in its form `Units`: (EffectCreateUnit {:UnitName "Whirl"}). Later steps
// can use the unit as LastCreateUnit.
class EffectCreateUnit final : public Effect {
public:
  UnitName Name_;
  std::string BindingType;
  DynamicScriptOption<vec3> Position;

protected:
  void OnExec(Context& context) override {
    const std::shared_ptr<Ability> cause = ability();
    const Ref<Unit> unit = UnitManager::CreateUnit(Name_.name, *EffectContext, *SrcUnit, cause.get());
    if (!unit) return;
    unit->groupType = SrcUnit->groupType;
    if (Position)
      unit->transform().setPosition(Position(scriptCall(), context).value_or(vec3(0)));
    else if (!BindingType.empty())
      SrcUnit->AttackToBindingPoint(unit->object(), BindingType);
    else
      unit->transform().setPosition(SrcUnit->transform().position());
    unit->AddMover(std::make_shared<OrphanedUnitRemover>(SrcUnit));
    static const KvLisp::Name kLast("LastCreateUnit");
    storeForLaterSteps(kLast, unitNode(unit));
    // Only the scope of an EffectSeq defines LastCreateUnit in advance. Outside of a sequence, defines it here.
    EffectContext->Define(kLast, unitNode(unit));
    unit->object().setActive(true);
    unit->SetTrailEnable(true);
  }
};
const EffectFactory<EffectCreateUnit> kEffectCreateUnit{
    "EffectCreateUnit", {
                            {":UnitName", &EffectCreateUnit::Name_, kRequired},
                            {":BindingPoint", &EffectCreateUnit::BindingType, kBindingPoints},
                            {":Position", &EffectCreateUnit::Position},
                        }};

// Shows a visual effect on a unit or at a place: (EffectCreateGameObject {:PrefabPath "Skill/Ice" :Type "Point"
// :Position SelectArea.Position :DestoryTime 2.0}). With a :TargetType, the effect is a ray that ends at another unit
// or place.
class EffectCreateGameObject final : public Effect {
public:
  EffectName path;
  std::string cType = "SrcUnit", BindingType;
  DynamicScriptOption<vec3> Position, Dir;
  DynamicScriptOption<Ref<Unit>> SetUnit;
  DynamicScriptOption<float> DestoryTime;
  DynamicScriptOption<std::string> TargetType, TargetBindingPoint;

protected:
  void OnExec(Context& context) override {
    const BuiltinCallContext form = scriptCall(context);
    const Ref<Object> shown = PoolInstantiater::Spawn(path.name, vec3(0));
    if (!shown) return;
    shown->transform.setLocalPosition(vec3(0));
    shown->transform.setLocalRotation(quat(1, 0, 0, 0));

    constexpr vec3 kAboveGround{0, 0.2f, 0};
    const vec3 place = Position(form, context).value_or(vec3(0)) + kAboveGround;
    const Ref<Unit> aimed = target();
    const bool isAtPoint = cType == "Point";
    const Ref<Unit> on = cType == "SrcUnit" ? SrcUnit
                         : isAtPoint        ? Ref<Unit>()
                         : cType == "Unit"  ? SetUnit(form, context).value_or(nullptr)
                                            : aimed;
    if (isAtPoint)
      shown->transform.setPosition(place);
    else if (on)
      shown->setParent(UnitVisual::modelOf(on->object()), Object::Keep::LocalPlace);
    else
      return PoolInstantiater::UnSpawn(true, shown);  // there is no such unit, or it has left the battle

    if (const vec3 direction = Dir(form, context).value_or(vec3(0)); direction != vec3(0))
      shown->transform.lookAt(shown->transform.position() + direction);
    if (!BindingType.empty() && on) on->AttackToBindingPoint(shown, BindingType);
    if (const auto seconds = DestoryTime(form, context)) OstraUtil::TouchComponent<DelayDestory>(shown)->Run(*seconds);
    if (TargetType) drawRay(*shown, TargetType(form, context).value_or(""), place, isAtPoint, form, context);
  }

private:
  void drawRay(Object& shown, const std::string& to, vec3 place, bool isFromPoint, const BuiltinCallContext& form,
      Context& context) {
    if (to.empty()) return;
    const Ref<Unit> end = to == "SrcUnit" ? SrcUnit : to == "Point" ? Ref<Unit>() : DstUnit = SrcUnit->aim();
    const std::string point = TargetBindingPoint(form, context).value_or("");
    OstraUtil::TouchComponent<LaserEffect>(shown)->SetTarget(isFromPoint ? Ref<Object>() : Ref<Object>(shown),
        shown.transform.position(), end ? end->GetBindingPoint(point) : Ref<Object>(), place);
  }
};
const EffectFactory<EffectCreateGameObject> kEffectCreateGameObject{
    "EffectCreateGameObject", {
                                  {":PrefabPath", &EffectCreateGameObject::path, kRequired},
                                  {":Type", &EffectCreateGameObject::cType, "SrcUnit DstUnit Point Unit"},
                                  {":BindingPoint", &EffectCreateGameObject::BindingType, kBindingPoints},
                                  {":Position", &EffectCreateGameObject::Position},
                                  {":Unit", &EffectCreateGameObject::SetUnit},
                                  {":Dir", &EffectCreateGameObject::Dir},
                                  {":DestoryTime", &EffectCreateGameObject::DestoryTime},
                                  {":TargetType", &EffectCreateGameObject::TargetType, "SrcUnit DstUnit Point"},
                                  {":TargetBindingPoint", &EffectCreateGameObject::TargetBindingPoint, kBindingPoints},
                              }};

}  // namespace Ostra::GameLib::KvUnit
