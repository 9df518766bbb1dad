#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "ground/Ground.h"
#include "town/BuildingBuilder.h"
#include "ui/widgets/DragOut.h"

namespace Ostra {
namespace {

class Placing : public PlayerTest {
protected:
  static constexpr const char *kBuild = "Panel_PlayerMainView/Button_Build", *kShop = "Panel_Shop";

  static Ref<BuildingInfo> selected() { return BuildingBuilder::Instance()->GetSelectBuilding(); }
  static Ref<Object> firstThatCanBeDragged() {
    const Ref<Object> list = findObject("List_Offers");
    const Ref<DragOut> card = list ? list->componentBelow<DragOut>(Search::Active) : nullptr;
    return card ? Ref<Object>(card->object()) : Ref<Object>();
  }
};

// Another finger rests on the screen, because the player holds the tablet with it.
TEST_F(Placing, CardDraggedOutOfTheShopFollowsTheFinger) {
  enterCity();
  tap(kBuild);
  const vec2 card = aim(&firstThatCanBeDragged, "a card to drag");
  Finger thumb(0), finger(1);
  thumb.press(vec2(5, 300));
  finger.press(card);
  for (int i = 0; i < 4; ++i) finger.moveBy({0, 12});  // scrolls the list instead of dragging the card
  EXPECT_FALSE(selected());
  for (int i = 0; i < 8; ++i) finger.moveBy({-30, 0});
  step(2);
  ASSERT_TRUE(selected());
  const std::string first = selected()->gridInfo->key();
  for (int i = 0; i < 8; ++i) finger.moveBy({30, -15});
  step(2);
  EXPECT_NE(selected()->gridInfo->key(), first);
  EXPECT_FALSE(sees(kShop));
  finger.release();
  thumb.release();
  step(2);
  ASSERT_TRUE(selected());  // the building waits for the player's confirmation
  EXPECT_TRUE(selected()->data->IsCreate);
  tap("Panel_BuildMessage/Button_Cancel");
  EXPECT_FALSE(selected());
}

// The offer is the last one of its page, so the list must be scrolled to it.
TEST_F(Placing, ShopOpensAgainAtTheSameOffer) {
  constexpr const char* kFlowers = "花坛";
  enterCity(R"({"tokens": [{"type": "Tok_2", "num": 90}]})");  // wood
  tap(kBuild);
  tap("装饰");
  frames(10, 0.1);  // waits until the window stands still
  EXPECT_FALSE(buttonOf(kFlowers));
  for (const char* const end : {"Button_OK", "Button_Cancel"}) {
    take(kFlowers);
    tap(std::string("Panel_BuildMessage/") + end);
    waitFor(kShop);
    frames(10, 0.1);
    EXPECT_TRUE(buttonOf(kFlowers)) << end;
  }
  close(kShop);
  EXPECT_TRUE(isInReach(kBuild));
}

// The town hall allows two archer towers, which cost 700 gold each, and three defenders. The player has two heroes.
TEST_F(Placing, ShopStaysClosedWhenNoMoreCanBePlaced) {
  const JsonArray heroes{tavern({"Her_yunque", "Her_tiechui"})};
  for (const auto& [page, gold, most] : {std::tuple{"防御", 9000, 2}, {"防御", 1000, 1}, {"守将", 9000, 2}}) {
    enterCity(writeJson(JsonObject{{"gold", gold}, {"food", 9000}, {"instances", heroes}}));
    tap(kBuild);
    tap(page);
    for (int placed = 1; placed <= most; ++placed) {
      tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
      tap("Panel_BuildMessage/Button_OK");
      waitUntil([this] { return sees(kShop) || isInReach(kBuild); }, "the service's answer");
      ASSERT_EQ(sees(kShop), placed < most) << page << ", " << gold << " gold, placed: " << placed;
    }
  }
}

TEST_F(Placing, MisplacedBuildingMovesBackWhenANewOneIsSelected) {
  enterCity();
  const Ref<BuildingInfo> mine = buildingOf("GoldMine"), hall = buildingOf("TownHall");
  const vec3 place = mine->transform().position();
  tapBuilding("GoldMine");
  Finger().drag(pixelOf(vec2(mine->A, mine->B) + 1.5f), pixelOf(vec2(hall->A, hall->B) + 1.5f));
  step(10);
  EXPECT_NE(mine->transform().position(), place);
  tap(kBuild);
  tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
  waitUntil([&] { return selected() && selected() != mine; }, "another building to place");
  EXPECT_EQ(mine->transform().position(), place);
}

TEST_F(Placing, NewPurchaseReplacesTheUnplacedBuilding) {
  enterCity();
  for (int i = 0; i < 2; ++i) {
    tap(kBuild);
    tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
    waitUntil([this] { return selected() && !sees(kShop); }, "a building to place");
  }
  EXPECT_TRUE(ground().BuildingList.contains(selected()->data->Guid));
}

// The finger can hold a new building between two cells.
TEST_F(Placing, ConfirmedDecorationStandsOnItsCell) {
  enterCity(R"({"tokens": [{"type": "Tok_2", "num": 90}]})");
  frames(100, 0.1);  // waits until the camera stands still
  Finger().click(pixelOf({6.5f, 23.7f}));
  BuildingBuilder::Instance()->CreateBuildingExt("TID_DECORATE_FLOWER", PlayerInfo::Instance().MaxInstanceId() + 1);
  const Ref<BuildingInfo> flowers = selected();
  ASSERT_TRUE(flowers);
  tap("Panel_BuildMessage/Button_OK");
  EXPECT_EQ(flowers->transform().localPosition().x, flowers->data->PosX);
  EXPECT_EQ(flowers->transform().localPosition().z, flowers->data->PosY);
}

}  // namespace
}  // namespace Ostra
