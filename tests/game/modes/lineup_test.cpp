#include "../PlayerTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "core/KvEventManager.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/InternalHeroPos.h"
#include "panels/LineupEditor.h"
#include "ui/Screens.h"

namespace Ostra {
namespace {

// The differences between the player's lineups in the arena and in the drill.
struct LineupCase {
  const char *name, *button, *screen, *formation, *chosen;
  BattleLineupType lineup;
  const char* savedLineup;  // name of this lineup in the service's data
};
constexpr LineupCase kLineupCases[] = {
    {"Arena", "Button_Arena", "Panel_Arena", "ArenaLineup", "ArenaHeroCtrl.OnSelectBattleCard", BattleLineupType::Arena,
        "arenaDefenseLineup"},
    {"Drill", "Button_Drill", "Panel_Performing", "DrillLineup", "PerformingHeroCtrl.OnSelectBattleCard",
        BattleLineupType::Performing, "drillLineup"},
};

class LineupTest : public PlayerTest, public testing::WithParamInterface<LineupCase> {
protected:
  static constexpr int64_t kHeroes = 9;

  LineupTest() {
    const JsonObject heroes = tavern({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu",
        "Her_zhuifeng", "Her_hanshuang", "Her_xiaoman", "Her_moyan"});
    local().player("ann", writeJson(JsonObject{{"level", 9}, {"exp", 5000}, {"instances", JsonArray{heroes}},
                              {"attackLineup", {{"lineupHeros", JsonArray()}, {"spells", JsonArray()}}}}));
  }

  void enter() {
    enterCity();
    tap("Panel_PlayerMainView/Button_Map");
    tap(std::string("Panel_WorldMap/") + GetParam().button);
    waitFor(std::string(GetParam().screen) + "/Text_Place");
    waitUntil([] { return bool(formation().HeroPos[0]->OnClick); }, "the slots of the lineup");
    rest();
  }

  static LineupEditor& formation() { return *findObject(GetParam().formation)->component<LineupEditor>(); }
  static vec2 pixelOf(size_t place) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(formation().HeroPos.at(place)->Middle()));
  }
  void rest() {  // waits until the next tap is accepted
    step(20);
  }

  static int32_t shownMight() {  // returns the sum of the combat power above the heroes
    int32_t sum = 0;
    for (const Ref<InternalHeroPos>& place : formation().HeroPos)
      if (place->heroModel)
        sum += std::stoi(
            Panel_BloodControllerScript::Instance()->GetBloodUIByObj(place->heroModel->object())->Text_FightNum->text);
    return sum;
  }

  using Lineup = std::map<int32_t, int64_t>;  // hero ids by lineup slot, from 1
  static Lineup shownLineup() {
    Lineup heroes;
    for (const Ref<InternalHeroPos>& place : formation().HeroPos)
      if (place->hero) heroes[place->index + 1] = place->heroBuildData->AssociateHeroKey;
    return heroes;
  }
  static Lineup clientLineup() {
    Lineup heroes;
    for (const GameData::LineupHero& place : *GameData::LineupData::Instance().GetLineupHeroList(GetParam().lineup))
      heroes[place.attackIndex] = place.heroId;
    return heroes;
  }
  Lineup savedLineup() {
    Lineup heroes;
    const JsonObject city = local().city("ann");
    for (const Json& place : city.at(GetParam().savedLineup).at("lineupHeros").as_array())
      heroes[place.at("attackIndex").to_number<int32_t>()] = place.at("heroId").to_number<int64_t>();
    return heroes;
  }
};

TEST_P(LineupTest, RandomLineupChangesNeverLoseOrDuplicateAHero) {
  const LineupCase& field = GetParam();
  enter();
  tap(std::string(field.screen) + "/Button_LineUp");
  const size_t places = formation().HeroPos.size(), standing = clientLineup().size();
  ASSERT_GT(standing, 2u);
  if (field.lineup == BattleLineupType::Performing) {  // the arena shows no combat power above the heroes
    EXPECT_EQ(shownMight(), LineupHelper::GetLineupBattleValue(field.lineup));
  }

  Random chance(1);
  for (int move = 0; move < 200; ++move) {
    // If `to` equals `places`, the hero is dropped beside the slots and returns to its own.
    const auto from = static_cast<size_t>(chance.whole(0, static_cast<int32_t>(places))),
               to = static_cast<size_t>(chance.whole(0, static_cast<int32_t>(places) + 1));
    if (move % 10 == 9) {  // chooses a hero for the slot that was used last
      KvEventManager::Inst().CallEvent(field.chosen, {static_cast<int64_t>(chance.whole(1, kHeroes + 1))});
    } else if (formation().HeroPos[from]->hero && from != to) {
      Finger().drag(pixelOf(from), to < places ? pixelOf(to) : vec2(20, 600));
    }
    rest();
    ASSERT_EQ(shownLineup(), clientLineup()) << "move " << move;
    ASSERT_GE(clientLineup().size(), standing) << "move " << move;
    std::set<int64_t> each;
    for (const auto& [place, hero] : clientLineup()) each.insert(hero);
    ASSERT_EQ(each.size(), clientLineup().size()) << "move " << move;
  }
  waitUntil([&] { return savedLineup() == clientLineup(); }, "the service to have the same lineup");
}

