#include "../PlayerTest.h"
#include "Finger.h"
#include "buildings/MapRawData.h"
#include "ground/Ground.h"
#include "town/BuildingBuilder.h"
#include "ui/widgets/DragOut.h"

namespace Ostra {
namespace {

class Placing : public PlayerTest {
protected:
  static Ref<BuildingInfo> selected() { return BuildingBuilder::Instance()->GetSelectBuilding(); }
  static Ref<Object> firstThatCanBeDragged() {
    const Ref<Object> list = findObject("List_Offers");
    const Ref<DragOut> card = list ? list->componentBelow<DragOut>(Search::Active) : nullptr;
    return card ? Ref<Object>(card->object()) : Ref<Object>();
  }
};

TEST_F(Placing, ACardThatIsDraggedOutOfTheShopFollowsTheFinger) {
  enterCity();
  tap("Panel_PlayerMainView/Button_Build");
  const vec2 card = aim(&firstThatCanBeDragged, "a card to drag");
  Finger finger;
  finger.press(card);
  for (int i = 0; i < 4; ++i) finger.moveBy({0, 12});  // scrolls the list
  EXPECT_FALSE(selected());
  for (int i = 0; i < 8; ++i) finger.moveBy({-30, 0});
  step(2);
  ASSERT_TRUE(selected());
  const std::string first = selected()->gridInfo->key();
  for (int i = 0; i < 8; ++i) finger.moveBy({50, 0});
  step(2);
  EXPECT_NE(selected()->gridInfo->key(), first);
  EXPECT_FALSE(sees("Panel_Shop"));
  finger.release();
  step(2);
  ASSERT_TRUE(selected());  // it waits for his yes
  EXPECT_TRUE(selected()->data->IsCreate);
  savePicture(dataFolder() / "dragged.png");
  tap("Panel_BuildMessage/Button_Cancel");
  EXPECT_FALSE(selected());
}

}  // namespace
}  // namespace Ostra
