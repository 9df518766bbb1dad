#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "heroes/PlayerHeroData.h"

namespace Ostra {
namespace {

using std::chrono::minutes, std::chrono::hours;

// The first hour of a new player, played by touch, and the return on the next morning. If the player has to wait for
// something, the test moves the clock forward.
class FirstEveningTest : public PlayerTest {
protected:
  static std::vector<MapRawData::Building> all(const char* codeName) {
    return PlayerInfo::Instance().MapRawData()->GetBuildingDatasByBuildCodeName(codeName);
  }
  static ivec2 placeOf(const char* codeName) {
    const BuildingData& building = *buildingOf(codeName)->data;
    return {building.PosX, building.PosY};
  }
  int gold() { return std::stoi(read("Panel_PlayerMainView/Cost_Gold/Text_Count")); }

  void signUp(const char* name) {
    PlayerTest::signUp();
    enter("Panel_SetName/Input_Name", name);
    tap("Panel_SetName/Button_OK");
    waitFor(kLord);
  }

  void collect(const char* codeName) {
    tapBuilding(codeName);
    tap("收取");
  }
  void upgrade(const char* codeName) {
    const int32_t before = levelOf(codeName);
    tapBuilding(codeName);
    tap("升级");
    tap("Dialog_BuildingUpgrade/Button_OK");
    pass(minutes(3));
    waitUntil([&] { return levelOf(codeName) > before; }, "the end of the upgrade");
  }
  void clear(const char* codeName) {
    tapBuilding(codeName);
    tap("清理");
    tap("Dialog_ObstaclesRemove/Button_OK");
    close("Panel_GetItem");
  }
  void build(const char* kind, const char* name, const char* codeName) {
    const size_t before = all(codeName).size();
    tap("Panel_PlayerMainView/Button_Build");
    tap(kind);
    take(name);
    confirmPlacement();
    pass(minutes(1));
    waitUntil([&] { return all(codeName).size() > before && !all(codeName).back()->buildingInfo->IsBuilding(); }, name);
  }
  void make(const char* product, minutes time) {
    tapBuilding("Work");
    tap("制造");
    take(product);
    pass(time);
    tap("领取");
    close("Panel_GetItem");
    close("Panel_WorkShop");
  }

  void equipAHero() {
    tap("Panel_PlayerMainView/Button_Heroes");
    tapFirst("Dialog_HeroListUI/Box/List_Things", "Button_Card");
    tapFirst("Dialog_HeroDetailInfoUI/Box/List_Gear", "Button_Card");
    tap("Dialog_EquipmentListUI/Button_Card");
    close("Dialog_HeroDetailInfoUI");
    close("Dialog_HeroListUI");
  }
  static bool isAHeroEquipped() {
    return std::ranges::any_of(GameData::PlayerHeroData::Instance().GetAllValues(),
        [](const auto& hero) { return bool(hero->EquipmentIds[0]); });
  }
  void lineUp() {
    tap("Panel_PlayerMainView/Button_Hall");
    tap("一键上阵");
    waitFor("上阵英雄 2/3");
    tap("回城");
  }

  // Moves a building in a copy of the city's layout, then uses the copy as the layout.
  void moveInAnotherLayout(const char* codeName, ivec2 by) {
    editACopy();
    tapBuilding(codeName);
    const vec2 middle = vec2(placeOf(codeName)) + 1.5f;
    Finger().drag(pixelOf(middle), pixelOf(middle + vec2(by)));
    tap("Panel_EditModel/Button_Save");
    tap("Dialog_MessageUI/Button_OK");
    tap("EditIndexChoose/Button_Set");
    tap("EditIndexChoose/Button_Close");
    waitFor(kLord);
  }
};

TEST_F(FirstEveningTest, NewPlayersProgressRemainsUntilTheNextMorning) {
  start();
  signUp("阿青");
  collect("GoldMine");
  collect("OilWell");
  upgrade("TownHall");
  while (!all("Tree").empty()) clear("Tree");
  build("功能", "工坊", "Work");
  build("资源", "铸币厂", "GoldMine");
  make("木材 ×20", minutes(10));
  make("铁剑", minutes(30));
  recruit();
  equipAHero();
  lineUp();
  const ivec2 before = placeOf("GoldMine"), by(0, -9);
  moveInAnotherLayout("GoldMine", by);
  const int held = gold();
  EXPECT_EQ(held, 3000 + 4800 - 3700 - 4 * 100 - 400 - 400 - 500);

  leave();
  pass(hours(8));
  comeBack();
  EXPECT_EQ(read(kLord), "阿青");
  EXPECT_EQ(levelOf("TownHall"), 2);
  EXPECT_EQ(all("GoldMine").size(), 2u);
  EXPECT_EQ(placeOf("GoldMine"), before + by);
  EXPECT_TRUE(isAHeroEquipped());
  collect("GoldMine");
  waitUntil([&] { return gold() == held + 4800; }, "the gold of eight hours");
}

}  // namespace
}  // namespace Ostra
