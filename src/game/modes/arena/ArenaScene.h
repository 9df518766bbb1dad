#pragma once

#include "raids/CityAttackScene.h"

namespace Ostra {

struct ArenaSceneParam : BattleSceneParam {
  bool IsEnterBattle = false;  // else the player chooses an opponent
};

// What the arena and the drill have of their own. The rows stand in ArenaScene.cpp.
struct ArenaMode {
  BattleModeType mode = {};
  KvLib::GameSceneType scene = {};
  const char* screen = nullptr;  // on which the player chooses an opponent
  std::shared_ptr<ArenaSceneParam> (*fill)(bool isEnterBattle, const Json& own, const Json& his) = nullptr;
  void (*end)(int32_t stars) = nullptr;  // tells the service the result
  const char* lineup = nullptr;          // his heroes on their places, while he chooses
  bool standsReady = false;              // they are on the field from the beginning

  static const ArenaMode* of(BattleModeType mode);  // none for other battles
};

// Heroes against heroes, on the field before a city. First the player chooses whom to fight, and then he does.
class ArenaScene : public CityAttackScene {
public:
  static void open(const ArenaMode& mode);                      // to choose
  static void fight(const ArenaMode& mode, const Json& sides);  // as the service has them

  explicit ArenaScene(const ArenaMode& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }
  std::string MusicName() const override { return "MUSIC_ATENA_WAIT"; }
  std::string FightMusicName() const override { return "MUSIC_ATENA_BATTLE"; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  bool isFought() const override { return IsEnterBattle(); }
  bool IsEnterBattle() const { return dynamic_cast<const ArenaSceneParam&>(*sceneParam).IsEnterBattle; }
  void BattleStart() override;

protected:
  void load() override;
  void begin() override;
  void onFixedUpdate() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;

private:
  static void enter(const ArenaMode& mode, bool isEnterBattle, const Json& own, const Json& his);
  void showLineup();
  void standReady();

  const ArenaMode& mode_;
};

}  // namespace Ostra
