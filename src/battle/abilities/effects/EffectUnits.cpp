#include "abilities/Effect.h"
#include "abilities/UnitManager.h"
#include "core/KvEventManager.h"
#include "match/BattleState.h"

// Small effects that act at once on one unit, or on the player's tactics.
namespace Ostra::GameLib::KvUnit {

// Kills a unit: (EffectKillUnit {:Unit LastCreateUnit})
class EffectKillUnit final : public Effect {
public:
  DynamicScriptOption<Ref<Unit>> unit;

protected:
  void OnExec(Context& context) override {
    if (!killed_) killed_ = unit(scriptCall(), context).value_or(nullptr);
    if (killed_) killed_->Kill();
  }

private:
  Ref<Unit> killed_;
};
const EffectFactory<EffectKillUnit> kEffectKillUnit{"EffectKillUnit", {{":Unit", &EffectKillUnit::unit, kRequired}}};

// Knocks a unit back: (EffectHitBack {:Distance 1.5 :Height 0.5})
class EffectHitBack final : public Effect {
public:
  Ref<Unit> on;
  float HitAngle = 0, Distance = 0, Height = 0;

protected:
  void OnExec(Context&) override {
    if (Distance == 0) return;
    const Ref<Unit> aimed = target();
    if (const Ref<Unit> hit = on ? on : aimed) hit->HitBackUnit(HitAngle, SrcUnit, Distance, Height);
  }
};
const EffectFactory<EffectHitBack> kEffectHitBack{"EffectHitBack", {
                                                                       {":Target", &EffectHitBack::on},
                                                                       {":HitAngle", &EffectHitBack::HitAngle},
                                                                       {":Distance", &EffectHitBack::Distance},
                                                                       {":Height", &EffectHitBack::Height},
                                                                   }};

// Lets the unit attack another target: (EffectChangeTarget)
class EffectChangeTarget final : public Effect {
protected:
  void OnExec(Context&) override {
    if (!SrcUnit->IsDie() && !SrcUnit->IsDieing()) SrcUnit->ChangeTarget();
  }
};
const EffectFactory<EffectChangeTarget> kEffectChangeTarget{"EffectChangeTarget", {}};

// Changes the player's tactic points: (EffectModifyStrategy 1). Positive numbers only work for the player's units, and
// negative numbers only for enemies.
class EffectModifyStrategy final : public Effect {
  int32_t strategyNum_ = 0;

protected:
  void OnInit(const BuiltinCallContext& call) override { strategyNum_ = call.whole(0); }
  void OnExec(Context&) override {
    if (SrcUnit->groupType == (strategyNum_ < 0 ? UnitCamp::Enemy : UnitCamp::Self))
      battleState().AddStrategyPoint(strategyNum_);
  }
};
const EffectFactory<EffectModifyStrategy> kEffectModifyStrategy{"EffectModifyStrategy", {}};

// Locks the player's tactics for some seconds: (EffectInvalidBattleSkill 5). Only works for enemies.
class EffectInvalidBattleSkill final : public Effect {
  int32_t InvalidBattleSkillTime_ = 0;

protected:
  void OnInit(const BuiltinCallContext& call) override { InvalidBattleSkillTime_ = call.whole(0); }
  void OnExec(Context&) override {
    if (InvalidBattleSkillTime_ != 0 && SrcUnit->groupType == UnitCamp::Enemy)
      KvEventManager::Inst().CallEvent("BattleScene.InvalidBattleSkill", {InvalidBattleSkillTime_});
  }
};
const EffectFactory<EffectInvalidBattleSkill> kEffectInvalidBattleSkill{"EffectInvalidBattleSkill", {}};

}  // namespace Ostra::GameLib::KvUnit
