#include "app/OperatingSystem.h"
#include "canvas/InputField.h"
#include "canvas/Text.h"
#include "core/Hooks.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/ScriptAccess.h"
#include "hotscript/proxies/IHotScriptGameDataManager.h"
#include "hotscript/proxies/IHotScriptMilestoneData.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "hotscript/proxies/IHotScriptPlayerUserData.h"
#include "login/LoginHelper.h"
#include "module/ModuleTest.h"
#include "net/SendJsonDataToServerHelper.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "ui/DriftMessageItem.h"

namespace Ostra {

using Mapping = HotScriptClassMapping;
using testing::HasSubstr;

TEST_F(ContentModuleTest, ClientCanCallTheScriptModule) {
  EXPECT_TRUE(SendJsonDataToServerHelper::Instance().CheckNeedWaitResponse("1"));
  EXPECT_TRUE(SendJsonDataToServerHelper::Instance().IsNotifyMessageType("C2S_Random_Push"));
  EXPECT_FALSE(Mapping::PlayerGuideManager->IsFinishedPlayerGuide("4"));
  EXPECT_EQ(Mapping::MilestoneData->MilestoneLevel(), "0");
  EXPECT_FALSE(Mapping::HotScript_GameModule_Mission_Helper_GetStageStatusType("Mission", "Stage"));
  EXPECT_FALSE(Mapping::HotScript_GameModule_Mission_Helper_IsOccupied("Mission"));
  EXPECT_GT(Mapping::Panel_SetNameCtrl->GetRandomName().size(), 6u);
  ASSERT_TRUE(*ExcelData::configManager);
  EXPECT_TRUE((*ExcelData::configManager)->FileNames().empty());

  bool isOver = false;
  EXPECT_TRUE(Mapping::GameDataManager->HasInitFromCityJson());
  RunTimer::Instance().start(
      Mapping::GameDataManager->InitFromCityJson(parseJson(R"({"buildings": []})", "a city"), [&] { isOver = true; }));
  EXPECT_TRUE(isOver);
}

TEST_F(ContentModuleTest, MessageClosesWithItsButton) {
  int confirmed = 0;
  manager().Alert("", "城门已修好。", [&] { ++confirmed; });
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "城门已修好。");
  EXPECT_EQ(textOf("Dialog_MessageUI", "Buttons/Button_OK/Text"), "确定");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(confirmed, 1);
  EXPECT_FALSE(manager().IsShow("Dialog_MessageUI"));
}

// The fault is reported by a function of Screen.lua, but its cause is in another script.
TEST_F(ContentModuleTest, FaultyScreenClosesAndTheLogNamesItsScript) {
  HotScriptManager::Instance().appdomain()->run(
      "function Screen:Refresh() self:Fill(self.List_Misspelt, {}) end", "Faulty");
  manager().Show("Dialog_Settings");
  frames(3);
  EXPECT_TRUE(log.take("Faulty:1: in method 'Refresh'"));
  EXPECT_FALSE(manager().IsShow("Dialog_Settings"));
  EXPECT_EQ(findComponents<DriftMessageItem>().size(), 1);
}

TEST_F(ContentModuleTest, AnswerCanOpenTheNextQuestion) {
  std::vector<bool> answers;
  manager().Confirm("", "退出战斗？", [&](bool yes) {
    answers.push_back(yes);
    manager().Confirm("", "真的？", [&](bool sure) { answers.push_back(sure); });
  });
  frames(10);
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_Cancel");
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "真的？");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(answers, (std::vector<bool>{false, true}));
}

TEST_F(ContentModuleTest, LastFloatingMessageClosesTheScreen) {
  for (const char* text : {"一", "二", "三", "四"}) {
    manager().DriftAlert(text);
    frames(3);
  }
  EXPECT_TRUE(manager().IsShow("Panel_DriftMessage"));
  frames(40);
  EXPECT_FALSE(manager().IsShow("Panel_DriftMessage"));
  EXPECT_FALSE(findComponent<DriftMessageItem>());
}

