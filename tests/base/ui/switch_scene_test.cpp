#include "drawing/Renderer.h"
#include "ui/ScreenTest.h"
#include "ui/SwitchSceneAnim_Clouds.h"
#include "ui/UIRootScript.h"

namespace Ostra {
namespace {

using SwitchSceneAnim::SwitchSceneAnimData, SwitchSceneAnim::SwitchSceneAnimType,
    SwitchSceneAnim::UIRoot_SwitchSceneScript;
using testing::ElementsAre;

class SwitchSceneTest : public ScreenTest {
protected:
  SwitchSceneAnimData data(SwitchSceneAnimType type, const std::string& name, bool isFull = false) {
    return {.AnimType = type,
        .OnStart = [=, this] { heard.push_back("covered " + name); },
        .OnEnd = [=, this] { heard.push_back("ended " + name); },
        .IsFull = isFull};
  }
  Ref<UIRoot_SwitchSceneScript> layer() { return manager().GetUIRootScript()->SwitchScene; }

  std::vector<std::string> heard;
};

TEST_F(SwitchSceneTest, CloudsStayClosedForAtLeastASecond) {
  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_Clouds, "A"));
  EXPECT_TRUE(layer()->Image_Mask->activeInTree());
  frames(7);
  EXPECT_THAT(heard, ElementsAre());
  frames(4);
  EXPECT_THAT(heard, ElementsAre("covered A"));
  const Ref<Object> clouds = layer()->object().child("SwitchSceneAnim_Clouds");
  EXPECT_TRUE(clouds->child("Idle")->active());
  EXPECT_TRUE(clouds->child("Loading_small")->component<Animation>()->isPlaying());

  manager().EndSwitchSceneAnim();
  frames(8);
  EXPECT_TRUE(clouds->child("Idle")->active());
  frames(4);
  EXPECT_TRUE(clouds->child("FadeOut")->active());
  frames(10);
  EXPECT_THAT(heard, ElementsAre("covered A", "ended A"));
  EXPECT_FALSE(clouds);
}

TEST_F(SwitchSceneTest, CloudsAreDarkerAtNight) {
  const Ref<Sun> sun = makeObject("Sun")->add<Sun>();
  sun->horizon = {0.2f, 0.3f, 0.5f, 1};
  const auto brightness = [&] {
    manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_Clouds, "A"));
    frames(2);
    return layer()->object().child("SwitchSceneAnim_Clouds/FadeIn/Right")->component<Image>()->color.r;
  };
  EXPECT_EQ(brightness(), 1);
  sun->lamps = 1;
  EXPECT_LT(brightness(), 0.6f);
}

TEST_F(SwitchSceneTest, SecondAnimationEndsTheFirstAtOnce) {
  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_Clouds, "A"));
  frames(2);
  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::None, "B"));
  EXPECT_THAT(heard, ElementsAre("ended A", "covered B"));
  frames(30);
  manager().EndSwitchSceneAnim();
  EXPECT_THAT(heard, ElementsAre("ended A", "covered B", "ended B"));
}

TEST_F(SwitchSceneTest, SceneSwitchContinuesIfItsAnimationIsMissing) {
  manager().ScenePrefabs = TemplateProvider::ofResources("Nowhere");
  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_UseHeros, "A"));
  EXPECT_TRUE(log.take("No Template"));
  EXPECT_TRUE(log.take("找不到Prefab:SwitchSceneAnim_UseHeros"));
  manager().EndSwitchSceneAnim();
  EXPECT_THAT(heard, ElementsAre("covered A", "ended A"));

  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_UseHeros, "B", true));
  EXPECT_THAT(heard, ElementsAre("covered A", "ended A", "covered B", "ended B"))
      << "with IsFull, the animation ends without a call of EndSwitchSceneAnim";
  log.clear();
}

// The clouds open when the screen behind them has opened or can't be opened. If `isFull` is true, they open by
// themselves.
TEST_F(SwitchSceneTest, ScreenOpensBehindClouds) {
  declare("Panel_Test", {.style = UIStyleType::Panel});
  declare("Missing", {.style = UIStyleType::Panel});
  screens.erase("Missing");
  int ends = 0;
  manager().OnPlaySwitchSceneAnimEnd += [&] { ++ends; };
  for (const char* screen : {"Panel_Test", "Panel_Test", "Missing"}) {
    manager().ShowBySwitchSceneAnim(screen, 5, SwitchSceneAnimType::SwitchSceneAnim_Clouds, false);
    frames(12);
    EXPECT_TRUE(layer()->object().active());
    frames(30);
    EXPECT_FALSE(layer()->object().active());
  }
  EXPECT_EQ(ends, 3);
  EXPECT_EQ(manager().Get("Panel_Test")->args, ValueList{5});
  EXPECT_TRUE(log.take("Load UI Missing failed."));

  manager().ShowBySwitchSceneAnim("Panel_Test", 5, SwitchSceneAnimType::SwitchSceneAnim_Clouds, true);
  frames(30);
  EXPECT_FALSE(layer()->object().active());
}

TEST_F(SwitchSceneTest, CloudsOpenIfTheScreenFailsOrCloses) {
  declare("Missing", {.style = UIStyleType::Panel, .isAsync = true});
  declare("Slow", {.style = UIStyleType::Panel, .isAsync = true}, R"(, "initLater": true)");
  screens.erase("Missing");
  for (const char* screen : {"Missing", "Slow"}) {
    manager().ShowBySwitchSceneAnim(screen, 5, SwitchSceneAnimType::SwitchSceneAnim_Clouds, false);
    frames(15);
    EXPECT_TRUE(layer()->object().active());
    manager().Close("Slow");
    frames(30);
    EXPECT_FALSE(layer()->object().active());
  }
  EXPECT_TRUE(log.take("Load UI Missing failed."));
}

TEST_F(SwitchSceneTest, LateScreenOfAnOldTransitionDoesntEndTheNewTransition) {
  declare("Slow", {.style = UIStyleType::Panel, .isAsync = true}, R"(, "initLater": true)");
  manager().ShowBySwitchSceneAnim("Slow", 5, SwitchSceneAnimType::SwitchSceneAnim_Clouds, false);
  frames(15);
  manager().StartSwitchSceneAnim(data(SwitchSceneAnimType::SwitchSceneAnim_Clouds, "next"));
  manager().Get<TestScreen>("Slow")->becomeReady();
  frames(40);
  EXPECT_THAT(heard, ElementsAre("covered next"));
}

}  // namespace
}  // namespace Ostra
