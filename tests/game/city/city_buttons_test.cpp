#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "camera/CameraMove.h"
#include "canvas/EventSystem.h"
#include "objects/ObjectSearch.h"
#include "scenes/GameSceneManager.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {
namespace {

// Every button in the city does something, or says why it doesn't.
class CityButtonsTest : public PlayerTest {
protected:
  static constexpr const char *kMainView = "Panel_PlayerMainView", *kMenu = "Panel_BuildMessage";

  // Taps the button and expects an answer: a screen opens, the scene changes, or the service gets a request.
  void expectAnswer(const std::string& screen, const std::string& button) {
    SCOPED_TRACE(screen + "/" + button);
    constexpr int kPatience = 300;  // maximum number of frames until the answer
    bool isAnswered = false;
    const Subscription screensOpen =
        screens().OnShowUIFinished.add([&](const std::string& id) { isAnswered |= id != kMenu; });
    const Subscription scenesChange =
        KvLib::GameSceneManager::Instance().OnLoadFinished.add([&](KvLib::GameSceneType) { isAnswered = true; });
    const auto heard = [this] { return std::ssize(local().requests()) - local().count("C2S_PING"); };
    const auto before = heard();
    tap(screen + "/" + button);
    for (int i = 0; i < kPatience && !isAnswered; ++i) {
      step();
      isAnswered |= heard() > before;
    }
    EXPECT_TRUE(isAnswered);
    returnToCity();
  }
  void returnToCity() {
    const auto arrive = [this] {
      using enum KvLib::LoadGameSceneStatus;
      pass(std::chrono::minutes(0));  // waits for the answer, because it may open a scene
      step(20);
      waitUntil([] { return KvLib::GameSceneManager::Instance().Status() != Loading; }, "the end of the scene switch");
    };
    arrive();
    for (int i = 0; i < 5 && frontWindow(); ++i) {
      press(Key::Escape);
      // Gives the window time to close.
      arrive();
    }
    if (sees(kHall)) tap("Panel_InternalView/Button_Back");
    if (sees(kLayouts)) tap("EditIndexChoose/Button_Close");
    if (!sees(kLord)) CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([this] { return sees(kLord); }, "the return to the city");
    waitUntil([] { return !screens().IsShow("Panel_DriftMessage"); }, "the end of the floating message");
  }

  static std::vector<std::string> buttonsOf(const std::string& screen) {
    std::vector<std::string> names;
    const Ref<KvLib::BaseWidget> widget = screens().Get(screen);
    for (const Ref<GameButton>& button : widget->object().componentsBelow<GameButton>(Search::Active))
      if (isReached(button->object())) names.push_back(button->object().name);
    return names;
  }
  void expectAnswers(const std::vector<const char*>& buildings) {
    for (const std::string& button : buttonsOf(kMainView)) expectAnswer(kMainView, button);
    for (const char* const building : buildings) {
      SCOPED_TRACE(building);
      tapBuilding(building);
      step(10);
      const std::vector<std::string> buttons = buttonsOf(kMenu);
      EXPECT_FALSE(buttons.empty());
      for (const std::string& button : buttons) {
        tapBuilding(building);
        expectAnswer(kMenu, button);
      }
    }
  }
};

TEST_F(CityButtonsTest, EveryButtonRespondsInANewCity) {
  enterCity();
  expectAnswers({"TownHall", "TrainHero", "GoldMine", "GoldVault", "Tree", "Rock"});
}

TEST_F(CityButtonsTest, EveryButtonRespondsInAnAdvancedCity) {
  const char* const kinds[] = {
      "Draft", "Work", "TechLab", "ClanBld", "Altar", "Arena", "Market", "FeiTing", "Tower", "Shenqi"};
  JsonArray things{{{"instanceId", 10000}, {"level", 6}}};
  for (int place = 0; const char* const kind : kinds) {
    things.push_back({{"codename", kind}, {"level", kind == std::string_view("Tower") ? 5 : 1},
        {"pos", {{"x", 4 + 6 * (place % 6)}, {"y", 4 + 6 * (place / 6)}}}});
    ++place;
  }
  enterCity(writeJson(JsonObject{{"level", 30}, {"exp", 400000}, {"instances", things}}));
  expectAnswers({std::begin(kinds), std::end(kinds)});
}

// In narrow windows, the city is larger compared to the buttons.
TEST_F(CityButtonsTest, MenuIsBelowItsBuildingInWindowsOfAnyShape) {
  enterCity();
  tapBuilding("GoldVault");
  const BuildingInfo& building = *buildingOf("GoldVault");
  const vec3 corner = building.transform().position(), size(building.gridW, 0, building.gridH);
  const Ref<CameraMove> camera = CameraMove::Instance();
  for (const ivec2 window : {ivec2(1136, 640), ivec2(1920, 1080), ivec2(1024, 768), ivec2(958, 1050)})
    for (const float distance : {0.0f, 40.0f, 1000.0f}) {  // the camera stops at its nearest and farthest distance
      SCOPED_TRACE(fmt::format("{}x{}, distance {}", window.x, window.y, distance));
      service<ScreenSize>() = {window.x, window.y};
      camera->ZoomTo(distance);
      camera->CenterTarget(corner + size * 0.5f, {});
      step(10);
      const vec2 frontEdge(camera->GetCamera()->worldToScreen(corner + size * vec3(0, 0, 0.5f)));
      const Ref<Object> details = findObject("xiangqing");
      EXPECT_TRUE(isReached(*details));
      EXPECT_LT(Finger::middleOf(*details).y, frontEdge.y);
    }
}

// New players see only the buttons that they need.
TEST_F(CityButtonsTest, ButtonsAppearAsThePlayerAdvances) {
  const struct {
    const char *city, *buttons;
  } kTimes[] = {
      {"{}", "Hall Heroes Build Map "},
      {R"({"level": 2, "exp": 40})", "Hall Bag Heroes Build Map "},
      {R"({"level": 2, "exp": 40, "instances": [{"instanceId": 10000, "level": 2},
          {"codename": "FeiTing", "pos": {"x": 33, "y": 10}}]})",
          "Hall Bag Heroes Build Attack Map Tasks "},
      {R"({"level": 3, "exp": 300, "instances": [{"instanceId": 10000, "level": 2},
          {"codename": "FeiTing", "pos": {"x": 33, "y": 10}}]})",
          "Hall Feat Bag Heroes Build Attack Map Ranks Tasks "},
  };
  for (const auto& time : kTimes) {
    enterCity(time.city);
    std::string buttons;
    for (const char* const group : {"Group_Buttons", "Group_War"})
      for (const Ref<Object>& button : findObject(group)->children())
        if (button->active()) buttons += button->name.substr(std::strlen("Button_")) + " ";
    EXPECT_EQ(buttons, time.buttons);
  }
}

}  // namespace
}  // namespace Ostra
