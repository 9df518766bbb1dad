#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "ground/Ground.h"
#include "layout/Layouts.h"

namespace Ostra {
namespace {

class LayoutEditor : public PlayerTest {
protected:
  static ivec2 placeOf(const char* codeName) {
    const BuildingData& building = *buildingOf(codeName)->data;
    return {building.PosX, building.PosY};
  }

  // From the tray to where its middle will be that of a building of 3 x 3 cells.
  void pullOutTo(ivec2 cell) {
    frames(3);
    const vec3 middle = ground().MapCenter->transform.position() + vec3(cell.x + 1.5f, 0, cell.y + 1.5f);
    Finger().drag(
        Finger::middleOf("Content/BuildingItem"), vec2(CameraMove::Instance()->GetCamera()->worldToScreen(middle)));
    frames(3);
  }
};

// He copies the city's layout, moves a building in the copy, and lets the city stand so. What he doesn't save is lost.
TEST_F(LayoutEditor, AFingerMakesALayoutAndTheCityStandsSo) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const ivec2 before = placeOf("GoldMine"), after = before - ivec2(0, 9);
  tap("Panel_PlayerMainView/Button_Layout");
  tap("EditIndexChoose/Button_Copy");
  tap("Slot_2/Button_Paste");
  tap("确定");
  tap("Slot_2/Button_Choose");
  tap("EditIndexChoose/Button_Edit");

  tapBuilding("GoldMine");
  tap("收回");
  EXPECT_EQ(read("Content/Text_Num"), "x1");
  EXPECT_FALSE(sees("Panel_EditModel/Button_Save"));
  const Ref<Object> earth = findObject("MapCenter");
  earth->setActive(false);  // a finger may be where there is no ground
  pullOutTo(after);
  EXPECT_EQ(read("Content/Text_Num"), "x1");
  earth->setActive(true);
  pullOutTo(after);
  EXPECT_FALSE(sees("Content/Text_Num"));
  tap("Panel_EditModel/Button_Save");
  tap("确定");
  tap("EditIndexChoose/Button_Set");

  tap("EditIndexChoose/Button_Edit");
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

}  // namespace
}  // namespace Ostra
