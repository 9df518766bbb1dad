#include "EffectTest.h"
#include "abilities/GameTrigger.h"

namespace Ostra::GameLib::KvUnit {
namespace {

// Effects that take some time, or have bullets or buffs that do. So a unit can leave the battle meanwhile.
constexpr const char* kOngoing[] = {
    R"((EffectSeq [(EffectWait {:Time 0.3}) (EffectDamage {:AttackValue 1.0})]))",
    R"((EffectLaunchBullet {:AmmoUnit "Arrow" :Speed 4.0 :ImpactEffect (EffectDamage {:AttackValue 1.0})}))",
    R"((EffectLaunchBullet {:AmmoUnit "Arrow" :Mover (ParabolaMover vec3-zero 2.0 4.0)
         :ImpactEffect (EffectApplyBehavior {:Behavior ["Burning"] :Type "DstUnit"})}))",
    R"((EffectApplyBehavior {:Behavior ["Burning" "Angry"] :Type "DstUnit"}))",
    R"((EffectApplyBehavior {:Behavior ["Burning" "Angry"]}))",
    R"((EffectSeq [(EffectMoveUnit {:Mover '(LineMover (vec3 1.0 0.0 0.0) 2.0 6.0) :IsWait true :CollisionUnitEffect (EffectDamage {:AttackValue 1.0})
                                    :MoveEndEffect (EffectDamage {:AttackValue 1.0})}) (EffectDamage {:AttackValue 1.0})]))",
    R"((EffectMoveUnit {:Mover '(ParabolaMover (vec3 2.0 0.0 0.0) 1.0 6.0 1.0) :Target Unit}))",
    R"((EffectCreatePeriodic {:PeriodicCD 0.1 :PeriodCount 4 :PeriodicEffect
         (EffectSearchUnit {:Camp "Enemy" :Effect (EffectHitBack {:Distance 1.0 :Height 0.3})})}))",
    R"((EffectSeq [(EffectCreateUnit {:UnitName "Arrow"}) (EffectWait {:Time 0.2}) (EffectKillUnit {:Unit LastCreateUnit})]))",
    R"((EffectSeq [(EffectCreateGameObject {:PrefabPath "Light" :DestoryTime 0.3}) (EffectRandom (EffectWait {:Time 0.2}) (EffectWait {:Time 0.1}))]))",
};

size_t objects() {
  size_t count = 0;
  for (const Ref<Object>& root : rootObjects()) root->walk([&](const Object&) { return ++count; });
  return count;
}

}  // namespace

// Units die, are removed from the battlefield or are destroyed at different moments of an effect.
TEST_F(EffectTest, RemovedUnitsLeaveNothingBehind) {
  define(
      R"("Burning" (BehaviorBuff {:Duration 0.4 :PeriodicCD 0.1 :BuffEffctName "Fire" :PeriodicEffect (EffectDamage {:Type "SrcUnit" :AttackValue 1.0})
                                     :FinalEffect (EffectApplyBehavior {:Behavior ["Burnt"]})})
            "Burnt" (BehaviorBuff {:Duration 0.1 :Modification {:Defence '(* Unit.Src.Defence 0.5)}})
            "Angry" (BehaviorBuff {:Duration 0.5 :ReplaceType 1 :Trigger (def-trigger {:event [(SelfUnitEvent "BeDamage" 3 0)]
                                     :effect (EffectSeq [(EffectWait {:Time 0.1}) (EffectDamage {:AttackValue 1.0})])})}))",
      R"("Arrow" (GenericUnit {:Prefab "Arrow"}))");
  Random random(7);
  const auto part = [&] {
    const Ref<Fighter> caster = stand(Camp::Self, 0, "Caster"), other = stand(Camp::Enemy, 1, "Other");
    caster->Target = other;
    other->Target = caster;
    for (int i = 0; i < 2; ++i) {
      skill(caster, kOngoing[random.whole(0, std::size(kOngoing))])->Run(0, nullptr);
      steps(random.whole(0, 6));
    }
    for (const Ref<Fighter>& leaver : random.whole(0, 2) ? std::vector{caster, other} : std::vector{other, caster}) {
      switch (random.whole(0, 4)) {
        case 0: leaver->Kill(); break;
        case 1: leaver->OnUnitDieOver(); break;
        case 2: scene.RemoveUnit(leaver); break;
        default: destroy(leaver->object());
      }
      steps(random.whole(0, 6));
    }
    for (const Ref<Fighter>& leaver : {caster, other})
      if (leaver) scene.RemoveUnit(leaver), destroy(leaver->object());
    GameBattle::battleUnits().Players.clear();
    GameBattle::battleUnits().AllEnemys.clear();
  };

  const auto settle = [&] {
    steps(60);
    // Adding a trigger also removes the triggers of destroyed units.
    GameTriggerManager::Inst().Add(std::make_shared<GameTrigger>());
  };
  for (int i = 0; i < 20; ++i) part();
  settle();
  const size_t nodes = KvLisp::ScriptNodePool::inUse(), all = objects(), units = scene.SceneUnits().size();
  for (int i = 0; i < 5'000; ++i) part();  // in each run, two units leave the battle
  settle();
  EXPECT_EQ(EffectManager::Inst().running(), 0u);
  EXPECT_EQ(scene.SceneUnits().size(), units);
  EXPECT_EQ(objects(), all);
  EXPECT_EQ(KvLisp::ScriptNodePool::inUse(), nodes);
}

namespace {

// An effect that removes all running effects while it is being updated, like the end of a battle. If `isFinished` is
// true, it does nothing.
class EndsTheBattle final : public LongRunningScriptEffect {
public:
  explicit EndsTheBattle(bool isFinished) { IsFinish = isFinished; }
  void Update(Context&) override {
    if (!IsFinish) EffectManager::Inst().Clear();
  }

protected:
  void OnExec(Context&) override {}
};

}  // namespace

TEST_F(EffectTest, BattleCanEndWhileEffectsRun) {
  const std::shared_ptr<Effect> effects[] = {
      std::make_shared<EndsTheBattle>(true), std::make_shared<EndsTheBattle>(false)};
  for (const std::shared_ptr<Effect>& effect : effects) {
    effect->SrcUnit = hero;
    EffectManager::Inst().RunEffect(effect, hero->UnitContext());
  }
  EffectManager::Inst().Update();
  for (const std::shared_ptr<Effect>& effect : effects) EXPECT_EQ(effect.use_count(), 1);
}

}  // namespace Ostra::GameLib::KvUnit
