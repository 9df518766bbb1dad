#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerDataSnapshot.h"
#include "heroes/BattleUnitModel.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "heroes/SoldierModel.h"
#include "objects/RectTransform.h"
#include "scenes/GameSceneManager.h"
#include "state/PlayerEquipmentData.h"
#include "tables/ExcelData.h"
#include "tables/HeroAwakenTableItem.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "ui/widgets/GameButton.h"
#include "viewmodels/EquipmentViewModel.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/SoldierViewModel.h"

namespace Ostra {
namespace {

using GameData::PlayerHeroData, GameData::PlayerSoldierData;

// An experienced player with one hero.
class HeroGrowthTest : public PlayerTest {
protected:
  void SetUp() override {
    local().player("ann", R"({"level": 60, "exp": 9000000, "gem": 9000, "gold": 90000, "food": 9000,
        "tokens": [{"type": "Tok_1", "num": 90000}, {"type": "Tok_4", "num": 900}, {"type": "Tok_5", "num": 900}],
        "item": {"goods": [{"type": "Ite_peiyang", "num": 50}, {"type": "Ite_miji", "num": 50},
            {"type": "Ite_trainhero_1", "num": 20}]},
        "instances": [{"codename": "Draft", "instanceId": 10051, "level": 3, "pos": {"x": 5, "y": 9}},
            {"codename": "Altar", "pos": {"x": 5, "y": 13}}],
        "units": [{"instanceId": 1, "codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": []},
            {"instanceId": 2, "codeName": "Uni_gongshou", "level": 1, "isLock": 0, "speciality": []},
            {"instanceId": 3, "codeName": "Uni_gongshou", "level": 1, "isLock": 0, "speciality": []},
            {"instanceId": 4, "codeName": "Uni_gongshou", "level": 1, "isLock": 0, "speciality": []}],
        "armorFragments": [{"codeName": "Fra_Arm_tou_2", "num": 20}],
        "equipmentFragments": [{"codeName": "Fra_Equ_longyin", "num": 20}],
        "equipments": [{"instanceId": 11, "codeName": "Equ_longyin", "level": 1, "advanceCount": 0, "speciality": []}]
      })");
    local().add(R"({"when": {"path": "*/getSysNoticeByServer"}, "answer": []})");
    start();
    ASSERT_EQ(goOn(), "ann");
    KvLib::GameSceneManager::Instance().OnLoadFinished += [this](KvLib::GameSceneType) { ++returns_; };
  }

