#include "abilities/Ability.h"
#include "abilities/Effect.h"
#include "abilities/IUnitScene.h"
#include "abilities/UnitHelper.h"
#include "tables/Globals.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

// Waits until the player has aimed: (EffectSelectArea {:RangeAreaRadius 6.0}). Later steps can use the new RangeArea
// and SelectArea, and for a line also SelectArea.Dir.
class EffectSelectArea final : public LongRunningScriptEffect {
public:
  float RangeAreaRadius = 0;

  void Update(Context&) override {
    if (IAreaSelector* const selector = this->selector())
      selector->SetPosition(SrcUnit->transform().position());
    else
      IsFinish = true;  // there is no selector with which the player could aim
  }

protected:
  void OnInit(const BuiltinCallContext&) override {
    IsWait = true;
    if (RangeAreaRadius == 0) throw LispError("EffectSelectArea needs a :RangeAreaRadius");
  }
  void OnExec(Context&) override {
    IsFinish = false;
    IAreaSelector* const selector = this->selector();
    if (!selector) return;
    if (auto* circle = dynamic_cast<CircleArea*>(selector->RangeArea.get())) circle->Radius = RangeAreaRadius;
    selector->SelectEnd = [self = weak_from_this()](const auto&, const auto&) {
      if (const auto effect = self.lock()) static_cast<EffectSelectArea&>(*effect).onSelectEnd();
    };
  }

private:
  IAreaSelector* selector() const { return SrcUnit && SrcUnit->Scene ? SrcUnit->Scene->Group_SceneSelector : nullptr; }

  void onSelectEnd() {
    IsFinish = true;
    const IAreaSelector* const selector = this->selector();
    if (!selector) return;
    EffectContext->Define("RangeArea", thingNode(selector->RangeArea));
    EffectContext->Define("SelectArea", thingNode(selector->SelectArea));
    if (const auto* line = dynamic_cast<const LineArea*>(selector->SelectArea.get()))
      EffectContext->Define("SelectArea.Dir", makeNode<Vector3Node>(line->Dir));
  }
};
const EffectFactory<EffectSelectArea> kEffectSelectArea{
    "EffectSelectArea", {{":RangeAreaRadius", &EffectSelectArea::RangeAreaRadius}}};

// Gives the hero a skill that summons soldiers, as a row of the table SummonUnit defines it: (EffectCreateSolider
// {:SoldierID "Summon_barrack_1"})
class EffectCreateSolider final : public Effect {
public:
  std::string soldierId;

protected:
  void OnExec(Context&) override { UnitHelper::initHeroSummonSkill()(SrcUnit, soldierId); }
};
const EffectFactory<EffectCreateSolider> kEffectCreateSolider{
    "EffectCreateSolider", {{":SoldierID", &EffectCreateSolider::soldierId, kRequired}}};

namespace {

// Returns a number from the column DoubleValue of the table `globals`: (Global-Get-F "HEAL_ADJUST_RATE")
NodeRef globalGetF(const BuiltinCallContext& call) { return makeNode<FloatNode>(Globals::fraction(call.text(0))); }

}  // namespace

const ScriptBuiltin kGlobalGetF{"Global-Get-F", globalGetF};

}  // namespace Ostra::GameLib::KvUnit