INSTANTIATE_TEST_SUITE_P(
    , LineupTest, testing::ValuesIn(kLineupCases), [](const auto& field) { return std::string(field.param.name); });

// The window loses the focus during a drag, or another finger touches the screen.
TEST_P(LineupTest, InterruptedDragDoesntMoveTheHero) {
  enter();
  tap(std::string(GetParam().screen) + "/Button_LineUp");
  rest();
  const Lineup before = clientLineup();
  Finger finger, thumb(1);
  for (const bool isFocusLost : {true, false}) {
    finger.press(pixelOf(0));
    finger.moveTo(pixelOf(1));
    if (isFocusLost) {
      service<Input>().touches.clear();
    } else {
      thumb.press(pixelOf(2));
      finger.release();
      thumb.release();
    }
    rest();
    EXPECT_EQ(clientLineup(), before) << isFocusLost;
    EXPECT_EQ(shownLineup(), before) << isFocusLost;
  }
  finger.drag(pixelOf(0), pixelOf(1));
  rest();
  EXPECT_NE(clientLineup(), before);
}

// A tap on an empty slot opens a list of heroes. A tap on a hero opens its details.
TEST_P(LineupTest, TapOnASlotOffersHeroesOrShowsDetails) {
  const LineupCase& field = GetParam();
  enter();
  const bool isArena = field.lineup == BattleLineupType::Arena;
  const std::string offers = isArena ? "Panel_Shop/Box/List_Offers" : "Dialog_HeroListUI/Box/List_Things";
  waitUntil(
      [&] {  // taps the slot until the list opens, because the camera may still be moving
        if (sees(offers)) return true;
        Finger().click(pixelOf(2));
        rest();
        return false;
      },
      offers);
  tapFirst(offers, isArena ? "Button_Take" : "Button_Card");
  rest();
  ASSERT_EQ(shownLineup().size(), 1u);
  EXPECT_EQ(shownLineup().begin()->first, 3);
  Finger().click(pixelOf(2));
  waitFor("Dialog_HeroDetailInfoUI/Button_Change");
  rest();
  // The drill needs a full lineup, so no hero can be removed.
  EXPECT_EQ(sees("Dialog_HeroDetailInfoUI/Button_Down"), isArena);
  if (!isArena) return;
  tap("Dialog_HeroDetailInfoUI/Button_Down");
  rest();
  EXPECT_TRUE(shownLineup().empty());
  waitUntil([&] { return savedLineup().empty(); }, "the service to get the change");
}

TEST_P(LineupTest, ChangeButtonReplacesTheShownHero) {
  const bool isArena = GetParam().lineup == BattleLineupType::Arena;
  enter();
  tap(std::string(GetParam().screen) + "/Button_LineUp");
  rest();
  const Lineup before = clientLineup();
  Finger().click(pixelOf(0));
  tap("Dialog_HeroDetailInfoUI/Button_Next");
  const std::string shown = read("Dialog_HeroDetailInfoUI/Text_Title");
  tap("Dialog_HeroDetailInfoUI/Button_Change");
  if (isArena)
    tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
  else
    tapFirst("Dialog_HeroListUI/Box/List_Things", "Button_Card");
  waitUntil([&] { return clientLineup() != before; }, "another lineup");
  const Lineup after = clientLineup();
  for (const auto& [place, hero] : before) {
    const std::string name = textOf(GameData::PlayerHeroData::Instance().GetDataByKey(hero)->NameTextID);
    EXPECT_EQ(after.at(place) == hero, name != shown) << place;
  }
}

}  // namespace
}  // namespace Ostra
