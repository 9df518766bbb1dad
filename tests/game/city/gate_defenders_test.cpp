#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "ground/GameSceneHelper.h"
#include "heroes/PlayerHeroData.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "units/BaseObject.h"

namespace Ostra {

// Heroes can also defend the city from a position before its gate.
class GateDefenders : public PlayerTest {
protected:
  static std::shared_ptr<HeroData> defender() {
    for (const auto& hero : GameData::PlayerHeroData::Instance().GetAllValues())
      if (hero->IsDefending()) return hero;
    return nullptr;
  }
  // Returns the city of a player with up to three heroes, which defend at these cells.
  static std::string cityDefendedAt(std::initializer_list<ivec2> cells) {
    JsonObject heroes = tavern({"Her_yunque", "Her_tiechui", "Her_liehuo"});
    JsonArray& all = heroes["heros"].as_array();
    JsonArray defenders;
    for (const ivec2 cell : cells) {
      all[defenders.size()].as_object()["defense1Status"] = 1;
      defenders.push_back({{"heroId", defenders.size() + 1}, {"pos", {{"x", cell.x}, {"y", cell.y}}}});
    }
    return writeJson(JsonObject{{"instances", JsonArray{heroes}},
        {"defenseLineup1", JsonObject{{"lineupHeros", defenders}, {"spells", JsonArray()}}}});
  }
  static int64_t defenders() {
    return std::ranges::count_if(
        GameData::PlayerHeroData::Instance().GetAllValues(), [](const auto& hero) { return hero->IsDefending(); });
  }
  static Ref<BuildingInfo> altarOf(const HeroData& hero) {
    return BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(hero.GUID));
  }
  static Ref<BuildingInfo> altar() { return altarOf(*defender()); }
  static vec3 placeBeforeGate() { return GameSceneHelper::Instance()->GetGateHeroPointPos(2); }
  static vec3 cornerOf(ivec2 cell) { return ground().MapCenter->transform.position() + vec3(cell.x, 0, cell.y); }

  static vec2 pixelIn(vec3 corner) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(corner + vec3(0.5f, 0, 0.5f)));
  }
  void pullGateIntoSight() {
    constexpr vec2 kMiddle(568, 320), kFar(300, 100);
    waitUntil(
        [&] {
          const vec2 way = kMiddle - pixelIn(placeBeforeGate());
          const bool isThere = std::abs(way.x) < kFar.x && std::abs(way.y) < kFar.y;
          if (!isThere) Finger().drag(kMiddle, kMiddle + glm::clamp(way, -kFar, kFar));
          return isThere;
        },
        "the place before the gate to be in sight");
  }
  void takeFirst() {
    tap("Panel_PlayerMainView/Button_Build");
    tap("守将");
    tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
  }
  void drag(vec3 from, vec3 to) {
    waitUntil(
        [&] {
          if (BuildingBuilder::Instance()->GetSelectBuilding()) return true;
          Finger().click(pixelIn(from));
          return false;
        },
        "the altar to be selected");
    Finger().drag(pixelIn(from), pixelIn(to));
    frames(3);
  }
  void saveLayout() {
    tap("Panel_EditModel/Button_Save");
    tap("Dialog_MessageUI/Button_OK");
  }
  void useLayout() {
    tap("EditIndexChoose/Button_Set");
    waitFor("布局已经生效，回到城里就能看到。");
  }
};

TEST_F(GateDefenders, GateDefendersRemainAfterALogin) {
  enterCity();
  recruit();
  pullGateIntoSight();
  takeFirst();
  drag(BuildingBuilder::Instance()->GetSelectBuilding()->transform().position(), placeBeforeGate());
  confirmPlacement();
  waitUntil([] { return bool(defender()); }, "a hero to defend the city");

  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  frames(30);
  ASSERT_TRUE(defender() && altar() && altar()->AssociateHero);
  EXPECT_EQ(altar()->transform().position(), placeBeforeGate());
  EXPECT_LT(glm::distance(altar()->AssociateHero->transform().position(), placeBeforeGate()), 1);

  const ivec2 inside(8, 19);
  pullGateIntoSight();
  drag(placeBeforeGate(), cornerOf(inside));
  EXPECT_EQ(ivec2(defender()->PosX, defender()->PosY), inside);
  drag(cornerOf(inside), placeBeforeGate());  // refused: a hero that stands inside the city returns to its position
  EXPECT_EQ(ivec2(defender()->PosX, defender()->PosY), inside);
  EXPECT_EQ(ivec2(altar()->A, altar()->B), inside);
}

