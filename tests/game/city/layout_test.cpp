#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "layout/Layouts.h"

namespace Ostra {
namespace {

constexpr const char* kTakeBack = "BottomButtonGroup/shouhui";  // the list of buildings may cover its text

class LayoutEditor : public PlayerTest {
protected:
  static ivec2 placeOf(const char* codeName) {
    const BuildingData& building = *buildingOf(codeName)->data;
    return {building.PosX, building.PosY};
  }

  // `cell`: the first cell of a building of 3 x 3 cells.
  static vec2 middleOf(ivec2 cell) { return pixelOf(vec2(cell) + 1.5f); }

  void pullOutTo(ivec2 cell) {  // drags the first building of the tray to the cell
    frames(3);
    Finger().drag(Finger::middleOf("Content/BuildingItem"), middleOf(cell));
    frames(3);
  }
};

// The player copies the city's layout, moves a building in the copy and applies it. Unsaved changes of the layout in
// use are lost.
TEST_F(LayoutEditor, EditedLayoutIsAppliedToTheCity) {
  enterCity();
  const ivec2 before = placeOf("GoldMine"), after = before - ivec2(0, 9);
  editACopy();

  tapBuilding("GoldMine");
  tap(kTakeBack);
  EXPECT_EQ(read("Content/Text_Num"), "x1");
  EXPECT_FALSE(sees("Panel_EditModel/Button_Save"));
  const Ref<Object> earth = findObject("MapCenter");
  earth->setActive(false);  // as if the player released the building where there is no ground
  pullOutTo(after);
  EXPECT_EQ(read("Content/Text_Num"), "x1");
  earth->setActive(true);
  pullOutTo(after);
  EXPECT_FALSE(sees("Content/Text_Num"));
  tap("Panel_EditModel/Button_Save");
  tap("Dialog_MessageUI/Button_OK");
  tap("EditIndexChoose/Button_Set");

  tap("EditIndexChoose/Button_Edit");
  tapBuilding("GoldMine");
  tap(kTakeBack);
  tap("Content/Text_Num");
  EXPECT_TRUE(sees("Content/Text_Num")) << "a tap doesn't place the building";
  pullOutTo(before);
  tap("Panel_EditModel/Button_Save");
  EXPECT_EQ(message(),
      "城市布局: 建筑都放好了。保存这个布局吗？\n选“取消”就不保存。如果城市正在使用它，改动会丢失。 [取消] [确定]");
  tap("Dialog_MessageUI/Button_Cancel");
  tap("EditIndexChoose/Button_Edit");
  EXPECT_FALSE(sees("Content/Text_Num"));
  tap("全部收回");
  EXPECT_TRUE(sees("Content/Text_Num"));
  tap("Panel_EditModel/Button_Cancel");
  tap("确定");
  tap("EditIndexChoose/Button_Close");
  waitFor(kLord);
  EXPECT_EQ(placeOf("GoldMine"), after);

  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(placeOf("GoldMine"), after);
  EXPECT_EQ(Layouts::InUse(), 1);
}

TEST_F(LayoutEditor, SelectedLayoutIsCopiedToAnotherSlot) {
  enterCity();
  tap("Panel_PlayerMainView/Button_Layout");
  tap("EditIndexChoose/Button_Copy");
  tap("Slot_2/Button_Choose");
  tap("Slot_3/Button_Paste");
  waitFor("粘贴到布局3吗？如果那里已有布局，会被覆盖。");
  tap("确定");
  waitUntil([] { return Layouts::Saved(2).has_value(); }, "the copy");
}

// The preview of a layout shows unsaved changes. They must be saved before the layout is applied. Meanwhile the player
// has sold a decoration that the changed layout contains.
TEST_F(LayoutEditor, ApplyingALayoutAsksWhetherToSaveChanges) {
  enterCity(R"({"instances": [{"codename": "Fountain", "instanceId": 10200, "pos": {"x": 24, "y": 10}}]})");
  const ivec2 before = placeOf("GoldMine"), after = before - ivec2(0, 9);
  const auto savedPlace = [] { return Layouts::PositionIn(*Layouts::Saved(1), *buildingOf("GoldMine")->data); };
  editACopy();
  tapBuilding("GoldMine");
  tap(kTakeBack);
  pullOutTo(after);
  tap("Panel_EditModel/Button_Save");
  tap("Dialog_MessageUI/Button_Cancel");
  EXPECT_EQ(savedPlace(), before);
  tap("EditIndexChoose/Button_Close");
  waitFor(kLord);
  tapBuilding("Fountain");
  const Ref<BuildingInfo> fountain = buildingOf("Fountain");
  tap("出售");
  tap("Dialog_IconMessageUI/Button_OK");
  waitUntil([&] { return !fountain; }, "the fountain to be sold");
  close("Panel_GetItem");

  tap("Panel_PlayerMainView/Button_Layout");
  tap("Slot_2/Button_Choose");
  tap("EditIndexChoose/Button_Set");
  tap("取消");
  EXPECT_EQ(Layouts::InUse(), 0);
  EXPECT_TRUE(Layouts::HasChanges(1));
  tap("EditIndexChoose/Button_Set");
  tap("保存并使用");
  waitUntil([] { return Layouts::InUse() == 1; }, "the layout to be in use");
  EXPECT_EQ(savedPlace(), after);
  tap("EditIndexChoose/Button_Set");  // all changes are saved now
  waitFor("布局已经生效，回到城里就能看到。");
}

TEST_F(LayoutEditor, SavedLayoutCanBeUsedDespiteUnfinishedChanges) {
  enterCity();
  editACopy();
  tapBuilding("GoldMine");
  tap(kTakeBack);
  tap("Panel_EditModel/Button_DelaySave");
  tap("EditIndexChoose/Button_Set");
  EXPECT_EQ(message(), "城市布局: 没有保存的改动会丢失。是否放弃？ [取消] [确定]");
  tap("确定");
  waitFor("布局已经生效，回到城里就能看到。");
}

// In this layout the vault is outside the city, a hero has no position, and one building no longer exists.
TEST_F(LayoutEditor, OutdatedLayoutIsRefusedWithAMessage) {
  enterCity(R"({
    "defenseLineup1": {"lineupHeros": [{"heroId": 1000000, "pos": {"x": 12, "y": 22}}], "spells": []},
    "buildingLineUp": {"1": [
      {"instanceId": 10000, "x": 20, "y": 20}, {"instanceId": 10002, "x": 20, "y": 26},
      {"instanceId": 10003, "x": 99, "y": 20}, {"instanceId": 10004, "x": 26, "y": 20},
      {"instanceId": 10005, "x": 15, "y": 25}, {"instanceId": 10006, "x": 26, "y": 25}, {"instanceId": 77, "x": 9, "y": 9}]}
  })");
  tap("Panel_PlayerMainView/Button_Layout");
  tap("Slot_2/Button_Choose");
  tap("EditIndexChoose/Button_Set");
  waitFor("有建筑或守将放不下，或者还没有位置。请先编辑这个布局。");
  EXPECT_EQ(Layouts::InUse(), 0);

  tap("EditIndexChoose/Button_Edit");
  EXPECT_TRUE(sees("国库"));
  EXPECT_TRUE(sees("云雀"));
  EXPECT_FALSE(sees("城主府"));
  const vec2 nextSlot(108, 0);
  Finger().drag(Finger::middleOf("Content/BuildingItem") + nextSlot, middleOf({26, 12}));
  frames(3);
  EXPECT_FALSE(sees("云雀")) << "the hero is in the city again";
  tap("批量收回");
  Finger().click(middleOf(placeOf("TownHall")));
  waitFor("城主府");
}

}  // namespace
}  // namespace Ostra
