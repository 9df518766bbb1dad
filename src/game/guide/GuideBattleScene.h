#pragma once

#include "core/Singletons.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

// The heroes of the player's first battle, and their positions. Both are lists in the table globals.
struct GuideBattleData : Singleton<GuideBattleData> {
  GuideBattleData();
  std::vector<std::shared_ptr<HeroData>> GuideBattlePlayerHeroList;
  std::vector<vec3> GuideBattlePlayerHeroPosList;
};

// The battle that a new player fights before choosing a name. All units are already on the field, and the player only
// casts skills.
class GuideBattleScene : public CityAttackScene {
public:
  static void open();

  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::GuideBattleScene; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  bool breaksGate() const override { return false; }

protected:
  void load() override;
  void begin() override;

private:
  void handleOnSkillReady(Ref<Object> card);

  int32_t readySkills_ = 0;  // skills that have become ready so far
};

}  // namespace Ostra
