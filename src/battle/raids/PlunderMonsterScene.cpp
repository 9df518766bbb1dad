#include "raids/PlunderMonsterScene.h"

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "match/BattleData.h"
#include "net/Messages.h"
#include "net/messages/Battles.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

using GameBattle::BattleManager;

void PlunderMonsterScene::load() {
  CityAttackScene::load();
  onReply<ServerJsonPackage>("C2S_Explore_Stage_Log", {this, &PlunderMonsterScene::OnBattleLog});
  BattleManager::Instance().OnBattleStarChange += {this, &PlunderMonsterScene::handleOnBattleStarChange};
  deaths_ = KvEventManager::Inst().Listen({{"Scene.Unit", {this, &PlunderMonsterScene::OnUnitEvent}}});
}

void PlunderMonsterScene::OnUnitEvent(const ValueList& args) {
  if (args.at(0).as<std::string>() != "Die") return;
  const auto dying = args.at(1).as<Ref<Unit>>(), by = args.at(2).as<Ref<Unit>>();
  if (dying->groupType != Unit::Camp::Enemy) return;
  useSpellCount_ += by && by->ObjType == Unit::Kind::Base;
  killUnitCount_ += dying->ObjType == Unit::Kind::Zabing;
  if (dying->ObjType == Unit::Kind::Building) {
    ++killBuildingCount_;
    if (dying->BuildData && dying->BuildData->tid == BuildTID::TownHall) killTownHall_ = 1;
  }
  SendBattleLog(LogType::Progress);
}

void PlunderMonsterScene::SendBattleLog(LogType type) {
  const GameBattle::BattleDefenderItem& defender = *GameBattle::BattleData::Instance().Defender;
  const BattleState& battle = battleState();
  const auto camp = city().GetBuildingDataByBuildTID(BuildTID::FeiTing);
  const C2S_Explore_Stage_Log log{.type = static_cast<int32_t>(type),
      .star = battle.BattleStar,
      .gold = std::max(0, defender.MaxPlunderCoin - battle.PlunderGold),
      .food = std::max(0, defender.MaxPlunderFood - battle.PlunderFood),
      .spells = useSpellCount_,
      .killedBuildings = killBuildingCount_,
      .killedUnits = killUnitCount_,
      .killedTownHalls = killTownHall_,
      .destroyRate = BuildingDestoryPercent()};
  send(log, "FeiTing", camp ? camp->Guid : 0);
}

void PlunderMonsterScene::onBattleOver(bool isWin, BattleEndStyle style) {
  constexpr float kPatience = 10;
  CityAttackScene::onBattleOver(isWin, style);
  SendBattleLog(LogType::End);
  BattleManager::Instance().later(kPatience, Callback<>(this, &PlunderMonsterScene::finish));
}

void PlunderMonsterScene::finish() {
  if (!std::exchange(isFinished_, true)) showEnd();
}

void PlunderMonsterScene::OnBattleLog(const ServerJsonPackage& reply) {
  const Json* const type = member(reply.Data(), "type");
  if (!type || jsonInteger<int32_t>(*type) != static_cast<int32_t>(LogType::End)) return;
  result.takeSpoils(reply.Data());
  applyMasteryExperience();
  EventHelper::Do(OnResult);
  finish();
}

void PlunderMonsterScene::exit() {
  deaths_.drop();
  CityAttackScene::exit();
}

const MemberTable<PlunderMonsterScene, KvLib::GameSceneBase> kPlunderMonsterScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlunderMonsterScene>(); }},
    Members<&PlunderMonsterScene::result>{},
};

}  // namespace Ostra
