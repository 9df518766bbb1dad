#include "../PlayerTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "canvas/Text.h"
#include "ground/Ground.h"
#include "heroes/PlayerHeroData.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/InternalHeroCtrl.h"
#include "panels/InternalHeroPos.h"
#include "town/PlayerScene.h"
#include "units/BaseObject.h"

namespace Ostra {
namespace {

// A player with four heroes (ids 1 to 4) and slots for three of them in the lineup.
class HallTest : public PlayerTest {
protected:
  HallTest() { local().player("ann", cityOf({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi"})); }

  // Returns a city with these heroes, from level 9 downwards, and an empty lineup.
  static std::string cityOf(std::initializer_list<const char*> names) {
    constexpr int kTavern = 10002;
    JsonArray heroes;
    for (int64_t id = 1; const char* const name : names) {
      heroes.push_back({{"instanceId", id}, {"codeName", name}, {"level", 10 - id}});
      ++id;
    }
    const JsonArray things{{{"instanceId", kTavern}, {"heros", heroes}}};
    const JsonObject nobody{{"lineupHeros", JsonArray()}, {"spells", JsonArray()}};
    return writeJson(JsonObject{{"instances", things}, {"attackLineup", nobody}});
  }

  void enterHall() {
    tap("Panel_PlayerMainView/Button_Hall");
    waitFor("Panel_InternalView");
    rest();
  }

  void rest() { frames(10, 0.1); }

  static InternalHeroPos& place(size_t number) {
    return *findObject("Zhenxing_Internal")->component<InternalHeroCtrl>()->HeroPos.at(number - 1);
  }
  static vec2 pixelOf(size_t number) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(place(number).Middle()));
  }
  void touch(size_t number) {
    Finger().click(pixelOf(number));
    rest();
  }
  void drag(vec2 from, vec2 to) {
    Finger().drag(from, to);
    rest();
  }
  void drag(size_t from, size_t to) { drag(pixelOf(from), pixelOf(to)); }

  // Chooses a hero in the list of heroes that aren't in the lineup.
  void choose(const std::string& hero) {
    waitUntil([&] { return isInReach("Dialog_HeroListUI/Button_Card"); }, "the heroes to choose from");
    rest();
    const std::vector<Ref<Text>> texts = findComponents<Text>();
    const auto name = std::ranges::find(texts, hero, [](const Ref<Text>& text) { return text->text; });
    ASSERT_NE(name, texts.end()) << hero << " can't be chosen";
    Finger().click(Finger::middleOf((*name)->object()));
    rest();
  }

  // Returns the ids of the heroes in the first three slots of the lineup, as the hall shows them, such as "2 4 -".
  static std::string shownLineup() {
    std::string all;
    for (size_t i = 1; i <= 3; ++i) {
      const InternalHeroPos& here = place(i);
      all += here.hero ? std::to_string(here.heroBuildData->AssociateHeroKey) : "-";
      if (i < 3) all += ' ';
    }
    return all;
  }
  std::string savedLineup() {  // like shownLineup(), but returns the lineup that the service has saved
    const JsonObject city = local().city("ann");
    std::string all = "- - -";
    for (const Json& hero : city.at("attackLineup").at("lineupHeros").as_array())
      all.at(2 * hero.at("attackIndex").to_number<size_t>() - 2) = jsonText(hero.at("heroId"))[0];
    return all;
  }
  void expectLineup(const std::string& heroes) {
    waitUntil([&] { return shownLineup() == heroes && savedLineup() == heroes; },
        fmt::format("the lineup {} (shown: {}, saved: {})", heroes, shownLineup(), savedLineup()));
  }
};

TEST_F(HallTest, HeroesKeepTheirSlotsAfterALogin) {
  enterCity();
  enterHall();
  expectLineup("- - -");
  touch(1);
  choose("云雀");
  expectLineup("1 - -");
  touch(2);
  choose("铁锤");
  expectLineup("1 2 -");

  drag(1, 3);
  expectLineup("- 2 1");
  drag(3, 2);
  expectLineup("- 1 2");
  drag(2, 4);  // slot 4 is still locked
  waitFor("官阶达到“里正”后开启。");
  close("Panel_Feat");  // this panel explains how to unlock slot 4
  expectLineup("- 1 2");
  drag(pixelOf(2), {10, 300});
  expectLineup("- 1 2");

  touch(2);
  tap("下阵");
  expectLineup("- - 2");
  touch(3);
  tap("换将");
  choose("云雀");
  expectLineup("- - 1");
  tap("Panel_InternalView/Button_Best");
  expectLineup("3 2 1");

  tap("Panel_InternalView/Button_Back");
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  PlayerScene::Enter({.InInternal = true});  // as at a login between the third and the fifth stage
  waitFor("Panel_InternalView");
  rest();
  EXPECT_EQ(shownLineup(), "3 2 1");
  waitUntil([] { return place(1).heroModel->HaveBloodUI(); }, "the names over the heroes");
  touch(2);
  EXPECT_EQ(read("Dialog_HeroDetailInfoUI/Text_Title"), "铁锤");
}

TEST_F(HallTest, BestLineupPrefersDifferentHeroes) {
  local().player("ann", cityOf({"Her_tiechui", "Her_tiechui", "Her_yunque", "Her_baizhi"}));
  enterCity();
  enterHall();
  tap("Panel_InternalView/Button_Best");
  expectLineup("1 3 4");
}

TEST_F(HallTest, CombatPowerIsUpdatedWhenAHeroLevelsUp) {
  enterCity();
  enterHall();
  tap("Panel_InternalView/Button_Best");
  expectLineup("3 2 1");
  const auto above = [](size_t number) {
    const Ref<Object> hero = place(number).heroModel->object();
    return Panel_BloodControllerScript::Instance()->GetBloodUIByObj(hero)->Text_FightNum->text;
  };
  waitUntil([] { return place(3).heroModel->HaveBloodUI(); }, "the numbers above the heroes");
  const std::string before = read("Panel_InternalView/Text_Might"), ofHero = above(3);
  GameData::PlayerHeroData::Instance().ChangeLevel(1, 5);
  EXPECT_NE(read("Panel_InternalView/Text_Might"), before);
  EXPECT_NE(above(3), ofHero);
}

// If a hero in the hall is replaced, the new hero also replaces the old one as a defender of the city. The layout
// editor shows the new hero, too.
TEST_F(HallTest, ReplacedHeroNoLongerDefendsTheCity) {
  const auto line = [](int64_t hero, int64_t index, int64_t x, int64_t y) {
    const JsonObject place{{"heroId", hero}, {"attackIndex", index}, {"pos", {{"x", x}, {"y", y}}}};
    return JsonObject{{"lineupHeros", JsonArray{place}}, {"spells", JsonArray()}};
  };
  enterCity(writeJson(JsonObject{{"attackLineup", line(1, 1, 0, 0)}, {"defenseLineup1", line(1, 0, 14, 30)}}));
  const auto defenders = [] {
    std::string all;
    for (const auto& [guid, building] : ground().BuildingList)
      if (building->AssocHeroData) all += std::to_string(building->AssociateHeroKey) + ' ';
    return all;
  };
  EXPECT_EQ(defenders(), "1 ");
  enterHall();
  touch(1);
  tap("换将");
  choose("铁锤");
  expectLineup("2 - -");
  tap("Panel_InternalView/Button_Back");
  waitFor(kLord);
  EXPECT_EQ(defenders(), "2 ");
  tap("Panel_PlayerMainView/Button_Layout");
  waitFor("EditIndexChoose/Button_Edit");
  EXPECT_EQ(defenders(), "2 ");
}

// A hero that leaves the lineup in the hall also leaves the lineups for defence and the arena.
TEST_F(HallTest, PlayerIsAskedBeforeADefenderLeavesTheLineup) {
  const JsonObject place{{"heroId", 1}, {"attackIndex", 1}, {"pos", {{"x", 14}, {"y", 30}}}};
  const JsonObject lineup{{"lineupHeros", JsonArray{place}}, {"spells", JsonArray()}};
  enterCity(
      writeJson(JsonObject{{"attackLineup", lineup}, {"defenseLineup1", lineup}, {"arenaDefenseLineup", lineup}}));
  const auto defenders = [this] {
    const JsonObject city = local().city("ann");
    return city.at("defenseLineup1").at("lineupHeros").as_array().size() +
           city.at("arenaDefenseLineup").at("lineupHeros").as_array().size();
  };
  enterHall();
  touch(1);
  tap("下阵");
  EXPECT_THAT(message(), testing::HasSubstr("云雀还在守城、比武场的阵容里"));
  tap("取消");
  rest();
  expectLineup("1 - -");
  EXPECT_EQ(defenders(), 2u);
  tap("Dialog_HeroDetailInfoUI/Button_Down");
  tap("确定");
  expectLineup("- - -");
  EXPECT_EQ(defenders(), 0u);
}

TEST_F(HallTest, HigherRankUnlocksALineupSlot) {
  enterCity(R"({"level": 6, "exp": 700})");
  enterHall();
  tap("Panel_InternalView/Button_Best");
  expectLineup("3 2 1");
  touch(4);
  tap("Panel_Feat/Button_OK");
  close("Panel_GetItem");
  close("Panel_Feat");
  waitFor("上阵英雄 3/4");
  touch(4);
  choose("白芷");
  waitFor("上阵英雄 4/4");
}

}  // namespace
}  // namespace Ostra