  static std::shared_ptr<HeroData> hero() { return PlayerHeroData::Instance().GetDataByKey(1000000); }
  void raise(const std::string& way, int32_t times = 1) {
    for (int32_t i = 0; i < times; ++i) {
      const Offer offer = HeroViewModel::step(hero(), way);
      ASSERT_EQ(offer.missing, "") << way;
      bool isDone = false;
      HeroViewModel::raise(1000000, way, [&] { isDone = true; });
      waitUntil([&] { return isDone; }, way);
    }
  }
  void returnHome() {  // loads the player's city again
    const int before = returns_;
    CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([&] { return returns_ > before; }, "the return to the city");
  }
  // Expects the service to have the same data about the player as the client.
  void expectSameDataOnService() {
    const Json here = PlayerDataSnapshot::ToJson();
    returnHome();
    const Json home = PlayerDataSnapshot::ToJson();
    for (const auto& part : here.as_object())
      EXPECT_EQ(writeJson(part.value()), writeJson(home.at(part.key()))) << part.key();
  }

private:
  int returns_ = 0;
};

TEST_F(HeroGrowthTest, UpgradesRemainAfterALogin) {
  raise("Level", 12);
  raise("Star");
  raise("Breakthrough");
  raise("Foster", 6);  // uses five items, then reaches the next stage
  raise("Level", 8);
  raise("Mastery_MaxHP");
  const auto sword = GameData::PlayerEquipmentData::Instance().GetDataByKey(11);
  EquipmentViewModel::wear(1000000, 0, sword);
  EquipmentViewModel::refresh(sword, [] {});
  waitUntil([&] { return sword->EquipmentSpecialDic.size() == 2; }, "specialities");
  EquipmentViewModel::lock(sword, 2, true);
  SoldierViewModel::fill(1000000);
  HeroViewModel::lock(hero(), true);
  EXPECT_EQ(hero()->Level, 21);
  EXPECT_EQ(hero()->fosterStair, 1);
  EXPECT_TRUE(hero()->EquipmentIds[0] && hero()->AddditionSoldier[3]);
  expectSameDataOnService();

  SoldierViewModel::lead(1000000, 0, nullptr);
  EquipmentViewModel::wear(1000000, 0, nullptr);
  HeroViewModel::beginAnew(hero(), "Foster");
  waitFor("Panel_GetItem");
  expectSameDataOnService();
}

TEST_F(HeroGrowthTest, RecruitsAndDismissalsRemainAfterALogin) {
  bool isDone = false;
  HeroViewModel::recruit("0", true, [&] { isDone = true; });
  waitFor("Dialog_NewHeroes");
  EXPECT_EQ(PlayerHeroData::Instance().Length(), 11);
  tap("全部翻开");
  tap("Dialog_NewHeroes/Button_OK");
  waitUntil([this] { return !sees("Dialog_NewHeroes"); }, "the tavern");
  HeroViewModel::dismiss(HeroViewModel::dismissible().front());
  waitUntil([] { return PlayerHeroData::Instance().Length() == 10; }, "a hero to leave");
  isDone = false;
  SoldierViewModel::evolve({1, 2, 3}, [&] { isDone = true; });
  waitUntil([&] { return isDone; }, "a better soldier");
  EXPECT_EQ(PlayerSoldierData::Instance().Length(), 2);
  expectSameDataOnService();
}

TEST_F(HeroGrowthTest, GrowthScreenShowsMaterialsAndRefunds) {
  constexpr const char* kWays = "Dialog_HeroGrowth/Box/List_Offers";
  raise("Level", 9);
  raise("Foster", 6);  // there is no refund before the first stage
  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  tap("Dialog_HeroDetailInfoUI/Button_Growth");
  tapFirst(kWays, "Costs/Cost_1/Details_Cost");
  EXPECT_EQ(read("Dialog_ItemParticulars/Text_Title"), "培养丹");
  EXPECT_THAT(read("Dialog_ItemParticulars/Text_Context"), testing::EndsWith("来源：商店（城主府2级后）"));
  close("Dialog_ItemParticulars");
  tapFirst(kWays, "Button_Extra");
  tap("Dialog_Return/Button_OK");
  close("Panel_GetItem");
  EXPECT_TRUE(sees(kWays));
}

// The list of skills also has the one that the hero gets by awakening.
TEST_F(HeroGrowthTest, HeroShowsTheSkillOfTheNextAwakening) {
  const std::string skill = textOf(ExcelData::GetSkillBasicTableItem(hero()->ExtraSkills + "1")->SkillName);
  const std::string awakening = fmt::format("HeroAwaken_{}_1", hero()->heroTableItem->AwakenTypeNum);
  const std::string condition =
      textOf("UI_Hero_AwakenedSkill", {ExcelData::GetHeroAwakenTableItem(awakening)->HeroLevel});
  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  waitFor(skill);
  EXPECT_TRUE(sees(condition));
  hero()->ChangeAwakeLevel(1);
  PlayerHeroData::Instance().UpdateData(hero()->GUID, hero());
  waitUntil([&] { return !sees(condition); }, "a list without the condition");
  EXPECT_TRUE(sees(skill));
}

// The window for potential opens above the list of upgrades. Both use the same items.
TEST_F(HeroGrowthTest, PricesAreUpdatedAfterAnotherWindowSpentItems) {
  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  tap("Dialog_HeroDetailInfoUI/Button_Growth");
  tap("激发");
  tap("Dialog_HeroPotential/Button_OK");
  tap("保留");
  close("Dialog_HeroPotential");
  waitFor("有 49");  // the number of items that are left; one of 50 was used
}

// The player has paid for the distribution, so it can still be accepted after another login.
TEST_F(HeroGrowthTest, UnacceptedPotentialIsKeptUntilAReset) {
  constexpr const char* kOK = "Dialog_HeroPotential/Button_OK/Text";
  const auto openGrowth = [this] {
    tap("Panel_PlayerMainView/Button_Heroes");
    tap("Dialog_HeroListUI/Button_Card");
    tap("Dialog_HeroDetailInfoUI/Button_Growth");
  };
  openGrowth();
  tap("激发");
  tap("Dialog_HeroPotential/Button_OK");
  waitFor("重新激发");
  for (const char* const screen :
      {"Dialog_HeroPotential", "Dialog_HeroGrowth", "Dialog_HeroDetailInfoUI", "Dialog_HeroListUI"})
    close(screen);
  expectSameDataOnService();

  openGrowth();
  tap("激发");
  EXPECT_EQ(read(kOK), "保留");
  close("Dialog_HeroPotential");
  tap("重修");
  tap("Dialog_Return/Button_OK");
  close("Panel_GetItem");
  tap("激发");
  EXPECT_EQ(read(kOK), "激发");
  tap("Dialog_HeroPotential/Button_OK");
  waitFor("保留");
  step(20);  // a tap is ignored until the player has had time to see the result
  tap("保留");
  waitUntil([] { return hero()->GetHeroExprienceValue() == 0; }, "the hero's potential");
}

// After the first choice, the list only shows soldiers of the same quality. The button must not move away from under
// the player's finger.
TEST_F(HeroGrowthTest, WindowKeepsItsSizeWhileSoldiersAreChosen) {
  for (int64_t id = 101; id <= 120; ++id)
    PlayerSoldierData::Instance().Add(id, std::make_shared<SoldierModel>(id, "Uni_qibing", nullptr, false, 1));
  screens().Show("Panel_SoldierEvolution");
  const auto height = [] {
    return RectTransform::of(*findObject("Panel_SoldierEvolution")->child("Box")).sizeDelta().y;
  };
  waitFor("Panel_SoldierEvolution/Button_Card");
  const float before = height();
  tapFirst("Panel_SoldierEvolution/Box/List_Things", "Button_Card");
  waitFor("已选择1/3");
  EXPECT_FALSE(sees("轻骑兵"));
  EXPECT_EQ(height(), before);
}

// The service answers after the window has been closed.
TEST_F(HeroGrowthTest, WindowCanBeClosedDuringAnUpgrade) {
  local().add(JsonObject{{"when", {{"message", "C2S_*"}}}, {"but", {{"wait", 500}}}});
  screens().Show("Dialog_HeroLevelupInfo", int64_t{1000000});
  const int32_t before = hero()->Level;
  tap("Dialog_HeroLevelupInfo/Button_OK");
  screens().Close("Dialog_HeroLevelupInfo");
  waitUntil([&] { return hero()->Level > before; }, "the new level");

  const auto soldier = PlayerSoldierData::Instance().GetDataByKey(1);
  screens().Show("Dialog_SoldierInfoUI", 1, soldier);
  Finger().click(aim([] { return buttonOf("特性"); }, "the button for a new speciality"));
  screens().Close("Dialog_SoldierInfoUI");
  waitUntil([&] { return !soldier->SoldierSpecialDic.empty(); }, "a speciality");
}

// Three trained soldiers become one of level 1, which has no speciality.
TEST_F(HeroGrowthTest, PlayerIsAskedBeforeTrainedSoldiersEvolve) {
  struct Case {
    const char *level, *speciality, *lost;  // `lost` is part of the question; empty: there is none
  };
  constexpr Case kCases[] = {{"5", "", "粮食×93000，金币×56100"},
      {"1", R"({"id": 1, "codeName": "Eff_unit_speciality_1", "status": 0})", "特性"}, {"1", "", ""}};
  const auto evolutions = [this] { return local().count("C2S_Unit_Evolution"); };
  for (const auto& [level, speciality, lost] : kCases) {
    SCOPED_TRACE(lost);
    std::string soldiers;
    for (int id = 1; id <= 3; ++id)
      soldiers += fmt::format(
          R"({}{{"instanceId": {}, "codeName": "Uni_gongshou", "level": {}, "isLock": 0, "speciality": [{}]}})",
          id > 1 ? ", " : "", id, level, speciality);
    local().player("ann", fmt::format(R"({{"units": [{}]}})", soldiers));
    returnHome();

    screens().Show("Panel_SoldierEvolution");
    waitUntil([this] { return isInReach("Panel_SoldierEvolution/Button_Card"); }, "the soldiers");
    for (const auto& card : findObject("Panel_SoldierEvolution")->componentsBelow<GameButton>(Search::Active)) {
      if (card->object().name == "Button_Card") Finger().click(Finger::middleOf(card->object()));
      frames(5, 0.1);
    }
    const int before = evolutions();
    tap("Panel_SoldierEvolution/Button_OK");
    if (*lost) {
      EXPECT_THAT(message(), testing::HasSubstr(lost));
      tap("取消");
      step(10);
      EXPECT_EQ(evolutions(), before);
      tap("Panel_SoldierEvolution/Button_OK");
      tap("Dialog_MessageUI/Button_OK");
    }
    close("Panel_GetItem");
    EXPECT_EQ(evolutions(), before + 1);
    close("Panel_SoldierEvolution");
  }
}

// New specialities replace the old ones at once. Another quick tap must not replace specialities that the player hasn't
// seen.
TEST_F(HeroGrowthTest, QuickTapsReplaceASpecialityOnlyOnce) {
  screens().Show("Dialog_SoldierInfoUI", 1, PlayerSoldierData::Instance().GetDataByKey(1));
  const vec2 button = aim([] { return buttonOf("特性"); }, "the button for a new speciality");
  const auto count = [this] { return local().count("C2S_Unit_Speciality_Refresh"); };
  Finger().click(button);
  waitUntil([] { return !PlayerSoldierData::Instance().GetDataByKey(1)->SoldierSpecialDic.empty(); }, "a speciality");
  for (int i = 0; i < 2; ++i) {
    frames(1, 0.1);
    Finger().click(button);
  }
  step(5);
  EXPECT_EQ(count(), 1);
  frames(5, 0.1);
  Finger().click(button);
  waitUntil([&] { return count() == 2; }, "another speciality");
}

// Makes a hero stronger with the buttons for equipment, soldiers, growth, potential and armour.
TEST_F(HeroGrowthTest, HeroIsMadeStrongerByTouch) {
  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Gear", "Button_Card");
  tap("Dialog_EquipmentListUI/Button_Card");
  waitUntil([] { return bool(hero()->EquipmentIds[0]); }, "the hero to wear the sword");
  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Gear", "Button_Card");
  tapFirst("Dialog_EquipmentInfoUI/Box/List_Offers", "Button_Take");
  waitUntil([] { return hero()->EquipmentIds[0]->levels == 2; }, "a sword of level 2");
  tap("Dialog_EquipmentInfoUI/Button_Leave");
  waitUntil([] { return !hero()->EquipmentIds[0]; }, "the hero to take off the sword");

  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Soldiers", "Button_Card");
  tapFirst("Dialog_SoldierListUI/Box/List_Things", "Button_Card");
  waitUntil([] { return bool(hero()->AddditionSoldier[0]); }, "the soldier to join the hero");
  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Soldiers", "Button_Card");
  tapFirst("Dialog_SoldierInfoUI/Box/List_Offers", "Button_Take");
  waitUntil([] { return hero()->AddditionSoldier[0]->levels == 2; }, "a better soldier");
  close("Dialog_SoldierInfoUI");
  tap("Dialog_HeroDetailInfoUI/Button_Growth");
  tapFirst("Dialog_HeroGrowth/Box/List_Offers", "Button_Take");
  waitUntil([] { return hero()->fosterSlot["1"]; }, "the first item for the hero's growth");
  tap("激发");
  constexpr int kFramesToSee = 30;  // the buttons don't work until the player has had time to see the result
  tap("Dialog_HeroPotential/Button_OK");
  waitFor("重新激发");
  step(kFramesToSee);
  tap("重新激发");
  step(kFramesToSee);
  tap("保留");
  waitUntil([] { return hero()->GetHeroExprienceValue() == 0; }, "the hero's potential");
  close("Dialog_HeroPotential");
  close("Dialog_HeroGrowth");
  tap("Dialog_HeroDetailInfoUI/Button_Fates");
  EXPECT_EQ(read("Dialog_HeroFateInfo/Text_State"), "未生效");
  close("Dialog_HeroFateInfo");
  close("Dialog_HeroDetailInfoUI");
  close("Dialog_HeroListUI");

  KvLib::UIManager::Instance().ShowParticulars(ShowItemType::Item, "Ite_peiyang", -1);
  EXPECT_EQ(read("Dialog_ItemParticulars/Text_Held"), "拥有 47");
  close("Dialog_ItemParticulars");

  const float before = hero()->BattleData()->MaxHP;
  tap("Panel_PlayerMainView/Button_Bag");
  tap("碎片");
  tap("合成");
  close("Panel_GetItem");
  tap("Dialog_Bag/Button_Armour");
  tapFirst("Panel_UserArmor/Box/List_Offers", "Button_Extra");
  tapFirst("Dialog_UserArmorList/Box/List_Things", "Button_Card");
  waitUntil([&] { return hero()->BattleData()->MaxHP > before; }, "a helmet that helps all heroes");
  const float after = hero()->BattleData()->MaxHP;
  expectSameDataOnService();
  EXPECT_EQ(hero()->BattleData()->MaxHP, after);
}

}  // namespace
}  // namespace Ostra
