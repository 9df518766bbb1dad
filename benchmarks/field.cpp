#include "Bench.h"
#include "Visit.h"
#include "field/BattleScene.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHandOvers.h"
#include "town/PlayerScene.h"

namespace Ostra::bench {
namespace {

// Who has the largest town hall meets the largest cities.
constexpr const char* kLord = R"({"level": 60, "instances": [{"instanceId": 10000, "level": 10},
    {"instanceId": 10002, "heros": [{"instanceId": 1, "codeName": "Her_yunque", "level": 10}]}],
    "attackLineup": {"spells": [], "lineupHeros": [{"attackIndex": 1, "heroId": 1, "pos": {"x": 0, "y": 0}}]}})";

// From the click on "Attack" to the first picture of the opponent's city.
void intoABattle() {
  const std::vector<double> found = Visit::apart([] {
    Visit visit(kLord);
    visit.logIn();
    visit.enterCity();
    const auto battle = [] { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); };
    visit.longestFrame = 0;
    const double begin = visit.processorTime();
    PlayerScene::ChangeToBattleScene(BattleModeType::PVP);
    visit.stepUntil([&] { return battle() && battle()->IsLoad(); }, "another city");
    visit.draw();
    return std::vector{visit.processorTime() - begin, visit.longestFrame};
  });
  figure("processor_time_into_a_battle", found[0], "s", 0.3);
  figure("longest_frame_into_a_battle", found[1] * 1000, "ms", 40);
}

const Set kField("field", &intoABattle);

}  // namespace
}  // namespace Ostra::bench
