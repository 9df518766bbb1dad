#include "field/BattlePause.h"

#include "core/EventHelper.h"
#include "field/BattleScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

Callback<bool> pauseBattleUntilAnswered(Callback<bool> answer) {
  const auto& scenes = KvLib::GameSceneManager::Instance();
  const bool isUnderClouds = scenes.Status() == KvLib::LoadGameSceneStatus::Loading;  // the clouds would stop, too
  if (isUnderClouds || !scenes.Cur<BattleScene>()) return answer;
  const float before = World::current().clock.timeScale();
  World::current().clock.setTimeScale(0);
  return [before, answer = std::move(answer)](bool yes) {
    Clock& clock = World::current().clock;
    if (clock.timeScale() == 0) clock.setTimeScale(before);  // otherwise something else has changed the speed meanwhile
    EventHelper::Do(answer, yes);
  };
}

}  // namespace Ostra
