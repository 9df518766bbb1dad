#include "../PlayerTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "core/KvEventManager.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/HeroFormation.h"
#include "panels/InternalHeroPos.h"
#include "ui/Screens.h"

namespace Ostra {
namespace {

// The player's lineup in the arena or in the drill.
struct LineupCase {
  const char *name, *button, *screen, *formation, *chosen;
  BattleLineupType lineup;
  const char* kept;  // name of the lineup in the service's data
};
constexpr LineupCase kFields[] = {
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
    waitUntil([] { return bool(formation().HeroPos[0]->OnClick); }, "the places");
    rest();
  }

  static HeroFormation& formation() { return *findObject(GetParam().formation)->component<HeroFormation>(); }
  static vec2 pixelOf(size_t place) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(formation().HeroPos.at(place)->Middle()));
  }
  void rest() {  // waits until the next touch is accepted
    step(20);
  }

  static int32_t shownMight() {  // the sum of the numbers over the heroes
    int32_t sum = 0;
    for (const Ref<InternalHeroPos>& place : formation().HeroPos)
      if (place->heroModel)
        sum += std::stoi(
            Panel_BloodControllerScript::Instance()->GetBloodUIByObj(place->heroModel->object())->Text_FightNum->text);
    return sum;
  }

  // The heroes on their places: seen() on the screen, held() in the client's data, kept() in the service's data.
  using Standing = std::map<int32_t, int64_t>;  // hero ids by lineup slot, from 1
  static Standing seen() {
    Standing heroes;
    for (const Ref<InternalHeroPos>& place : formation().HeroPos)
      if (place->hero) heroes[place->index + 1] = place->heroBuildData->AssociateHeroKey;
    return heroes;
  }
  static Standing held() {
    Standing heroes;
    for (const GameData::LineupHero& place : *GameData::LineupData::Instance().GetLineupHeroList(GetParam().lineup))
      heroes[place.attackIndex] = place.heroId;
    return heroes;
  }
  Standing kept() {
    Standing heroes;
    const JsonObject city = local().city("ann");
    for (const Json& place : city.at(GetParam().kept).at("lineupHeros").as_array())
      heroes[place.at("attackIndex").to_number<int32_t>()] = place.at("heroId").to_number<int64_t>();
    return heroes;
  }
};

TEST_P(LineupTest, LineupNeverLosesOrRepeatsAHero) {
  const LineupCase& field = GetParam();
  enter();
  tap(std::string(field.screen) + "/Button_LineUp");
  const size_t places = formation().HeroPos.size(), standing = held().size();
  ASSERT_GT(standing, 2u);
  if (field.lineup == BattleLineupType::Performing) {  // the drill counts bonds between heroes
    EXPECT_EQ(shownMight(), LineupHelper::GetLineupBattleValue(field.lineup));
  }

  Random chance(1);
  for (int move = 0; move < 200; ++move) {
    const auto from = static_cast<size_t>(chance.whole(0, static_cast<int32_t>(places) - 1)),
               to = static_cast<size_t>(chance.whole(0, static_cast<int32_t>(places)));  // `places`: outside
    if (move % 10 == 9) {  // chooses a hero for the place that was used last
      KvEventManager::Inst().CallEvent(field.chosen, {static_cast<int64_t>(chance.whole(1, kHeroes))});
    } else if (formation().HeroPos[from]->hero && from != to) {
      Finger().drag(pixelOf(from), to < places ? pixelOf(to) : vec2(20, 600));
    }
    rest();
    ASSERT_EQ(seen(), held()) << "move " << move;
    ASSERT_GE(held().size(), standing) << "move " << move;
    std::set<int64_t> each;
    for (const auto& [place, hero] : held()) each.insert(hero);
    ASSERT_EQ(each.size(), held().size()) << "move " << move;
  }
  waitUntil([&] { return kept() == held(); }, "the service to have the same lineup");
}

INSTANTIATE_TEST_SUITE_P(
    , LineupTest, testing::ValuesIn(kFields), [](const auto& field) { return std::string(field.param.name); });

// A tap on a free place offers heroes. A tap on a hero opens its details.
TEST_P(LineupTest, TapOffersHeroesOrShowsDetails) {
  const LineupCase& field = GetParam();
  enter();
  const bool isArena = field.lineup == BattleLineupType::Arena;
  const std::string offers = isArena ? "Panel_Shop/Box/List_Offers" : "Dialog_HeroListUI/Box/List_Things";
  waitUntil(
      [&] {  // the view may still be moving
        if (sees(offers)) return true;
        Finger().click(pixelOf(2));
        rest();
        return false;
      },
      offers);
  tapFirst(offers, isArena ? "Button_Take" : "Button_Card");
  rest();
  ASSERT_EQ(seen().size(), 1u);
  EXPECT_EQ(seen().begin()->first, 3);
  Finger().click(pixelOf(2));
  waitFor("Dialog_HeroDetailInfoUI/Button_Change");
  rest();
  EXPECT_EQ(sees("Dialog_HeroDetailInfoUI/Button_Down"), isArena);  // a drill needs all its heroes
  if (!isArena) return;
  tap("Dialog_HeroDetailInfoUI/Button_Down");
  rest();
  EXPECT_TRUE(seen().empty());
  waitUntil([&] { return kept().empty(); }, "the service to get the change");
}

TEST_P(LineupTest, ChangeReplacesTheShownHero) {
  const bool isArena = GetParam().lineup == BattleLineupType::Arena;
  enter();
  tap(std::string(GetParam().screen) + "/Button_LineUp");
  rest();
  const Standing before = held();
  Finger().click(pixelOf(0));
  tap("Dialog_HeroDetailInfoUI/Button_Next");
  const std::string shown = read("Dialog_HeroDetailInfoUI/Text_Title");
  tap("Dialog_HeroDetailInfoUI/Button_Change");
  isArena ? tapFirst("Panel_Shop/Box/List_Offers", "Button_Take")
          : tapFirst("Dialog_HeroListUI/Box/List_Things", "Button_Card");
  waitUntil([&] { return held() != before; }, "another lineup");
  const Standing after = held();
  for (const auto& [place, hero] : before) {
    const std::string name = textOf(GameData::PlayerHeroData::Instance().GetDataByKey(hero)->NameTextID);
    EXPECT_EQ(after.at(place) == hero, name != shown) << place;
  }
}

}  // namespace
}  // namespace Ostra
