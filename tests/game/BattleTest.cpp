#include "BattleTest.h"

#include "camera/CameraMove.h"
#include "field/BattleScene.h"
#include "fighters/Fighter.h"
#include "fighters/Rosters.h"
#include "ground/GameSceneHelper.h"
#include "match/BattleState.h"

namespace Ostra {

BattleTest::BattleTest(const JsonObject& more, std::function<void(const std::string&)> tell)
    : PlayerTest(std::move(tell)) {
  constexpr int kLab = 20000, kInLine = 5;
  JsonArray lineup;
  for (int64_t id = 1; id <= kInLine; ++id)
    lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
  const JsonArray tactics{{{"codeName", "Spe_huojian"}, {"level", 1}}};
  JsonArray things{tavern({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu", "Her_yunque",
                       "Her_hanshuang", "Her_xiaoman", "Her_moyan"}),
      {{"instanceId", kLab}, {"codename", "TechLab"}, {"level", 1}, {"pos", {{"x", 12}, {"y", 26}}},
          {"techLabLevels", tactics}, {"levelUpCodeName", ""}, {"lasttime", 0}}};
  things.push_back({{"codename", "FeiTing"}, {"pos", {{"x", 33}, {"y", 10}}}});  // or he couldn't look for opponents
  const JsonObject attack{{"lineupHeros", lineup}, {"spells", {"Spe_huojian"}}};
  JsonObject player{{"level", 2}, {"exp", 40}, {"instances", things}, {"attackLineup", attack}};
  for (const auto& [key, value] : more) {
    if (key != "instances") {
      player[key] = value;
      continue;
    }
    JsonArray& all = player["instances"].as_array();
    all.insert(all.end(), value.as_array().begin(), value.as_array().end());
  }
  local().player("ann", writeJson(player));
}

vec2 BattleTest::freeGround() {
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

BattleTest::Course BattleTest::courseOf(const std::function<void()>& fight) {
  Course course;
  const Subscription falls =
      GameBattle::rosters().onDying.add([&](GameBattle::Fighter& who, Ref<GameLib::KvUnit::Unit>) {
        course.push_back(fmt::format("step {}: {} {}", battleState().Frame, who.listID, who.GUID));
      });
  fight();
  EXPECT_TRUE(battleState().isBattleOver);
  course.push_back(fmt::format("{} stars, {} gold and {} units left", battleState().BattleStar,
      battleState().PlunderGold, battle()->SceneUnits().size()));
  return course;
}

}  // namespace Ostra
