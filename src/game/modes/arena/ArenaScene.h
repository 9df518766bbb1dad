#pragma once

#include "raids/CityAttackScene.h"

namespace Ostra {

struct ArenaSceneParam : BattleSceneParam {
  bool IsEnterBattle = false;  // false: the player still chooses an opponent
};

// The differences between the arena and the drill. The rows are in ArenaScene.cpp.
struct ArenaModeConfig {
  BattleModeType mode = {};
  KvLib::GameSceneType scene = {};
  const char* screen = nullptr;  // screen for choosing an opponent
  std::shared_ptr<ArenaSceneParam> (*fill)(bool isEnterBattle, const Json& own, const Json& opponent) = nullptr;
  void (*end)(int32_t stars) = nullptr;  // reports the result to the server
  const char* lineup = nullptr;          // template with the player's lineup, which is shown beside the screen
  bool startsDeployed = false;           // true: the heroes start in their slots; false: the player deploys them

  static const ArenaModeConfig* of(BattleModeType mode);  // null for battles outside of the arena and the drill
};

// A battle between the heroes of two players on the field before a city. The scene opens twice: first the player
// chooses an opponent, then the battle runs.
class ArenaScene : public CityAttackScene {
public:
  static void open(const ArenaModeConfig& mode);  // opens the scene in which the player chooses an opponent
  static void fight(const ArenaModeConfig& mode, const Json& sides);  // `sides`: both lineups, as the server sends them

  explicit ArenaScene(const ArenaModeConfig& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  bool hasFight() const override { return IsEnterBattle(); }
  bool IsEnterBattle() const { return dynamic_cast<const ArenaSceneParam&>(*sceneParam).IsEnterBattle; }
  void BattleStart() override;

protected:
  void load() override;
  void begin() override;
  void onFixedUpdate() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;

private:
  static void enter(const ArenaModeConfig& mode, bool isEnterBattle, const Json& own, const Json& opponent);
  void showLineup();
  void deployHeroes();

  const ArenaModeConfig& mode_;
};

}  // namespace Ostra
