#include "Bench.h"
#include "Login.h"
#include "abilities/AbilityManager.h"
#include "abilities/Behavior.h"
#include "abilities/EffectManager.h"
#include "abilities/UnitHelper.h"
#include "field/BattleScene.h"
#include "fighters/Fighter.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

using namespace GameLib::KvUnit;
using GameBattle::Fighter;

constexpr int kUnits = 300, kBuffs = 500, kEffects = 100;

// Typical effects of the game's skills.
constexpr char kScripts[] = R"(
(Effects
  "Wait" (EffectSeq [(EffectWait {:Time 9999.0}) (EffectDamage {})])
  "Rain" (EffectSeq [(EffectPeriodic {:PeriodicCD 0.5 :PeriodCount 9999 :PeriodicEffect
            (EffectSearchUnit {:Camp "Enemy" :Area '(CircleArea 2.5 Unit.Position) :Effect (EffectDamage {:AttackPercent 0.1})})})])
  "Blow" (EffectDamage {}))
(Behaviors
  "Strong" (BehaviorBuff {:Modification {:AttackPlus 0.25}})
  "Slow" (BehaviorBuff {:Duration 9999.0 :Modification {:MoveSpeed '(* Unit.Src.MoveSpeed -0.5)}})
  "Angry" (BehaviorBuff {:Trigger (def-trigger {:event [(SelfUnitEvent "BeDamage" 3 0)] :condition [(Validator-HPRate < 0.1)]
                                                :effect (EffectSeq [(EffectDamage {})])})})
  "Well" (BehaviorBuff {:PeriodicCD 0.99 :PeriodicEffect (EffectModificationUnit {:Modification {:HP (+ Unit.HP 5.0)}})}))
(Units))";

class AbilityTestScene : public BattleScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlunderScene; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }

  Ref<Unit> put(int number) {
    const Ref<Fighter> fighter = makeObject("Somebody")->add<Fighter>();
    fighter->groupType = number % 2 ? UnitCamp::Self : UnitCamp::Enemy;
    fighter->transform().setPosition({number % 20, 0, number / 20 + 1});
    for (const std::string_view property : PropertyType::allPropertyTypes())
      fighter->SetProperty_unknowValueType(property, 0);
    constexpr float kMuch = 1e9f;  // so much health that no unit dies
    for (const auto& [property, value] :
        {std::pair{"MaxHP", kMuch}, {"HP", kMuch}, {"SecondAttack", 20.0f}, {"AttackSpeed", 1.0f}})
      fighter->SetProperty(property, value);
    AddUnit(fighter);
    return fighter;
  }
};

const BenchmarkSuite kAbilitiesSet("abilities", [] {
  World world;
  world.clock.setFixedDelta(1 / 30.0f);
  loadTables();
  UnitHelper::begin();
  UnitHelper::addUnitFile(KvLisp::RT::LoadASTTreeFromTxt("Bench", kScripts));

  AbilityTestScene field;
  std::vector<Ref<Unit>> units;
  for (int i = 0; i < kUnits; ++i) units.push_back(field.put(i));
  const auto learn = [](Unit& unit, const char* effect) {
    const auto ability = std::make_shared<AbilEffectInstant>();
    ability->Init(unit.UnitContext(), unit);
    ability->SetEffect(EffectManager::Inst().CreateEffect(effect, ability->AbilityContext(), ability.get(), &unit));
    unit.AddAbility(ability);
    return ability;
  };
  for (int i = 0; i < kUnits; ++i) {
    units[i]->Target = units[(i + 1) % kUnits];
    learn(*units[i], "Blow");
    learn(*units[i], "Blow");
  }
  for (int i = 0; i < kBuffs; ++i)
    units[i % kUnits]->AddBehavior(
        BehaviorManager::Create(std::array{"Strong", "Slow", "Angry", "Well"}[i % 4], *units[i % kUnits]),
        units[i % kUnits]);
  for (int i = 0; i < kEffects; ++i) learn(*units[i], i % 4 ? "Wait" : "Rain")->Run(0, nullptr);

  duration("abilities_step_of_300", "ms", 0.25, [&] {
    world.step(1 / 30.0);
    EffectManager::Inst().Update();
    for (const Ref<Unit>& unit : units) unit->Unit::onUpdate();
  });
  const auto blow = learn(*units[8], "Blow");
  duration("abilities_hit", "us", 3, [&] { blow->Run(0, nullptr); });
  UnitHelper::Clear();
});

}  // namespace
}  // namespace Ostra::bench
