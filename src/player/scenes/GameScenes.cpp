#include "scenes/GameScenes.h"

namespace Ostra {

const MemberTable<GameStartScene, KvLib::GameSceneBase> kGameStartScene = {};

}  // namespace Ostra
