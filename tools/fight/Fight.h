#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "field/BattleScene.h"

namespace Ostra {

// Plays a battle without a player. Heroes are deployed as planned, and cast their skills when these are ready. Tactics
// are used as soon as they can be paid. The client must be running already.
class Fight {
public:
  struct Deployment {  // a hero that joins the battle
    int32_t step = 0;
    size_t hero = 0;  // index in the lineup
    vec2 place{0};    // cell on which the hero is deployed
  };

  static std::vector<std::string> heroes();  // ids of all heroes: the rows of the table hero
  // Returns JSON for a city of the local service, in which heroes with these levels are lined up for attack. `kinds`
  // has the ids of heroes. The attackers take these ids in turn, starting at the index `firstKind`.
  static JsonObject attackers(
      const std::vector<int32_t>& levels, size_t firstKind = 0, const std::vector<std::string>& kinds = heroes());
  // Returns the airship, a building, as JSON for a city of the local service. To raid other cities, a player needs the
  // airship and level 2.
  static JsonObject airship();

  explicit Fight(std::function<void()> step) : step_(std::move(step)) {}  // `step` runs a frame of the client

  // Loads the scene and starts the attack. Throws if one of the two takes more than a minute. `isByHand`: false: heroes
  // cast their skills by themselves; true: the skills are cast as if a player tapped the heroes' cards.
  void begin(std::shared_ptr<BattleScene> scene, std::shared_ptr<BattleSceneParam> param, bool isByHand = false);
  void replay(const Json& match);  // starts the replay of a recorded battle; then `play({})` runs it to its end
  void play(const std::vector<Deployment>& deployments);  // runs the battle to its end

  // Returns the simplest plan. One hero joins in each step, and all join at the same place.
  static std::vector<Deployment> oneHeroPerStep();
  void deployLentSoldiers();  // deploys the soldiers that the stage lends to the player

private:
  void step();
  static void useTactics();
  static void castByHand();
  void wait(const std::function<bool()>& isSo, const char* what);

  std::function<void()> step_;
};

}  // namespace Ostra
