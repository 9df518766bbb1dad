#include "scenes/GameScenes.h"

namespace Ostra {

const Described<GameStartScene, KvLib::GameSceneBase> kGameStartScene = {};

}  // namespace Ostra
