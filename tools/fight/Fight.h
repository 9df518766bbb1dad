#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "field/BattleScene.h"

namespace Ostra {

// A battle that nobody leads with a finger: heroes come as planned, and cast as soon as they can; so are tactics used
// when they can be paid. It runs in a client that has begun, as fast as that is stepped.
class Fight {
public:
  struct Drop {  // who comes when, and where
    int32_t step = 0;
    size_t hero = 0;  // of the lineup
    vec2 place{0};    // in cells
  };

  static std::vector<std::string> heroes();  // the ids of the table hero
  // Heroes with these levels, of all kinds in turn, lined up for attack: for a city of the local service.
  static JsonObject attackers(
      const std::vector<int32_t>& levels, size_t firstKind = 0, const std::vector<std::string>& kinds = heroes());

  explicit Fight(std::function<void()> step) : step_(std::move(step)) {}  // a frame of the client

  // Goes there, and attacks at once. Throws when that takes more than a minute. Heroes cast by themselves, or as a
  // player lets them who taps their cards.
  void begin(std::shared_ptr<BattleScene> scene, std::shared_ptr<BattleSceneParam> param, bool isByHand = false);
  void replay(const Json& match);             // what the recorder holds of this one; it goes on with play({})
  void play(const std::vector<Drop>& drops);  // to its end

  // The plainest plan: all at once, where the player has them at hand.
  static std::vector<Drop> together();
  void sendLent();  // the soldiers that a stage lends

private:
  void step();
  static void useTactics();
  static void castByHand();
  void wait(const std::function<bool()>& isSo, const char* what);

  std::function<void()> step_;
};

}  // namespace Ostra
