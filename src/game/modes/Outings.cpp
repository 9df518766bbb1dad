#include "modes/Outings.h"

#include "heroes/BuildingAddress.h"
#include "match/GameBattleHelper.h"
#include "match/Stages.h"
#include "net/messages/Battles.h"
#include "raids/DuelBattleScene.h"
#include "raids/PlunderMonsterScene.h"
#include "scenes/GameSceneManager.h"
#include "values/Type.h"

namespace Ostra {

namespace {

using KvLib::GameSceneType;

// A duel for its own prizes.
class ExpeditionScene : public DuelBattleScene {
public:
  GameSceneType SceneType() const override { return GameSceneType::ExpeditionScene; }

protected:
  void tellStars(int32_t stars) override { BuildingAddress::townHall().send(C2S_Expedition_Attack_Result{stars}); }
};

void ask(GameSceneType scene, const std::string& against, std::function<void(const Json& match)> then) {
  BuildingAddress::townHall().ask<Json>(C2S_Battle_Begin{static_cast<int32_t>(scene), against}, std::move(then));
}

template <class Scene>
void open(std::shared_ptr<BattleSceneParam> param) {
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2<Scene>(scenes.kClouds, {}, std::move(param));
}

}  // namespace

void Outings::camp(const std::string& id) {
  ask(GameSceneType::PlunderMonsterScene, id, [id](const Json&) {
    auto param = std::make_shared<BattleSceneParam>();
    param->BattleMode = BattleModeType::PlunderMonster;
    Stages::plunder(*param, id);
    open<PlunderMonsterScene>(std::move(param));
  });
}

void Outings::expedition() {
  ask(GameSceneType::ExpeditionScene, {}, [](const Json& match) {
    open<ExpeditionScene>(GameBattleHelper::FillBattleData_PVP<DuelBattleSceneParam>(BattleModeType::PVP, match));
  });
}

const Described<Outings> kOutings = Members<&Outings::expedition>{};

}  // namespace Ostra
