#include "core/EventHelper.h"
#include "core/RunTimer.h"
#include "module/ModuleTest.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "ui/UIRootScript.h"

namespace Ostra {

using namespace KvLib;
using SwitchSceneAnim::SwitchSceneAnimType;
using testing::ElementsAre;

namespace {

class TestScene : public GameSceneBase {
public:
  TestScene(std::vector<std::string>& heard, std::string name, std::string engineScene = {})
      : heard_(heard), name_(std::move(name)), engineScene_(std::move(engineScene)) {}

  std::string failsIn;
  std::shared_ptr<SceneLoaderBase> loader;
  GameSceneAfterAnimEndCameraAnimType cameraAnim{};

  GameSceneType SceneType() const override { return GameSceneType::PlayerScene; }
  GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return cameraAnim; }

protected:
  void init(const Value&) override {
    if (!engineScene_.empty()) sceneLoader = std::make_shared<NormalSceneLoader>(engineScene_);
    if (loader) sceneLoader = loader;
    hear("init");
  }
  void loadScene() override { hear("scene"); }
  void load() override { hear("load"); }
  void exit() override { hear("exit"); }

private:
  void hear(const std::string& what) {
    heard_.push_back(name_ + " " + what);
    if (what == failsIn) throw Error("{} is broken", what);
  }

  std::vector<std::string>& heard_;
  std::string name_, engineScene_;
};

// Fails in start(), or in each call of work().
struct BrokenLoader : SceneLoaderBase {
  explicit BrokenLoader(bool atStart) : atStart(atStart) {}
  void start() override {
    if (atStart) throw Error("no start");
  }
  void work() override { throw Error("no work"); }
  using SceneLoaderBase::ostraSceneFinished;
  bool atStart;
};

class ScenesTest : public ScreenTest {
protected:
  std::shared_ptr<TestScene> scene(const std::string& name, const std::string& engineScene = {}) {
    return std::make_shared<TestScene>(heard, name, engineScene);
  }
  GameSceneManager& scenes() { return GameSceneManager::Instance(); }

  std::vector<std::string> heard;
};

}  // namespace

TEST_F(ScenesTest, SecondSceneSwitchWaitsForTheFirst) {
  World::current().clock.setTimeScale(0);
  scenes().LoadScene2(scene("city", "Showroom"), GameSceneManager::kClouds);
  frames(12);  // the clouds cover the screen by now
  scenes().LoadScene2(scene("battle"), GameSceneManager::kClouds);
  EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::Loading);
  frames(100);
  EXPECT_THAT(heard,
      ElementsAre("city init", "city scene", "city load", "city exit", "battle init", "battle scene", "battle load"));
  EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
  EXPECT_EQ(scenes().PreviousSceneType(), GameSceneType::PlayerScene);
}

TEST_F(ScenesTest, BrokenSceneDoesntLeaveTheScreenCovered) {
  const auto broken = scene("city");
  broken->failsIn = "init";
  scenes().LoadScene2(broken, SwitchSceneAnimType::None);
  EXPECT_TRUE(log.take("init is broken"));
  EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
}

TEST_F(ScenesTest, FailedLoaderLeadsBackToThePreviousScene) {
  scenes().LoadScene2(scene("city"), SwitchSceneAnimType::None);
  for (const bool atStart : {true, false}) {
    heard.clear();
    const auto broken = scene("battle");
    const auto loader = std::make_shared<BrokenLoader>(atStart);
    broken->loader = loader;
    scenes().LoadScene2(broken, SwitchSceneAnimType::None);
    frames(10);
    loader->ostraSceneFinished();  // ignored, because the scene was already given up
    EXPECT_THAT(heard, ElementsAre("city exit", "battle init", "city init", "city scene", "city load"));
    EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
    EXPECT_TRUE(log.take(atStart ? "no start" : "no work"));
    log.clear();
  }

  // Neither the battle scene nor the login scene can be loaded, and there is no previous scene.
  scenes().DestoryScene();
  sceneHooks().firstScene = [this] {
    const auto first = scene("login");
    first->loader = std::make_shared<BrokenLoader>(true);
    return first;
  };
  const auto broken = scene("battle");
  broken->loader = std::make_shared<BrokenLoader>(true);
  scenes().LoadScene2(broken, SwitchSceneAnimType::None);
  EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
  log.clear();
}

