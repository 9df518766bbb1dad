#include "guide/GuideServices.h"

#include "core/GameConfigManager.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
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
  return CurrentScene::IsPlunderScene() ? "raid" : GameBattle::BattleData::Instance().Defender->TargetPVEListID;
}

}  // namespace

// Information for the tutorial of the script module, such as the current battle and the levels of buildings.
const MemberTable<Guide> kGuide = {
    {"IsOff", +[] { return !GameConfigManager::HasLessons(); }},
    // Id of the stage that is being fought, or "raid". Empty: no battle, or another kind, such as a duel.
    {"Battle", &presentBattle},
    {"Level", +[](std::string codeName) { return cityHooks().levelByCodeName(codeName); }},
};

// Ids of lessons in the script module. Scripts may use them; no code of the client does.
struct PlayerGuideFlag {
  static constexpr const char *_1 = "1", *ShowTop = "2", *ShowMainTask = "2", *ShowBottom = "4";
};
const MemberTable<PlayerGuideFlag> kPlayerGuideFlag = Members<&PlayerGuideFlag::_1, &PlayerGuideFlag::ShowTop,
    &PlayerGuideFlag::ShowMainTask, &PlayerGuideFlag::ShowBottom>{};

}  // namespace Ostra
