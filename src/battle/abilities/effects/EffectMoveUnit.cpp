#include "abilities/Effect.h"
#include "abilities/EffectManager.h"
#include "abilities/Mover.h"
#include "abilities/UnitManager.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

// Moves a unit, for example in a charge: (EffectMoveUnit {:Mover '(LineMover Unit.Dir 6.0 12.0) :CollisionUnitEffect
// (EffectDamage {})}). Each unit that the moving unit touches is hit only once.
class EffectMoveUnit final : public LongRunningScriptEffect {
public:
  QuotedForm MoverList;
  std::shared_ptr<Effect> CollisionUnitEffect, MoveEndEffect;
  std::string UnitType, Camp;
  DynamicScriptOption<Ref<Unit>> Target;

  void Stop() override {  // the movement continues, but runs no more effects
    if (mover_) mover_->MoveEndEvent.clear();
    over();
  }

protected:
  void OnExec(Context& context) override {
    IsFinish = false;
    moved_ = Target(scriptCall(), context).value_or(SrcUnit);
    const auto isUp = [](const Ref<Unit>& unit) { return unit && !unit->IsDie() && !unit->IsDieing(); };
    if (!isUp(SrcUnit) || !moved_ || !(SrcUnit->ObjType == ObjType::Spell || isUp(DstUnit))) {
      if (moved_ && moved_->ObjType == ObjType::Bullet) moved_->Kill();
      return over();
    }
    const auto self = std::static_pointer_cast<EffectMoveUnit>(shared_from_this());
    if (CollisionUnitEffect) {
      touch_ = {self, &EffectMoveUnit::onTouch};
      moved_->AddUnitEvent("OnTriggerEnter", touch_);
    }
    mover_ = moverOf(context);
    mover_->MoveEndEvent += {self, &EffectMoveUnit::arrive};
    moved_->AddMover(mover_);
    storeForLaterSteps("MoveUnit", unitNode(moved_));
    mover_->Start();
  }

private:
  // Creates the mover that the script describes. Here the arguments of a LineMover are direction, distance and speed.
  // Everywhere else, the speed comes before the distance.
  std::shared_ptr<Mover> moverOf(Context& context) const {
    const Args form = need<ListNode>(MoverList.form, ":Mover").nodes;
    const std::string& kind = need<SymbolNode>(form.empty() ? NodeRef() : form[0], "the kind of a mover").Val;
    const BuiltinCallContext values{form.subspan(1), context, SrcUnit.get(), ability().get()};
    if (kind == "LineMover") {
      auto line = std::make_shared<LineMover>();
      line->MoveDir = values.vector(0);
      line->MoveDistance = values.number(1);
      line->Speed = values.number(2);
      return line;
    }
    if (kind == "ParabolaMover") {
      auto arc = std::make_shared<ParabolaMover>();
      arc->TargetPosition = values.vector(0);
      arc->Height = values.number(1);
      arc->Speed = values.number(2);
      arc->SrcPosition = moved_->transform().position();
      if (moved_->ObjType != ObjType::Bullet) arc->TargetPosition = beforeWalls(arc->SrcPosition, arc->TargetPosition);
      return arc;
    }
    if (kind == "TrackMover") return std::make_shared<TrackMover>();
    throw LispError(
        fmt::format("Unknown mover {}. Use LineMover, ParabolaMover or TrackMover", kind), MoverList.form.get());
  }

  // A unit that jumps at a building lands on the ground at the edge of the building, even if the building stands higher
  // or lower than the unit.
  vec3 beforeWalls(vec3 from, vec3 to) const {
    if (!DstUnit || DstUnit->ObjType != ObjType::Building) return to;
    const vec3 way(to.x - from.x, 0, to.z - from.z);
    const float length = glm::length(way);
    if (length <= DstUnit->BlockSize) return from;
    vec3 edge = to - way * (DstUnit->BlockSize / length);
    const vec2 place = GridQueries::WorldToGameCoordinate({edge.x, edge.z});
    if (GridQueries::GameCoordinateToGridInfo(place)) edge.y = GridQueries::SceneHeight() + PathGrid::heightAt(place);
    return edge;
  }

  std::vector<Ref<Unit>>& touched() const { return EffectManager::Inst().dic_TriggerName[SrcUnit->GetRecordId()]; }

  void onTouch(Unit&, const ValueList& args) {
    const Ref<Unit> unit = args[0].as<Ref<Unit>>();
    if (!unit || !moved_ || !SrcUnit || IsFinish || std::ranges::find(touched(), unit) != touched().end()) return;
    touched().push_back(unit);
    if (UnitManager::IsSelectUnitType(UnitType, *unit) &&
        UnitManager::IsSelectCamp(Camp == "Self" ? UnitCamp::Self : UnitCamp::Enemy, *unit, *moved_))
      run(CollisionUnitEffect, unit);
  }

  void arrive() {
    if (SrcUnit) {
      storeForLaterSteps("MoveUnit", unitNode(moved_));
      run(MoveEndEffect, DstUnit);
    }
    over();
  }

  void over() {
    if (SrcUnit) EffectManager::Inst().dic_TriggerName.erase(SrcUnit->GetRecordId());
    if (moved_ && touch_) moved_->RemoveUnitEvent("OnTriggerEnter", touch_);
    touch_ = {};
    IsFinish = true;
  }

  Ref<Unit> moved_;
  std::shared_ptr<Mover> mover_;
  Unit::UnitEvent::Listener touch_;
};

const EffectFactory<EffectMoveUnit> kEffectMoveUnit{
    "EffectMoveUnit", {
                          {":Mover", &EffectMoveUnit::MoverList, kRequired},
                          {":CollisionUnitEffect", &EffectMoveUnit::CollisionUnitEffect},
                          {":MoveEndEffect", &EffectMoveUnit::MoveEndEffect},
                          {":IsWait", &EffectMoveUnit::IsWait},
                          {":UnitType", &EffectMoveUnit::UnitType, kUnitTypes},
                          {":Camp", &EffectMoveUnit::Camp, kCamps},
                          {":Target", &EffectMoveUnit::Target},
                      }};

}  // namespace Ostra::GameLib::KvUnit