TEST_F(ScenesTest, QueuedSwitchesDontLeaveTheScreenCovered) {
  scenes().LoadScene2(scene("city"), GameSceneManager::kClouds);
  scenes().LoadScene2(scene("battle"), GameSceneManager::kClouds);
  scenes().LoadScene2(scene("clan"), GameSceneManager::kClouds);
  frames(3);
  manager().StartSwitchSceneAnim(
      {.AnimType = GameSceneManager::kClouds, .OnEnd = [this] { manager().SetSwitchMaskHide(); }, .IsFull = true});
  frames(100);
  EXPECT_EQ(heard.back(), "clan load");
  EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
  EXPECT_FALSE(manager().GetUIRootScript()->SwitchScene->object().activeInTree());
}

TEST_F(ScenesTest, AnotherAnimationDoesntStopTheSceneSwitch) {
  // Frames until the second animation starts; 0: the clouds are closing, 12: the scene is loading.
  for (const int before : {0, 12}) {
    heard.clear();
    scenes().LoadScene2(scene("city", "Showroom"), GameSceneManager::kClouds);
    frames(before);
    manager().StartSwitchSceneAnim({});
    frames(40);
    EXPECT_THAT(heard, testing::IsSupersetOf({"city init", "city scene", "city load"})) << before;
    EXPECT_EQ(scenes().Status(), LoadGameSceneStatus::LoadFinished);
    scenes().DestoryScene();
  }
}

TEST_F(ScenesTest, SceneStartsAfterTheOpeningCameraShot) {
  Callback<> shotEnds;
  sceneHooks().placeCamera = [&](bool hasShot) { heard.push_back(hasShot ? "place for a shot" : "place"); };
  sceneHooks().openingShot = [&](Callback<> onFinished) {
    heard.push_back("shot");
    shotEnds = onFinished;
    return true;
  };
  const auto city = scene("city");
  city->cameraAnim = GameSceneAfterAnimEndCameraAnimType::Normal;
  scenes().LoadScene2(city, GameSceneManager::kClouds);
  framesUntil([&] { return heard.size() >= 3; });
  EXPECT_EQ(heard.back(), "place for a shot") << "the camera is placed while the clouds cover the screen";
  framesUntil([&] { return bool(shotEnds); });
  EXPECT_FALSE(city->IsLoad());
  shotEnds();
  EXPECT_TRUE(city->IsLoad());
}

TEST_F(ScenesTest, ScenesAreFoundByTheirType) {
  EXPECT_TRUE(scenes().LoadScene2(GameSceneType::GameStartScene, SwitchSceneAnimType::SwitchSceneAnim_Clouds));
  EXPECT_FALSE(scenes().LoadScene2(GameSceneType::Arena, SwitchSceneAnimType::None));
  EXPECT_TRUE(log.take("未找到类型为Arena的游戏场景类"));
  EXPECT_FALSE(scenes().LoadScene2(GameSceneType::None, SwitchSceneAnimType::None));
  EXPECT_TRUE(log.take("加载游戏场景为 None"));
}

TEST_F(ModuleTest, GuideStaysOpenDuringASceneSwitch) {
  ASSERT_TRUE(loadWith(R"(
local guide = single "HotScript.GameModule.PlayerGuide.PlayerGuideManager"
guide.IsRunGuide = true
function guide:IsFinishedPlayerGuide(id) return id ~= "4" end
)"));
  for (const char* screen : {"Panel_PlayerGuide", "Dialog_Bag"}) {
    declare(screen, {.style = UIStyleType::Panel});
    show(screen);
  }
  GameSceneManager::Instance().LoadScene2(std::make_shared<PlainEngineScene>("Showroom"), SwitchSceneAnimType::None);
  frames(5);
  EXPECT_TRUE(manager().IsShow("Panel_PlayerGuide"));
  EXPECT_FALSE(manager().IsShow("Dialog_Bag"));
}

}  // namespace Ostra
