#include "raids/PlunderMonsterScene.h"

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "fighters/BattleUnits.h"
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
  GameBattle::battleUnits().onDying += {this, &PlunderMonsterScene::handleOnDying};
}

void PlunderMonsterScene::handleOnDying(GameBattle::Fighter& dying, Ref<Unit> by) {
  if (dying.groupType != Unit::Camp::Enemy) return;
  if (by && by->ObjType == Unit::Kind::Base) ++useSpellCount_;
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
      .killedBuildings = battle.DestoryBuildNumber,
      .killedUnits = battle.KillSoliderNumber,
      .killedTownHalls = BattleManager::Instance().isMainBuildBreak ? 1 : 0,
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

const MemberTable<PlunderMonsterScene, KvLib::GameSceneBase> kPlunderMonsterScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlunderMonsterScene>(); }},
    Members<&PlunderMonsterScene::result>{},
};

}  // namespace Ostra
