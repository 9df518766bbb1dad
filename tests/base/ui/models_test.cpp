#include "../assets/AssetTest.h"
#include "animation/Animator.h"
#include "app/Input.h"
#include "canvas/Canvas.h"
#include "drawing/ParticleSystem.h"
#include "ui/effects/EffectHelper.h"
#include "ui/effects/MakeGoldAction.h"
#include "ui/effects/ParticleManagers.h"
#include "ui/widgets/ModelPlayer.h"

namespace Ostra {
namespace {

class ModelView : public AssetTest {
protected:
  ModelView() {
    packTemplate("buildmodel", "Hall", R"({"name": "Hall", "components": [{"type": "MeshRenderer"}],
        "children": [{"name": "Roof"}, {"name": "Effect_Smoke"}]})");
    packTemplate("heromodel", "Guanyu", R"({"name": "Guanyu"})");
    screen->add<Canvas>()->sortingOrder = 30;
    player->ModelPoss = makeObject("stand", screen);
    player->ModelTransImg = makeObject("touch", screen);
    player->couldRotate = true;
  }
  void show(AssetType kind, const std::string& name, vec3 place = {}, bool rotate = true) {
    player->InitInfo(kind, name, place, vec3(2), {0, 90, 0}, rotate, true);
  }

  Ref<Object> screen = makeObject("screen");
  Ref<ModelPlayer> player = makeObject("viewer", screen)->add<ModelPlayer>();
};

TEST_F(ModelView, OneModelIsShownAtATime) {
  show(AssetType::BuildModel, "Hall", {1, 2, 3});
  const Ref<Object> hall = player->ModelObj();
  ASSERT_TRUE(hall);
  EXPECT_EQ(hall->transform.localPosition(), vec3(1, 2, 3));
  EXPECT_EQ(hall->child("Roof")->layer, 5);
  EXPECT_TRUE(hall->child("Roof")->active());
  EXPECT_FALSE(hall->child("Effect_Smoke")->active());
  EXPECT_EQ(hall->component<MeshRenderer>()->sortingOrder(), 30);  // otherwise the screen would cover the model

  show(AssetType::BuildModel, "Hall", {9, 9, 9});
  EXPECT_EQ(player->ModelObj(), hall);
  EXPECT_EQ(hall->transform.localPosition(), vec3(1, 2, 3));

  show(AssetType::HeroModel, "Guanyu", {}, false);
  EXPECT_FALSE(hall);
  EXPECT_EQ(player->ModelObj()->name, "Guanyu");
  EXPECT_FALSE(player->ModelTransImg->active());
  show(AssetType::Music, "Theme");
  EXPECT_TRUE(log.take("未实现的模型加载"));
  EXPECT_FALSE(player->ModelObj());
}

TEST_F(ModelView, ModelTurnsWithTheFingerAndAttacksWhenTapped) {
  show(AssetType::HeroModel, "Guanyu");
  const Ref<Animator> animator = player->ModelObj()->add<Animator>();
  animator->controller =
      AnimatorController::read("test", parseJson(R"({"states": [{"name": "Idle"}, {"name": "Attack1"}]})", "test"));
  const auto strikes = [&] {
    animator->play("Idle");
    player->OnClickModel({});
    return animator->state().is("Attack1");
  };
  player->OnModelEnter({});
  service<Input>().mouseDelta = {50, 0};
  frames();
  EXPECT_NEAR(player->ModelObj()->transform.localAngles().y, 30, 0.01);
  EXPECT_FALSE(strikes());
  player->OnModelExit({});
  frames();
  EXPECT_NEAR(player->ModelObj()->transform.localAngles().y, 30, 0.01);
  EXPECT_TRUE(strikes());
  frames(14);
  EXPECT_FALSE(strikes());
  frames(2);
  EXPECT_TRUE(strikes());
}

class ScreenEffects : public AssetTest {
protected:
  ScreenEffects() {
    for (const char* name : {"Fire/Sparks", "Effect_Spoil_dianji", "Effect_Spoil", "jinbizhuzao"})
      packTemplate("particleforui", name, R"({"components": [{"type": "ParticleSystem"}]})");
  }
};

TEST_F(ScreenEffects, EffectIsLoadedByName) {
  const Ref<Object> place = make(R"({"layer": 5, "components": [
      {"type": "EffectHelper", "DetailPath": "Fire", "EffectName": "Sparks", "ScaleNum": 3}]})");
  make(R"({"components": [{"type": "EffectHelper"}]})");  // without the name of an effect, nothing is created
  frames();
  ASSERT_EQ(place->childCount(), 1u);
  EXPECT_EQ(place->child(0)->layer, 5);
  EXPECT_EQ(place->child(0)->transform.localScale(), vec3(3));
  EXPECT_TRUE(place->child(0)->component<ParticleSystem>());
}

TEST_F(ScreenEffects, ChestReusesItsOpeningEffect) {
  const Ref<Object> screen = makeObject();
  const Ref<EffectSpoil> box = makeObject("box", screen)->add<EffectSpoil>();
  box->OrderOffset = 10;
  int finished = 0;
  box->OnFinish = [&] { ++finished; };
  frames();
  EXPECT_EQ(screen->childCount(), 2u);
  box->Finish();
  box->Finish();
  EXPECT_EQ(screen->childCount(), 3u);
  EXPECT_EQ(screen->child(2)->component<ParticleSystem>()->sortingOrder(), 10);
  EXPECT_EQ(finished, 2);
  box->Reset();
  EXPECT_FALSE(screen->child(2)->active());
}

TEST_F(ScreenEffects, CoinEffectIsRepeated) {
  const Ref<MakeGoldAction> mint = makeObject()->add<MakeGoldAction>();
  const Ref<Object> anchor = mint->liu = makeObject("anchor");
  frames(2);
  ASSERT_EQ(anchor->childCount(), 1u);
  const Ref<Object> coins = anchor->child(0);
  EXPECT_TRUE(coins->active());
  frames(42);
  EXPECT_FALSE(coins->active());
  frames(30);
  EXPECT_TRUE(coins->active());
}

TEST_F(ScreenEffects, PlayingTimeCoversAllParticleSystems) {
  const Ref<Object> effect = make(R"({"children": [
      {"name": "a", "components": [{"type": "ParticleSystem", "looping": false, "startDelay": 0.5, "duration": 2,
        "startLifetime": 1, "rate": 10}]},
      {"name": "b", "components": [{"type": "ParticleSystem", "looping": false, "startLifetime": 3, "rate": 0}]}]})");
  const ParticleManagers& particles = ParticleManagers::Instance();
  EXPECT_EQ(particles.GetParticleTimeLength(effect), 3);
  EXPECT_EQ(particles.GetParticleTimeLength({}), 0);
  particles.ShurikenParticleScaleChange(effect, 2);
  EXPECT_EQ(effect->child("a")->component<ParticleSystem>()->startSpeed, 4);
  effect->child("b")->component<ParticleSystem>()->looping = true;
  EXPECT_EQ(particles.GetParticleTimeLength(effect), -1);
}

}  // namespace
}  // namespace Ostra
