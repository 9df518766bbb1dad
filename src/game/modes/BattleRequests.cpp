#include "modes/BattleRequests.h"

#include "account/CommonMessageHandle.h"
#include "heroes/BuildingAddress.h"
#include "match/GameBattleHelper.h"
#include "modes/StageProgress.h"
#include "modes/StageScene.h"
#include "net/messages/Battles.h"
#include "raids/DuelBattleScene.h"
#include "raids/PlunderMonsterScene.h"
#include "raids/Shield.h"
#include "reflection/Type.h"
#include "state/CityPropertyValueData.h"

namespace Ostra {

namespace {

using KvLib::GameSceneType;

// The battle for a city of the expedition. The server gives other rewards for it than for a duel.
class ExpeditionScene : public DuelBattleScene {
public:
  GameSceneType SceneType() const override { return GameSceneType::ExpeditionScene; }

protected:
  void reportStars(int32_t stars) override { BuildingAddress::townHall().send(C2S_Expedition_Attack_Result{stars}); }
};

void requestBattle(GameSceneType scene, const std::string& against, std::function<void(const Json& match)> then) {
  BuildingAddress::townHall().ask<Json>(C2S_Battle_Begin{scene, against}, std::move(then));
}

template <class Scene>
void open(std::shared_ptr<BattleSceneParam> param) {
  BattleScene::open(std::make_shared<Scene>(), std::move(param));
}

void explore(const DailyBonusStage& find) {
  constexpr auto kMode = BattleModeType::PVE;
  auto param = GameBattleHelper::FillBattleData_PVEByPVE_LEVELTable<PveSceneParam>(kMode, find.event);
  param->ExploreGUID = find.uuid;
  param->ExploreEventId = find.event;
  StageScene::open(*StageModeConfig::of(kMode), std::move(param));
}

}  // namespace

void BattleRequests::camp(const std::string& id) {
  if (const DailyBonusStage* const find = StageProgress::Instance().find(id)) return explore(*find);
  requestBattle(GameSceneType::PlunderMonsterScene, id, [id](const Json&) { openCamp(id); });
}

void BattleRequests::openCamp(const std::string& id) {
  open<PlunderMonsterScene>(
      GameBattleHelper::FillBattleData_PVEByPlunderStageTable<BattleSceneParam>(BattleModeType::PlunderMonster, id));
}

namespace {

constexpr int32_t kMostStars = 3;

// Duels and battles that start from a visit share one daily limit, so both are counted here.
void countDuel() {
  constexpr const char* kToday = CityPropertyValueType::DailyBattleCityPvpTimes;
  auto& counts = GameData::CityPropertyValueData::Instance();
  counts.SetIntValue(kToday, counts.GetIntValue(kToday) + 1);
}

// Asks the server for a battle against another player's city, and opens the battle. `from`: the screen that opens when
// the player returns home.
template <class Scene, class Param>
void attackCity(GameSceneType scene, const std::string& against, const char* from, bool isDuel = true,
    const std::string& mission = {}) {
  requestBattle(scene, against, [=](const Json& match) {
    auto param = GameBattleHelper::FillBattleData_PVP<Param>(BattleModeType::PVP, match);
    if (isDuel) {
      countDuel();
      param->NowStarNum = jsonInteger<int32_t>(match.as_object().at("stars"));
      param->TargetGetStarNum = kMostStars;
    }
    if constexpr (std::is_same_v<Param, CityBattleSceneParam>) param->TargetMissionListID = mission;
    open<Scene>(std::move(param));
    CommonMessageHandle::Instance().ComeBackTo = from;
  });
}

}  // namespace

void BattleRequests::expedition() {
  Shield::confirmAttack([] {
    attackCity<ExpeditionScene, DuelBattleSceneParam>(GameSceneType::ExpeditionScene, "", "Dialog_Expedition", false);
  });
}
void BattleRequests::duel(int64_t player) {
  Shield::confirmAttack([player] {
    attackCity<DuelBattleScene, DuelBattleSceneParam>(
        GameSceneType::DuelBattleScene, std::to_string(player), "Panel_Duel");
  });
}
void BattleRequests::cityBattle(int64_t player, const std::string& mission) {
  attackCity<CityBattleScene, CityBattleSceneParam>(
      GameSceneType::CityBattleScene, std::to_string(player), "Panel_Rank", true, mission);
}

const MemberTable<BattleRequests> kBattleRequests =
    Members<&BattleRequests::expedition, &BattleRequests::duel, &BattleRequests::cityBattle>{};

}  // namespace Ostra
