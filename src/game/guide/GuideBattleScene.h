#pragma once

#include "core/Singletons.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

// Whom the first battle lends, and where they stand: two lists of the table globals.
struct GuideBattleData : Singleton<GuideBattleData> {
  GuideBattleData();
  std::vector<std::shared_ptr<HeroData>> GuideBattlePlayerHeroList;
  std::vector<vec3> GuideBattlePlayerHeroPosList;
};

// The battle that a new player fights before he has a name. Everybody is on the field already: he casts a skill, and
// sees what war is like.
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

  int32_t readySkills_ = 0;  // skills that were ready
};

}  // namespace Ostra