// A town hall of level 1 allows three defenders, two of them inside the city.
TEST_F(GateDefenders, GateDefendersSwapWithDefendersInside) {
  enterCity(writeJson(JsonObject{{"instances", JsonArray{tavern({"Her_yunque", "Her_tiechui", "Her_liehuo"})}}}));
  pullGateIntoSight();
  takeFirst();
  drag(BuildingBuilder::Instance()->GetSelectBuilding()->transform().position(), placeBeforeGate());
  confirmPlacement();
  waitUntil([] { return bool(defender()); }, "a hero before the gate");
  const std::shared_ptr<HeroData> guard = defender();
  for (int inside = 1; inside <= 2; ++inside) {
    takeFirst();
    drag(BuildingBuilder::Instance()->GetSelectBuilding()->transform().position(), cornerOf({8, 12 + 5 * inside}));
    confirmPlacement();
    waitUntil([&] { return defenders() == inside + 1; }, "another defender inside the city");
  }

  const ivec2 place(guard->PosX, guard->PosY), free(8, 27), taken(8, 22);
  pullGateIntoSight();
  drag(placeBeforeGate(), cornerOf(free));
  EXPECT_EQ(ivec2(guard->PosX, guard->PosY), place) << "the city has no room for another defender";
  Finger().click(pixelIn(cornerOf({14, 27})));
  frames(30);
  EXPECT_EQ(altarOf(*guard)->transform().position(), placeBeforeGate());

  const std::shared_ptr<HeroData> other = PlayerInfo::Instance().GetCityHeroIdByPos(taken.x, taken.y);
  ASSERT_TRUE(other);
  drag(placeBeforeGate(), cornerOf(taken));
  frames(30);
  EXPECT_EQ(ivec2(guard->PosX, guard->PosY), taken);
  EXPECT_EQ(altarOf(*other)->transform().position(), placeBeforeGate());
  EXPECT_TRUE(altarOf(*other)->AssociateHero->isOutCity);
  EXPECT_LT(glm::distance(altarOf(*other)->AssociateHero->transform().position(), placeBeforeGate()), 1);
  EXPECT_EQ(ground().GridArray(taken.x, taken.y).buildInfo, altarOf(*guard));
}

// The gate's passage belongs to the city's ground, but a hero in it defends from the nearest free position before the
// gate.
TEST_F(GateDefenders, HeroInThePassageMovesBeforeTheGate) {
  enterCity(writeJson(JsonObject{{"instances", JsonArray{tavern({"Her_yunque", "Her_tiechui"})}}}));
  pullGateIntoSight();
  for (const auto& [passage, nearest] : {std::pair(ivec2(0, 22), 1), {ivec2(0, 25), 3}}) {
    takeFirst();
    const Ref<BuildingInfo> made = BuildingBuilder::Instance()->GetSelectBuilding();
    drag(made->transform().position(), cornerOf(passage));
    confirmPlacement();
    waitUntil([&] { return made->data->AssocHeroData->IsDefending(); }, "the hero to defend the city");
    EXPECT_EQ(made->transform().position(), GameSceneHelper::Instance()->GetGateHeroPointPos(nearest));
    EXPECT_TRUE(made->AssociateHero->isOutCity);
  }
  EXPECT_EQ(defenders(), 2);
}

TEST_F(GateDefenders, LayoutMovesADefenderThroughTheGateAndBack) {
  const ivec2 inside(8, 19);
  const auto firstIcon = [] { return findObject("BuildIconList")->child(0)->transform.localPosition(); };
  const auto goHome = [this] {
    tap("EditIndexChoose/Button_Close");
    waitFor(kLord);
    frames(30);
  };
  enterCity(cityDefendedAt({inside}));
  editACopy();
  pullGateIntoSight();
  drag(cornerOf(inside), placeBeforeGate());
  EXPECT_EQ(altar()->transform().position(), placeBeforeGate());
  saveLayout();
  const vec3 icon = firstIcon();
  useLayout();
  goHome();
  EXPECT_EQ(altar()->transform().position(), placeBeforeGate());

  tap("Panel_PlayerMainView/Button_Layout");
  waitFor("EditIndexChoose/Button_Edit");
  EXPECT_LT(glm::distance(firstIcon(), icon), 1) << "the player's camera in the editor doesn't change the small maps";
  tap("EditIndexChoose/Button_Edit");
  pullGateIntoSight();
  drag(placeBeforeGate(), cornerOf(inside));
  saveLayout();
  goHome();
  EXPECT_EQ(ivec2(altar()->data->PosX, altar()->data->PosY), inside);
}

// Otherwise, the service would refuse the layout, and the player would lose it.
TEST_F(GateDefenders, LayoutHasNoMoreDefendersInsideThanTheCity) {
  const ivec2 inside(8, 17), free(8, 27);
  enterCity(cityDefendedAt({inside, {8, 22}, {-1, 22}}));
  editACopy();
  pullGateIntoSight();
  const Ref<BuildingInfo> guard = altarOf(*GameData::PlayerHeroData::Instance().GetDataByKey(3));
  const vec3 place = guard->transform().position();
  drag(place, cornerOf(free));
  EXPECT_TRUE(sees("城内的守将已经满员，其余守将安排在城门前。"));
  Finger().click(pixelIn(cornerOf({14, 27})));  // ends the selection
  frames(30);
  EXPECT_EQ(guard->transform().position(), place);

  drag(cornerOf(inside), placeBeforeGate());  // makes room for the guard
  drag(place, cornerOf(free));
  saveLayout();
  useLayout();
  EXPECT_EQ(ivec2(guard->data->PosX, guard->data->PosY), free);
}

}  // namespace Ostra
