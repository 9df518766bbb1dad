#include "ground/SceneryProps.h"

#include "ground/CurrentScene.h"
#include "ground/GridQueries.h"

namespace Ostra {

namespace {

bool isFree(vec3 place, float reach) {
  for (const float x : {-reach, 0.0f, reach})
    for (const float z : {-reach, 0.0f, reach}) {
      const GridInfo* cell = GridQueries::WorldCoordinateToGridInfo({place.x + x, place.z + z});
      if (cell && cell->buildInfo) return false;
    }
  return true;
}

}  // namespace

// Replaces props with the models for this variant of the map, for example trees with snow.
void SceneryProps::useModelsOfMapVariant() {
  for (const Ref<Object>& child : object().children()) {
    const Ref<Object> look = Looks->child(child->name);
    if (!look) continue;
    const Ref<Object> thing = instantiate(*look, &object());
    thing->transform.setLocalPosition(child->transform.localPosition());
    thing->transform.setLocalAngles(child->transform.localAngles());
    destroyNow(child);
  }
  Looks = {};
}

void SceneryProps::onFrame() {
  if (Looks) useModelsOfMapVariant();
  if (std::exchange(knownChanges_, globalData().changes()) == globalData().changes()) return;
  // In a battle, props don't reappear on the ruins of buildings.
  const bool mayReturn = !std::exchange(hasRun_, true) || !CurrentScene::IsBattleScene();
  for (const Ref<Object>& child : object().children())
    child->setActive((mayReturn || child->active()) && isFree(child->transform.position(), reach));
}

const MemberTable<SceneryProps> kSceneryProps = Members<&SceneryProps::reach, &SceneryProps::Looks>{};

}  // namespace Ostra
