#include "field/BattlePause.h"

#include "core/EventHelper.h"
#include "field/BattleScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

Callback<bool> pauseBattleUntilAnswered(Callback<bool> answer) {
  const auto& scenes = KvLib::GameSceneManager::Instance();
  // During a change of scenes the battle isn't paused, because a pause would also stop the clouds on the screen.
  const bool isUnderClouds = scenes.Status() == KvLib::LoadGameSceneStatus::Loading;
  if (isUnderClouds || !scenes.Cur<BattleScene>()) return answer;
  const float before = World::current().clock.timeScale();
  World::current().clock.setTimeScale(0);
  return [before, answer = std::move(answer)](bool yes) {
    FrameClock& clock = World::current().clock;
    // If the speed isn't 0 any more, other code has changed it in the meantime.
    if (clock.timeScale() == 0) clock.setTimeScale(before);
    EventHelper::Do(answer, yes);
  };
}

}  // namespace Ostra
