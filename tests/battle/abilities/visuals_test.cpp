#include "SkillTest.h"
#include "abilities/GameTrigger.h"
#include "abilities/Mover.h"
#include "abilities/UnitSound.h"
#include "drawing/Renderer.h"
#include "match/NeededAssets.h"
#include "resources/Resources.h"
#include "units/UnitCombineManager.h"

namespace Ostra::GameLib::KvUnit {
namespace {

using testing::Contains;
using testing::Key;

TEST_F(EffectTest, SequenceWaitsForAPointInAnAnimation) {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  const Ref<Animator> animator = makeObject("Model", hero->object())->add<Animator>();
  animator->controller = loadResource<AnimatorController>("Units/Person");
  run(R"((EffectSeq [(EffectAnimator {:AnimName "Attack" :Time 2.0}) (EffectDamage {:AttackValue 10.0})
                     (EffectWaitAnimator {:Name "Attack" :Number 0.5}) (EffectDamage {:AttackValue 20.0})]))");
  EXPECT_EQ(enemy->HP(), 100);
  steps(6);
  EXPECT_EQ(enemy->HP(), 90) << "the animation has started";
  steps(18);
  EXPECT_EQ(enemy->HP(), 90);
  steps(12);
  EXPECT_EQ(enemy->HP(), 70) << "half of the animation is over";
}

// The sounds don't exist in this test. So the log contains an error for each sound that is played.
TEST_F(EffectTest, SkillPlaysItsSound) {
  loadTable("Sound", "ListID CommonSkillSound ActiveSkillSound ActiveSkillVoice\nHero STRIKE CAST -1\n");
  const auto active = skill(hero, "(EffectDamage {})");
  const Ref<UnitSound> sounds = hero->component<UnitSound>();
  sounds->Init(hero, ExcelData::GetSoundTableItem("Hero"));
  const auto heard = [&](Ability& ability, const char* sound) {
    ability.Run(0, nullptr);
    const bool isHeard = log.take(sound);
    log.clear();
    return isHeard;
  };
  EXPECT_TRUE(heard(*hero->NormalATKAbility, "STRIKE"));
  EXPECT_TRUE(heard(*active, "CAST"));
  sounds->Clear();
  EXPECT_FALSE(heard(*active, "CAST"));
  run(R"((EffectPlaySound {:SoundName "ROAR"}))");
  EXPECT_TRUE(log.take("ROAR"));
  log.clear();
}

// The player is still aiming.
struct Aiming : IAreaSelector {
  void ShowSelectArea(Ability&) override {}
  bool CheckSelectAreaOver(bool) override { return true; }
  void StopSelect() override {}
};

TEST_F(EffectTest, SequenceWaitsWhileThePlayerAims) {
  Aiming selector;
  selector.RangeArea = std::make_shared<CircleArea>(1.0f);
  selector.SelectArea = std::make_shared<CircleArea>(1.0f);
  scene.Group_SceneSelector = &selector;
  run(R"((EffectSeq [(EffectSelectArea {:RangeAreaRadius 6.0})
                     (EffectSearchUnit {:Camp "Enemy" :Area SelectArea :Effect (EffectDamage {:AttackValue 10.0})})]))");
  steps(20);
  EXPECT_EQ(static_cast<CircleArea&>(*selector.RangeArea).Radius, 6);
  EXPECT_EQ(enemy->HP(), 100);
  selector.SelectArea->Position = enemy->transform().position();
  selector.SelectEnd(selector.RangeArea, selector.SelectArea);
  steps(2);
  EXPECT_EQ(enemy->HP(), 90);
  scene.Group_SceneSelector = nullptr;
}

// The animator still has triggers that were set by the cancelled cast.
TEST_F(EffectTest, PreparationIsAnimatedAgainAfterACancelledCast) {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  const Ref<Animator> animator = makeObject("Model", hero->object())->add<Animator>();
  animator->controller = loadResource<AnimatorController>("Units/Person");
  Aiming player;
  const auto aimed = skill(hero, "(EffectDamage {})");
  aimed->PreSkillTime = 0.5f;
  aimed->SelectType = AreaSelectType::NoRangeCircle;
  for (int cast = 0; cast < 3; ++cast) {
    aimed->Run(1, &player);
    steps(6);
    EXPECT_TRUE(animator->state().is("Prepare")) << cast;
    steps(12);
    ASSERT_TRUE(aimed->IsSelectingArea());
    aimed->Stop();
    steps(60);
  }
}

// The soldier is drawn together with others. While the player aims a skill, it is drawn separately.
TEST_F(EffectTest, AimingASkillDoesntHideTheEffectsOnASoldier) {
  const Ref<Object> soldier = makeObject("Soldier");
  const Ref<MeshRenderer> body = makeObject("Body", soldier)->add<MeshRenderer>();
  const Ref<Fighter> fighter = soldier->add<Fighter>();
  fighter->ObjType = GameBattle::BaseObject::Kind::Zabing;
  UnitCombineManager::Instance().CombineUnit(fighter->GUID, "Soldier", soldier, {});
  fighter->Init(scene);
  const Ref<MeshRenderer> ice = makeObject("Ice", soldier)->add<MeshRenderer>();
  fighter->SetActiveMesh(false);
  EXPECT_FALSE(body->enabled());
  EXPECT_TRUE(ice->enabled());
  fighter->SetActiveMesh(true);
  EXPECT_TRUE(body->enabled());
}

TEST_F(EffectTest, ChargeStopsAtTheEdgeOfTheField) {
  struct : Scene {
    bool IsOutSide(vec3 place) const override { return place.x > 3; }
  } small;
  hero->Scene = &small;
  run("(EffectSeq [(EffectMoveUnit {:Mover '(LineMover (vec3 1.0 0.0 0.0) 60.0 6.0)})])");
  steps(60);
  EXPECT_NEAR(hero->transform().position().x, 3, 0.3f);
  hero->Scene = &scene;
}

TEST_F(SkillTest, AssetsOfSkillsAreKnownBeforeTheBattle) {
  UnitHelper::NoteSkills(
      std::array<std::string, 3>{"Skill_yunque_normal1", "Skill_hanshuang_active1", "Skill_feihu_extra1"});
  UnitHelper::NoteSpells(std::array<std::string, 1>{ExcelData::GetSpellDic().begin()->ListID.str()});
  const auto& effects = neededAssets().effects;
  for (const char* name : {"Skill/Arrow", "Skill/Ice", "Skill/Frozen", "Skill/FireRain", "Effect_hint_huojian"})
    EXPECT_THAT(effects, Contains(Key(name)));
  EXPECT_TRUE(GameTriggerManager::Inst().allGameTrigger.empty()) << "no unit exists that could run the triggers";
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