TEST_F(ContentModuleTest, NoticesAreShownOneAfterAnother) {
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_NoticeParam>();
  param->Json = R"([{"title": "新版本", "contents": "新的城墙。"}, {"title": "活动", "contents": "双倍粮食。"}])";
  manager().Show("Dialog_Notice", param);
  frames(10);
  EXPECT_EQ(textOf("Dialog_Notice", "Title/Text_Title"), "新版本");
  Finger().click("Dialog_Notice/Box/Buttons/Button_OK");
  frames(5);
  EXPECT_EQ(textOf("Dialog_Notice", "View/Text_Context"), "双倍粮食。");
  Finger().click("Dialog_Notice/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Dialog_Notice"));
}

class NamingTest : public ContentModuleTest {
protected:
  void showNaming() {
    manager().Show("Panel_SetName");
    frames(10);
    // The test's content has no pictures, so errors about them are expected.
    for (const char* picture : {"HeadIcon", "SetNameBody01", "setname_1"}) log.take(picture);
  }
};

TEST_F(NamingTest, RefusedNameIsReported) {
  std::string name;
  loginForScripts().SetName = [&](const std::string& nickName, const std::string&) { name = nickName; };
  UICtrlManager::Instance().Init({});
  log.take("未找到接口实现");  // this test has no C++ controllers of screens
  showNaming();
  findObject("Input_Name")->component<InputField>()->setText("城主");
  Finger().click("Panel_SetName/Box/Buttons/Button_OK");
  frames(5);
  EXPECT_EQ(name, "城主");
  KvEventManager::Inst().CallEvent("SetNameUICtrl.RepetOperate");
  frames(3);
  EXPECT_TRUE(manager().IsShow("Panel_DriftMessage"));

  name.clear();
  findObject("Input_Name")->component<InputField>()->setText("我是管理员");  // contains a word of the table SetNameBan
  Finger().click("Panel_SetName/Box/Buttons/Button_OK");
  EXPECT_EQ(name, "");
}

// If players had the same names as bots, they would meet opponents with their own name.
TEST_F(NamingTest, SuggestedNamesArentNamesOfBots) {
  const Json bots = parseJson(readFile("content/service/cities/bots.json").value(), "the bots");
  for (int i = 0; i < 500; ++i) {
    const std::string name = Mapping::Panel_SetNameCtrl->GetRandomName();
    for (const Json& each : bots.at("names").as_array()) ASSERT_FALSE(name.ends_with(jsonText(each))) << name;
  }
}

TEST_F(ContentModuleTest, SpoilChestsAreAddedAndRemoved) {
  const auto& spoils = Mapping::PlayerSpoilData;
  const int32_t before = spoils->Length();
  spoils->AddSpoilData(7, "Spo_1", {}, false, "7");
  EXPECT_EQ(spoils->Length(), before + 1);
  spoils->RemoveSpoilData(7, "7");
  EXPECT_EQ(spoils->Length(), before);
}

TEST_F(NamingTest, BackButtonDependsOnTheEdition) {
  int logins = 0;
  sceneHooks().firstScene = [&] {
    ++logins;
    return std::make_shared<PlainEngineScene>("Showroom");
  };
  showNaming();
  Mapping::Panel_SetNameCtrl->SetLoginBack(false);
  EXPECT_FALSE(findObject("Panel_SetName")->child("Box/Button_Back")->active());
  Mapping::Panel_SetNameCtrl->SetLoginBack(true);
  Finger().click("Panel_SetName/Box/Button_Back");
  frames(40);
  EXPECT_EQ(logins, 1);
  EXPECT_FALSE(manager().IsShow("Panel_SetName"));
}

