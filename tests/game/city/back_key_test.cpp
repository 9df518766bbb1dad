#include "../PlayerTest.h"
#include "Finger.h"
#include "app/Input.h"
#include "field/BattleScene.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {
namespace {

class BackKey : public PlayerTest {
protected:
  static constexpr const char *kFilm = "Panel_Prelude", *kAsksToSkip = "跳过影片: 要跳过这段影片吗？ [取消] [确定]";

  void skipFilm() {
    waitUntil([this] { return isInReach("Panel_Prelude/Button_Skip"); }, "the film");
    press(Key::Escape);
    EXPECT_EQ(message(), kAsksToSkip);
    press(Key::Escape);
    waitUntil([this] { return !sees("Dialog_MessageUI"); }, "the dialog to close");
    EXPECT_TRUE(sees(kFilm));
    press(Key::Escape);
    EXPECT_EQ(message(), kAsksToSkip);
    tap("确定");
    waitUntil([this] { return !sees(kFilm); }, "the end of the film");
  }
  bool isBelowClouds() const {
    return KvLib::GameSceneManager::Instance().Status() == KvLib::LoadGameSceneStatus::Loading &&
           !sees("Panel_WorldMap");
  }
};

TEST_F(BackKey, BackKeySkipsFilmsAndTheStoryContinues) {
  followGuide();
  start();
  tap("快速注册");
  waitFor("player1001");
  tap("进入游戏");
  tap("确定");
  tap("我已阅读并同意");
  tap("开始游戏");
  skipFilm();
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the first battle");
  press(Key::Escape);
  EXPECT_THAT(message(), testing::HasSubstr("要离开游戏吗？"));
  press(Key::Escape);
  beatEverybody();
  skipFilm();
  waitFor("Panel_SetName");
}

TEST_F(BackKey, BackKeyReturnsFromEachScreen) {
  enterCity(writeJson(warrior()));
  tapBuilding("GoldMine");
  press(Key::Escape);
  EXPECT_FALSE(findObject("Dialog_MessageUI")) << "the question whether to quit must not flicker";
  step(10);
  EXPECT_FALSE(BuildingBuilder::Instance()->GetSelectBuilding());
  EXPECT_FALSE(sees("Dialog_MessageUI"));

  tap("Panel_PlayerMainView/Button_Hall");
  waitFor(kHall);
  step(30);
  press(Key::Escape);
  step(10);
  EXPECT_FALSE(sees("Dialog_MessageUI"));
  waitFor(kLord);

  editACopy();
  waitFor("Panel_EditModel/Button_Cancel");
  press(Key::Escape);
  waitUntil([this] { return isInReach("EditIndexChoose/Button_Close"); }, "the list of layouts");
  step(30);  // a click blocks all buttons for a moment
  press(Key::Escape);
  waitFor(kLord);

  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Button_Camps");
  waitFor("Panel_WorldMap/Button_Back");
  press(Key::Escape);
  waitUntil([this] { return isInReach("Panel_WorldMap/Group_Stage/Button_Take"); }, "the map behind the list");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  waitUntil([this] { return isBelowClouds(); }, "the clouds");
  press(Key::Escape);
  step(10);
  EXPECT_FALSE(sees("Dialog_MessageUI"));  // the dialog would cover the battle
  attack();
  press(Key::Escape);
  EXPECT_THAT(message(), testing::HasSubstr("撤退"));
  press(Key::Escape);
  beatEverybody();
  comeHome();

  leave();
  tap("进入游戏");
  tap("换服 ›");
  waitFor("Panel_LoginWindow/Button_Close");
  press(Key::Escape);
  waitUntil([this] { return isInReach("Button_BeginGame"); }, "the return from the list of servers");
}

TEST_F(BackKey, BackKeyClosesTheListOfStagesBeforeTheMap) {
  enterCity(R"({"level": 9, "exp": 5000})");
  tap("Panel_PlayerMainView/Button_Map");
  tap("登云塔");
  waitFor("Panel_WorldMap/List_Offers");
  step(30);
  press(Key::Escape);
  waitUntil([this] { return !sees("Panel_WorldMap/List_Offers"); }, "the end of the list");
  step(30);  // a click blocks all buttons for a moment
  tap("Panel_WorldMap/Button_Arena");
  waitFor("Panel_Arena/Button_LineUp");
  step(30);
  press(Key::Escape);
  waitFor(kLord);
}

TEST_F(BackKey, KeysAnswerNoQuestionBeforeItIsVisible) {
  enterCity();
  for (const Key key : {Key::Return, Key::Escape}) {
    std::optional<bool> answer;
    screens().Confirm("", "?", [&](bool yes) { answer = yes; });
    press(key);
    EXPECT_FALSE(answer);
    message();
    press(key);
    waitUntil([&] { return answer.has_value(); }, "the answer");
    EXPECT_EQ(*answer, key == Key::Return);
  }
}

}  // namespace
}  // namespace Ostra
