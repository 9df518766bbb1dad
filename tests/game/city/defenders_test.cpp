#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "ground/Ground.h"
#include "heroes/PlayerHeroData.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "units/BaseObject.h"

namespace Ostra {

// Heroes that defend the city stand on altars. The player moves the altars like buildings.
class Defenders : public PlayerTest {
protected:
  static std::vector<std::shared_ptr<HeroData>> defenders() {
    std::vector<std::shared_ptr<HeroData>> found;
    for (const auto& hero : GameData::PlayerHeroData::Instance().GetAllValues())
      if (hero->IsDefending()) found.push_back(hero);
    return found;
  }
  static ivec2 placeOf(const HeroData& hero) { return {hero.PosX, hero.PosY}; }
  static Ref<BuildingInfo> altarOf(const HeroData& hero) {
    return BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(hero.GUID));
  }
  static vec2 middleOf(ivec2 cell) { return pixelOf(vec2(cell) + 0.5f); }

  void takeFromShop() { tapFirst("Panel_Shop/Box/List_Offers", "Button_Take"); }  // first hero that doesn't defend yet
  void addDefender() {
    const size_t before = defenders().size();
    tap("Panel_PlayerMainView/Button_Build");
    tap("守将");
    takeFromShop();
    confirmPlacement();
    waitUntil([&] { return defenders().size() == before + 1; }, "another defender");
  }
  void tapAltar(const HeroData& hero) {
    waitUntil(
        [&] {
          if (BuildingBuilder::Instance()->GetSelectBuilding() == altarOf(hero)) return true;
          Finger().click(middleOf(placeOf(hero)));
          return false;
        },
        "the altar to be selected");
  }
  void drag(const HeroData& hero, ivec2 to) {
    tapAltar(hero);
    Finger().drag(middleOf(placeOf(hero)), middleOf(to));
    frames(3);
  }
};

TEST_F(Defenders, DefendersArePlacedReplacedMovedAndRemoved) {
  enterCity();
  recruit();
  addDefender();
  const auto first = defenders().at(0);
  const ivec2 posted = placeOf(*first);
  tapAltar(*first);
  tap("换将");
  takeFromShop();
  waitUntil([&] { return !first->IsDefending(); }, "the new hero to replace the old one");
  const auto second = defenders().at(0);
  EXPECT_EQ(placeOf(*second), posted);
  EXPECT_FALSE(altarOf(*first));

  addDefender();
  const ivec2 place = placeOf(*second), free(14, 30);
  drag(*first, free);
  EXPECT_EQ(placeOf(*first), free);
  drag(*first, place);
  EXPECT_EQ(placeOf(*first), place);
  EXPECT_EQ(placeOf(*second), free);
  for (const auto& hero : {first, second}) {
    const Ref<BuildingInfo> altar = altarOf(*hero);
    EXPECT_EQ(ivec2(altar->A, altar->B), placeOf(*hero));
    EXPECT_EQ(ground().GridArray(hero->PosX, hero->PosY).buildInfo, altar);
    EXPECT_EQ(altar->AssociateHero->HeroData, hero);
  }

  tapAltar(*second);
  tap("休息");
  waitUntil([&] { return !second->IsDefending(); }, "the hero to leave the defence");
  EXPECT_FALSE(altarOf(*second));
  EXPECT_FALSE(ground().GridArray(free.x, free.y).isBuild);

  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  frames(5);
  ASSERT_EQ(defenders().size(), 1u);
  const auto back = defenders()[0];
  EXPECT_EQ(back->GUID, first->GUID);
  EXPECT_EQ(placeOf(*back), place);
  ASSERT_TRUE(altarOf(*back));
  EXPECT_TRUE(altarOf(*back)->AssociateHero);
}

}  // namespace Ostra