TEST_F(ContentModuleTest, NewAccountIsFilledInAndLogsIn) {
  std::string account, answer;
  loginForScripts().UserFastReg = [&](const Callback<>& done) {
    Mapping::PlayerUserData->LoadFastRegResponse(answer);
    done();
  };
  loginForScripts().RegisterLogin = [&](const std::string& sign, const Callback<>& done) {
    account = sign;
    done();
  };
  manager().Show("Panel_Login");
  frames(10);
  for (const char* each : {"<html>", "[]", R"({"name": "player7", "password": "secret"})"}) {
    EXPECT_EQ(manager().IsShow("Panel_DriftMessage"), !answer.empty());
    answer = each;
    Finger().click("Panel_Login/Box/Buttons/Button_Cancel");
    frames(5);
  }
  Finger().click("Panel_Login/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(account, "player7:secret");
  EXPECT_FALSE(manager().IsShow("Panel_Login"));
}

TEST_F(ContentModuleTest, LoginCanBeClosedOnlyDuringAnAccountChange) {
  manager().Show("Panel_Login");
  frames(10);
  EXPECT_FALSE(findObject("Panel_Login")->child("Box/Button_Close")->active());
  manager().Close("Panel_Login");
  frames(10);
  manager().Show("Panel_Login", true);
  frames(10);
  Finger().click("Panel_Login/Box/Button_Close");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Panel_Login"));
}

TEST_F(ContentModuleTest, PrivacyAgreementCanBeRead) {
  const std::string file = "content/GameAssets/PrivacyAgreementJsonData/PrivacyAgreement.json";
  const Json agreement = parseJson(readFile(file).value(), file);
  manager().Show("Dialog_PrivacyAgreement", std::make_shared<Json>(agreement.at("datas")));
  frames(10);
  const Ref<Object> text = findObject("Dialog_PrivacyAgreement")->child("Box/View/Text_Context");
  EXPECT_THAT(text->component<Text>()->text, HasSubstr(jsonText(agreement.at("datas").at(6).at("contents"))));
  const float before = text->transform.localPosition().y;
  Finger().drag("Dialog_PrivacyAgreement/Box/View", {0, 200});
  EXPECT_GT(text->transform.localPosition().y, before + 100);
  Finger().click("Dialog_PrivacyAgreement/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Dialog_PrivacyAgreement"));
}

class PreludeTest : public ContentModuleTest {
protected:
  void play(const std::string& film, bool begins = true) {
    const auto param = std::make_shared<HotScript::UI::Param::Panel_PreludeScriptParam>();
    param->ShowType = 1;
    param->Mp4Name = film;
    manager().Show(
        "Panel_Prelude", param, Callback<>([this] { isOpenAtItsEnd.push_back(manager().IsShow("Panel_Prelude")); }));
    findObject("Film")->setActive(begins);
    frames(10);
  }
  std::vector<bool> isOpenAtItsEnd;  // one element for each prelude that has ended: whether its screen was still open
};

TEST_F(PreludeTest, PreludeEndsWithOrWithoutItsFilm) {
  play("001.mp4");
  EXPECT_EQ(findObject("Text_Story")->component<Text>()->text, "天下大乱，群雄并起。");
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  play("none.mp4");
  EXPECT_TRUE(log.take("No VideoClip 'Videos/none'"));
  EXPECT_EQ(isOpenAtItsEnd.size(), 2u);
  play("001.mp4", false);
  frames(40);
  EXPECT_EQ(isOpenAtItsEnd.size(), 3u);
}

TEST_F(PreludeTest, PreludeCanBeSkipped) {
  play("001.mp4");
  for (const char* answer : {"Button_Cancel", "Button_OK"}) {
    EXPECT_TRUE(manager().IsShow("Panel_Prelude"));
    Finger().click("Panel_Prelude/Button_Skip");
    frames(10);
    EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "要跳过这段影片吗？");
    Finger().click(std::string("Dialog_MessageUI/Box/Buttons/") + answer);
    frames(10);
  }
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
}

TEST_F(PreludeTest, EndOfTheFilmClosesTheQuestionWhetherToSkipIt) {
  play("002.mp4");
  Finger().click("Panel_Prelude/Button_Skip");
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  EXPECT_FALSE(manager().IsShow("Dialog_MessageUI"));

  play("002.mp4");
  manager().CloseAll();
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  EXPECT_EQ(service<OperatingSystem>().targetFrameRate, 30);
}

TEST_F(ContentModuleTest, LockedOutPlayerSeesTheRemainingTime) {
  hooks().alert({.content = "您的城市正在遭受攻击。", .isBeAgainst = true});
  LoginHelper::Instance().CoolDown(61'500);
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "您的城市正在遭受攻击。\n请稍等1:0，再登录");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_TRUE(LoginHelper::Instance().OnBeAgainstCountDownStr.empty());
}

}  // namespace Ostra
