#include "account/PlayerInfo.h"
#include "core/GameConfigManager.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "state/EquipmentModel.h"
#include "state/PlayerFeatModel.h"
#include "tables/title_iconTableItem.h"
#include "ui/WidgetTest.h"
#include "widgets/CommonBtnGroupUI.h"
#include "widgets/Dialog_BoxAward.h"
#include "widgets/HeroListItemUI.h"
#include "widgets/IconItem.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/ItemDialogs.h"
#include "widgets/ListItemBoxScript.h"
#include "widgets/PlayerHeadItem.h"
#include "widgets/PlayerStatistics.h"
#include "widgets/StarWidgets.h"

namespace Ostra {
namespace {

using CardWidgetsTest = WidgetTest;

TEST_F(CardWidgetsTest, EquipmentCardShowsItsOwnerAndProgress) {
  const auto card = widget<ListItemBoxScript>("ListItemBox");
  const auto sword = EquipmentModel::FromTable("Equ_tiejian", 20, 2);
  card->InitListItemBox(sword, {}, true);
  EXPECT_EQ(card->Text_Level->text, "Lv20");
  EXPECT_EQ(shownOf(card->Images_SiliverStars), 2u);
  EXPECT_FALSE(isShown(card->Image_MiddleTextBackground));

  const auto hero = HeroDataHelper::NewHeroData("Her_yunque", 3, 0, 0);
  sword->BindingHeroData(hero);
  card->InitListItemBox(sword, {}, false);
  EXPECT_TRUE(isShown(card->Image_MiddleTextBackground));
  EXPECT_EQ(card->Text_MiddleText->text, textOf(hero->NameTextID));
}

TEST_F(CardWidgetsTest, FragmentCardShowsWhetherTheItemIsComplete) {
  const auto card = widget<ListItemBoxScript>("ListItemBox");
  card->InitListItemBox(std::make_shared<EquipmentFragmentModel>("Fra_Equ_tiejian", 1));
  EXPECT_TRUE(isShown(card->Rect_NotCan));
  card->InitListItemBox(std::make_shared<EquipmentFragmentModel>("Fra_Equ_tiejian", 1000));
  EXPECT_FALSE(isShown(card->Rect_NotCan));
  EXPECT_TRUE(isShown(card->Rect_FullFrags));
  EXPECT_THAT(card->Text_Num->text, testing::StartsWith("<color=#87FF7EFF>1000</color>/"));
  EXPECT_FALSE(isShown(card->Text_Level));
}

TEST_F(CardWidgetsTest, HeroRowShowsWhetherTheHeroIsInUse) {
  const auto row = widget<HeroListItemUI>("HeroListItem");
  row->curHeroData = HeroDataHelper::NewHeroData("Her_yunque", 3, 3, 0);
  row->curHeroData->SetAttackStatus(true);
  row->InitHeroItemInfo();
  EXPECT_TRUE(isShown(row->Image_Attack));
  EXPECT_EQ(row->Text_HeroState->text, textOf("HeroListItemUI_BeUsed"));
  row->m_nType = HeroListItemUI::ChooseForAltar;
  row->InitHeroItemInfo();
  EXPECT_FALSE(isShown(row->Image_Attack));
  EXPECT_EQ(row->Text_HeroState->text, textOf("HeroListItemUI_BeSelected"));
  row->m_nAltarState = 1;
  row->InitHeroItemInfo();
  EXPECT_FALSE(row->Text_HeroState->object().activeInTree());
}

struct Stars {
  int32_t count;
  size_t lower, upper;
};

TEST_F(CardWidgetsTest, SixthStarStartsANewRow) {
  const Ref<Object> rows = make(R"({
    "name": "Rows", "PartStarWidget": {},
    "children": [
      {"template": "Widgets/Stars", "name": "one"}, {"template": "Widgets/Stars", "name": "two"}]
  })");
  const auto shown = [](const Ref<Object>& row) { return shownOf(row->children()); };
  const auto many = rows->component<PartStarWidget>();
  for (const Stars& stars : {Stars{0, 0, 0}, {5, 5, 0}, {7, 5, 2}, {10, 5, 0}, {31, 5, 1}, {35, 5, 0}}) {
    many->Show(stars.count);
    EXPECT_EQ(shown(many->one), stars.lower) << stars.count;
    EXPECT_EQ(shown(many->two), stars.upper) << stars.count;
  }
  const auto heros = widget<HeroStarWidget>("HeroStars");
  for (const Stars& stars : {Stars{3, 3, 0}, {7, 5, 2}, {10, 5, 5}}) {
    heros->Show(stars.count, 0);
    EXPECT_EQ(shown(heros->GrayT), stars.lower) << stars.count;
    EXPECT_EQ(shown(heros->YellowT), stars.upper) << stars.count;
  }
}

// --- Costs and rewards.

class CostWidgetsTest : public WidgetTest {
protected:
  CostWidgetsTest() {
    service<Resources>().add(std::make_unique<FolderSource>("content/GameAssets/FirstLoad/Shader.archive"));
    for (const char* id : {"Panel_DriftMessage", "Dialog_MessageUI"}) declare(id, {.isClickMaskClose = true});
    screens["Dialog_BoxAward"] = *readFile("content/GameAssets/GameUI/Dialog_BoxAward.template.json");
    PlayerInfo::Pd().SetGold(100);
    PlayerInfo::Pd().SetMaxGold(1000);
  }
};

TEST_F(CostWidgetsTest, ButtonIsEnabledIfThePlayerCanPay) {
  const auto button = widget<CommonBtnGroupUI>("CostButton");
  int taken = 0;
  const auto offer = [&](int32_t gold) {
    button->InitCommonBtnGroupUI(std::vector{CostModel("Res", "Gold", gold)}, "升级", [&] { ++taken; });
  };
  offer(100);
  EXPECT_TRUE(isShown(button->Button_Confirm));
  button->Button_Confirm->onEnableClick();
  EXPECT_EQ(taken, 1);
  offer(101);
  EXPECT_FALSE(isShown(button->Button_Confirm));
  EXPECT_TRUE(isShown(button->Button_Unable));
  button->Button_Confirm->onEnableClick();  // a click on a hidden button must do nothing
  EXPECT_EQ(taken, 1);
}

TEST_F(CostWidgetsTest, GemsCantBuyMoreGoldThanTheStorageHolds) {
  const auto button = widget<CommonBtnGroupUI>("CostButton");
  PlayerInfo::Pd().SetGem(0);
  for (const auto& [gold, dialog] : {std::pair(1001, "Dialog_MessageUI"), std::pair(900, "Panel_DriftMessage")}) {
    button->InitCommonBtnGroupUI(std::vector{CostModel("Res", "Gold", gold)}, "", {});
    button->BuyResByGem();
    frames(3);
    EXPECT_TRUE(manager().IsShow(dialog)) << gold;
  }
}

TEST_F(CostWidgetsTest, ChestShowsItsRewardsAndGivesThemOnce) {
  const auto rewards = [](int count) {
    std::vector<QDNWDef::DefReq> reqs(static_cast<size_t>(count), {.codename = "Ite_AP_1", .type = "Ite", .num = 2});
    return reqs;
  };
  Dialog_BoxAwardCtrl::Instance();
  UICtrlManager::Instance().Init();
  int taken = 0;
  ItemDialogs::BoxAward("宝箱", false, rewards(3), [&] { ++taken; }, "三日后");
  frames(10);
  const auto dialog = manager().Get<Dialog_BoxAwardScript>(UIID::Dialog_BoxAward);
  ASSERT_TRUE(dialog);
  EXPECT_EQ(shownOf(dialog->Grid_ReqList->children()), 3u);
  EXPECT_TRUE(isShown(dialog->Text_Tips));
  EXPECT_FALSE(isShown(dialog->Button_CanGet));

  ItemDialogs::BoxAward("宝箱", true, rewards(2), [&] { ++taken; }, "");
  EXPECT_EQ(shownOf(dialog->Grid_ReqList->children()), 2u);
  EXPECT_FALSE(isShown(dialog->Button_NotCanGet));
  dialog->Button_CanGet->onEnableClick();
  frames(5);
  EXPECT_EQ(taken, 1);
  EXPECT_FALSE(manager().IsShow(UIID::Dialog_BoxAward));
}

// --- Players.

TEST_F(CardWidgetsTest, PortraitWithAnUnknownTitleShowsTheLevel) {
  const auto head = PlayerHeadItem::GetPlayerIcon(makeObject("Row"))->InitHeadIcon("Tit_none", "", true, 12);
  EXPECT_EQ(head->Text_Level->text, "12");
  EXPECT_TRUE(isShown(head->Go_Level));
  EXPECT_EQ(PlayerHeadHelper::GetTitle("", "Tit_2"), "Tit_2");
  EXPECT_EQ(PlayerHeadHelper::GetTitle("Tit_9", "Tit_2"), "Tit_9");
}

TEST_F(CardWidgetsTest, PortraitStaysUnsetInTheGameEditor) {
  EXPECT_TRUE(PlayerHeadModel("1").HeadTableItem);
  GameConfigManager::IsGameEditor(true);
  EXPECT_FALSE(PlayerHeadModel("1").HeadTableItem);
}

TEST_F(CardWidgetsTest, OnlyThePlayersOwnPortraitFollowsTitleChanges) {
  auto& player = GameData::PlayerData::Instance();
  player.SetTitle("Tit_1");
  const Ref<Object> row = makeObject("Row");
  const auto shine = [](const Ref<PlayerHeadItem>& head) { return head->EffectPos->childCount(); };
  constexpr bool kShowsLevel = false, kIsMySelf = true;
  const auto mine = PlayerHeadItem::GetPlayerIcon(row)->InitHeadIcon("Tit_1", "1", kShowsLevel, 0, kIsMySelf);
  const auto other = PlayerHeadItem::GetPlayerIcon(row)->InitHeadIcon("Tit_1", "1");
  packTemplate("particleforui", "Effect_title_7", "{}");
  frames();
  player.SetTitle("Tit_7");  // this title has an effect
  player.OnTitleChange();
  EXPECT_EQ(shine(mine), 1u);
  EXPECT_EQ(shine(other), 0u);
  player.SetTitle("Tit_2");
  player.OnTitleChange();
  frames();
  EXPECT_EQ(shine(mine), 0u);
}

TEST_F(CardWidgetsTest, StatisticsUseShortNumbers) {
  const Ref<Object> made = make(R"({
    "name": "Item", "PlayerIconItem": {"Image_Button": ""},
    "children": [{"name": "Image_Icon", "Image": {}}, {"name": "Text_Num", "Text": {}}]
  })");
  const auto item = made->component<PlayerIconItem>();
  for (const auto& [num, shown] : {std::pair("12345678", "12.3M"), {"-5", "-5"}, {"1.5k", "1.5k"}, {"", ""}}) {
    item->RefreshNum(num);
    EXPECT_EQ(item->Text_Num->text, shown);
  }
}

}  // namespace
}  // namespace Ostra
