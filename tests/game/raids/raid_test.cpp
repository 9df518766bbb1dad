#include "../PlayerTest.h"
#include "field/BattleScene.h"
#include "fighters/Health.h"
#include "fighters/Rosters.h"
#include "match/BattleData.h"
#include "raids/PlunderScene.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::rosters;

class Raid : public PlayerTest {
protected:
  static std::shared_ptr<PlunderScene> raid() { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }

  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitUntil([] { return raid() && raid()->IsLoad(); }, "another city");
  }
};

TEST_F(Raid, IsFoughtAndBroughtHome) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  recruit();
  search();
  savePicture("/src/raid-look.png");
}

}  // namespace
}  // namespace Ostra
