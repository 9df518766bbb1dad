#include "guide/GuideServices.h"

#include "core/GameConfigManager.h"
#include "field/BattleScene.h"
#include "ground/SceneKind.h"
#include "guide/GotoManager.h"
#include "guide/GuideBattleScene.h"
#include "match/BattleData.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/CityHooks.h"

namespace Ostra {

void startGuideServices() {
  cityHooks().goTo = [](const std::string& row) { GotoManager::Instance().Goto(row); };
  battleHooks().firstBattle = &GuideBattleScene::open;
}

struct Guide {};

namespace {

std::string presentBattle() {
  if (!KvLib::GameSceneManager::Instance().Cur<BattleScene>() || RecordFactory::IsRecording()) return {};
  return SceneKind::IsPlunderScene() ? "raid" : GameBattle::BattleData::Instance().Defender->TargetPVEListID;
}

}  // namespace

// What the script module's lessons ask.
const Described<Guide> kGuide = {
    {"IsOff", +[] { return GameConfigManager::Instance().JumpOverGuide; }},
    {"Battle", &presentBattle},  // the stage that is fought, or "raid"; empty: the player doesn't fight
    {"Level", +[](std::string codeName) { return cityHooks().levelByCodeName(codeName); }},
};

// Steps of a guide, as screens of the module name them.
struct PlayerGuideFlag {
  static constexpr const char *_1 = "1", *ShowTop = "2", *ShowMainTask = "2", *ShowBottom = "4";
};
const Described<PlayerGuideFlag> kPlayerGuideFlag = Members<&PlayerGuideFlag::_1, &PlayerGuideFlag::ShowTop,
    &PlayerGuideFlag::ShowMainTask, &PlayerGuideFlag::ShowBottom>{};

}  // namespace Ostra
