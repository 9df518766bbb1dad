#include <cstdlib>
#include <numeric>
#include <random>

#include "../PlayerTest.h"
#include "Finger.h"
#include "account/GameHelper.h"
#include "account/PlayerStores.h"
#include "app/Application.h"
#include "objects/ObjectSearch.h"
#include "scenes/GameSceneManager.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {
namespace {

int numberFrom(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

// Somebody who touches whatever there is, and knows nothing of the game.
class RandomPlay : public PlayerTest {
protected:
  struct Move {
    const char* name;
    int weight;
    void (RandomPlay::*make)();
  };
  static const std::vector<Move> kMoves;

  void makeAMove() {
    int at =
        below(std::accumulate(kMoves.begin(), kMoves.end(), 0, [](int sum, auto& move) { return sum + move.weight; }));
    const Move* move = kMoves.data();
    while ((at -= move->weight) >= 0) ++move;
    (this->*move->make)();
  }

  // Without the instants: the clock of a test runs faster than that of the service.
  static std::string whatHeHas() {
    Json all = PlayerStores::ToJson();
    for (auto& building : all.at("city").as_object()) building.value().as_object().erase("collected");
    return writeJson(all, {.indent = true});
  }

  int below(int end) { return std::uniform_int_distribution(0, end - 1)(random); }
  vec2 anywhere() { return vec2(below(1136), below(640)); }

  void tapAnywhere() { Finger().click(anywhere()); }
  void dragAnywhere() { Finger().drag(anywhere(), anywhere()); }
  void goBack() { press(Key::Escape); }
  void loseTheConnection() { local().closeGameConnections(); }
  void lookAway() {
    const std::chrono::minutes away(below(60));
    local().pass(away);
    wallTime += away;
  }
  void tapAButton() {
    std::vector<vec2> buttons;
    for (const Ref<GameButton>& button : findComponents<GameButton>())
      if (isReached(button->object())) buttons.push_back(Finger::middleOf(button->object()));
    if (!buttons.empty()) Finger().click(buttons[below(buttons.size())]);
  }

  std::mt19937 random;
};

const std::vector<RandomPlay::Move> RandomPlay::kMoves = {
    {"a tap anywhere", 40, &RandomPlay::tapAnywhere},
    {"a tap on a button", 40, &RandomPlay::tapAButton},
    {"a drag", 10, &RandomPlay::dragAnywhere},
    {"the back key", 4, &RandomPlay::goBack},
    {"a lost connection", 1, &RandomPlay::loseTheConnection},
    {"an hour or less away", 1, &RandomPlay::lookAway},
};

// OSTRA_SEED and OSTRA_MOVES play another game, or a longer one.
TEST_F(RandomPlay, LeadsNowhereWithoutAWayOut) {
  const int seed = numberFrom("OSTRA_SEED", 1), moves = numberFrom("OSTRA_MOVES", 200);
  RecordProperty("seed", seed);
  random.seed(seed);
  haveRole();
  start();
  for (int i = 0; i < moves; ++i) {
    SCOPED_TRACE(fmt::format("Move {} of the game {}", i, seed));
    while (!isInTheGame() && goOn() != kInTheGame) tap("Button_OK");
    makeAMove();
    for (int frame = below(30); frame > 0; --frame) step();
    service<Application>().quitting = false;  // he was asked, and said yes
  }

  const auto comeBack = [&] {
    const auto& scenes = KvLib::GameSceneManager::Instance();
    waitUntil([&] { return scenes.Status() != KvLib::LoadGameSceneStatus::Loading; }, "the scene");
    while (!isInTheGame() && goOn() != kInTheGame) tap("Button_OK");
    waitUntil([&] { return scenes.Status() != KvLib::LoadGameSceneStatus::Loading; }, "the city");
    for (int frame = 0; frame < 60; ++frame) step();  // the last answers come
  };
  const auto leaveAndComeBack = [&] {
    GameHelper::LogoutAndReloadLoginScene();
    waitFor("Panel_LoginWindow");
    comeBack();
  };
  comeBack();
  if (sees(kLayouts)) leaveAndComeBack();  // what he moved there was never meant to last
  const std::string kept = whatHeHas();
  leaveAndComeBack();
  EXPECT_EQ(whatHeHas(), kept);
  while (log.take("SocketError:NotConnected")) {
  }  // connections were lost, and left
}

}  // namespace
}  // namespace Ostra
