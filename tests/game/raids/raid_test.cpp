#include "../PlayerTest.h"
#include "Finger.h"
#include "abilities/Ability.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "field/BattleScene.h"
#include "fighters/Arms.h"
#include "fighters/Legs.h"
#include "fighters/Rosters.h"
#include "ground/GameSceneHelper.h"
#include "heroes/HeroData.h"
#include "hud/SoldierSelectBar.h"
#include "match/BattleData.h"
#include "raids/PlunderScene.h"
#include "raids/Raids.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

using GameBattle::rosters;

// A player with five heroes who are lined up for attack.
class Raid : public PlayerTest {
protected:
  Raid() {
    constexpr int kTavern = 10002, kLab = 20000;
    JsonArray heroes, lineup;
    for (int64_t id = 1;
         const char* const name : {"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu"}) {
      heroes.push_back({{"instanceId", id}, {"codeName", name}, {"level", 30}});
      lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
      ++id;
    }
    const JsonArray tactics{{{"codeName", "Spe_huojian"}, {"level", 1}}};
    const JsonArray things{{{"instanceId", kTavern}, {"heros", heroes}},
        {{"instanceId", kLab}, {"codename", "TechLab"}, {"level", 1}, {"pos", {{"x", 12}, {"y", 26}}},
            {"techLabLevels", tactics}, {"levelUpCodeName", ""}, {"lasttime", 0}}};
    const JsonObject attack{{"lineupHeros", lineup}, {"spells", {"Spe_huojian"}}};
    local().player("ann", writeJson(JsonObject{{"instances", things}, {"attackLineup", attack}}));
  }

  static std::shared_ptr<PlunderScene> raid() { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }

  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitFor("Panel_BattleMainView/Card_4");
    waitUntil([] { return raid()->IsInitOutHot; }, "the cards to stand still");
  }

  // A pixel of the ground on which heroes may come.
  static vec2 freeGround() {
    constexpr vec2 kFrom(300, 200), kTo(800, 480);
    constexpr float kStep = 20;
    for (vec2 pixel = kFrom; pixel.y < kTo.y; pixel.y += kStep)
      for (pixel.x = kFrom.x; pixel.x < kTo.x; pixel.x += kStep) {
        const auto place = CameraMove::Instance()->GetMapPosition(pixel, true);
        if (place && GameSceneHelper::CheckPutSoliderStatus(*place) == 0) return pixel;
      }
    ADD_FAILURE() << "no free ground is in sight";
    return {};
  }

  // Who fell in which step, and how much of the city lay in ruins then.
  using Course = std::vector<std::string>;
  Course watch(const std::function<void()>& lead = [] {}) {
    Course course;
    const Subscription falls = rosters().onDying.add([&](GameBattle::Fighter& who, Ref<GameLib::KvUnit::Unit>) {
      course.push_back(fmt::format("{}: {} {}", battleState().Frame, who.listID, who.GUID));
    });
    for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) {
      lead();
      step();
    }
    EXPECT_TRUE(battleState().isBattleOver);
    course.push_back(fmt::format("{} stars, {} gold left", battleState().BattleStar, battleState().PlunderGold));
    return course;
  }

  // Once the gate is open, a tap sends all heroes there.
  Course fight() {
    tap("Button_StartPlunder");
    waitUntil([] { return raid()->IsInBattle; }, "the fight");
    const Ref<Object> wall = GameSceneHelper::ChengmenGroup()->object();
    EXPECT_TRUE(wall->active());  // what is left of it
    EXPECT_FALSE(wall->child("wall_group_2/Wall")->active());
    Finger().click(freeGround());
    return watch([this] { castSkills(); });
  }

  // Each hero casts once, and the tactic is used as soon as it can be paid: a tap on the card, and on the field where
  // it has to be aimed.
  void castSkills() {
    using GameBattle::Fighter;
    const auto& cards = SoldierSelectBar::Instance()->UnitItems();
    const auto aims = [](const Ref<Fighter>& who) { return who && who->ActiveATKAbility->IsSelectingArea(); };
    const auto aiming = std::ranges::find_if(cards, [&](const auto& card) { return aims(card->Unit()); });
    if (aiming != cards.end()) {
      return Finger().click(pixelOf(*(*aiming)->Unit()));
    }
    if (!GameBattle::rosters().Spells.empty() && aims(GameBattle::rosters().Spells.front())) {
      return Finger().click(pixelOf(*GameBattle::rosters().Players.front()));
    }
    if (GameBattle::BattleManager::Instance().Battle_Touch_Type != 0) return;  // he makes ready
    if (battleState().StrategyPoint >= 3 && !std::exchange(hasUsedTactic_, true)) return tap("Tactic_0");
    for (const Ref<BattleUIUnitItem>& card : cards)
      if (card->IsSkillCardState() && casts_.insert(card->GUID()).second)
        return Finger().click(Finger::middleOf(card->object()));
  }
  static vec2 pixelOf(const GameBattle::Fighter& who) {
    return vec2(
        CameraMove::Instance()->GetCamera()->worldToScreen(who.transform().position() + who.transform().forward()));
  }
  std::set<int64_t> casts_;
  bool hasUsedTactic_ = false;
};

TEST_F(Raid, IsFoughtAndBroughtHome) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const int32_t gold = PlayerInfo::Pd().gold();
  search();
  const auto scene = raid();
  const Course fought = fight();
  EXPECT_TRUE(scene->IsBattleWin);

  tap("Panel_BattleResultUI/Button_Replay");
  const int32_t loot = scene->result.PlunderGoldNum;
  EXPECT_GT(loot, 0);
  const auto replay = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay");
  EXPECT_EQ(watch(), fought);

  tap("Panel_BattleResultUI/Button_OK");
  waitUntil([&] { return isInTheGame(); }, "the way home");
  EXPECT_EQ(PlayerInfo::Pd().gold(), gold + loot);
}

}  // namespace
}  // namespace Ostra
