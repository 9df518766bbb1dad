#include "account/ModeServerMessages.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "heroes/BuildingAddress.h"
#include "heroes/CombatPowerTracker.h"
#include "heroes/LineupHelper.h"
#include "heroes/PerformingData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptZivozideThreeArmyData.h"
#include "net/XqProtocol.h"
#include "net/messages/Battles.h"
#include "state/JsonNeeds.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameData::LineupData, GameData::LineupHero, GameData::LineupVO, GameData::PlayerHeroData;

namespace {

BuildingAddress townHall() { return BuildingAddress::townHall(); }

bool holds(const std::vector<LineupHero>& heroes, int64_t id) {
  return std::ranges::find(heroes, id, &LineupHero::heroId) != heroes.end();
}

// Replaces a lineup. If it already has the same heroes in the same order, changes nothing and returns false.
bool replaceLineup(BattleLineupType type, const LineupVO& lineup) {
  const auto held = LineupData::Instance().GetLineupHeroList(type);
  const std::vector<LineupHero> before = held ? *held : std::vector<LineupHero>();
  const std::vector<LineupHero> after = lineup.lineupHeros ? *lineup.lineupHeros : std::vector<LineupHero>();
  if (std::ranges::equal(before, after, {}, &LineupHero::heroId, &LineupHero::heroId)) return false;
  std::vector<LineupHero> left;
  std::ranges::copy_if(
      before, std::back_inserter(left), [&](const LineupHero& hero) { return !holds(after, hero.heroId); });
  PlayerHeroData::Instance().SetAllLineupDownStatus(type, left);
  LineupData::Instance().UpdateData(type, lineup);
  PlayerHeroData::Instance().SetAllLineupStatus(type, lineup);
  return true;
}

}  // namespace

void C2S_AddUnitServerMessage::SendAddUnitServerMessage(const Soldiers& soldiers, const ValueList& arguments) {
  constexpr const char* kMessage = "C2S_Hanger_Add_Unit";
  SendJsonDataToServerHelper& messages = SendJsonDataToServerHelper::Instance();
  messages.AwaitReply(kMessage,
      [this, soldiers](const ServerJsonPackage& reply) { EventHelper::Do(OnResponseAddUnit, reply.Json(), soldiers); });
  messages.SendParam(kMessage, townHall().group, townHall().id, arguments);
}

C2S_AddUnitServerMessage::C2S_AddUnitServerMessage() {
  onReply<Json>("C2S_Hanger_OneClick_Lineup", {this, &C2S_AddUnitServerMessage::handleOneClickLineup});
}

void C2S_AddUnitServerMessage::SendOneKeyArray() { townHall().send(C2S_Hanger_OneClick_Lineup()); }

void C2S_AddUnitServerMessage::handleOneClickLineup(const Json& lineups) {
  const auto read = [&](const char* key) {  // all lineups are read before the first one is changed
    LineupVO lineup;
    XqProtocol::StrictReading reading(key);
    TypeConverter<LineupVO>::read(needJson(lineups, key), lineup, reading);
    return lineup;
  };
  const std::pair<BattleLineupType, LineupVO> chosen[] = {{BattleLineupType::Attack, read("attackLineup")},
      {BattleLineupType::Defend, read("defenseLineup1")}, {BattleLineupType::Arena, read("arenaDefenseLineup")}};

  const CombatPowerTracker combatPower = CombatPowerTracker::ofLineup(BattleLineupType::Attack);
  for (const auto& [type, lineup] : chosen)
    if (!replaceLineup(type, lineup) && type == BattleLineupType::Attack)
      screens().DriftAlertName("UI_Panel_InternalView_12");
  combatPower.showChange();
}

void C2S_Hero_Mastery_UpgradeServerMessage::Send(
    int64_t heroId, const std::string& masteryKey, const std::string& type, int32_t num, int32_t needNum) {
  const auto upgraded = [=, this](const UpgradeResult& reply) {
    if (reply.state == Success) PlayerHeroData::Instance().ChangeHeroMastery(heroId, masteryKey, num, -needNum);
    EventHelper::Do(OnResponse, Response{reply});
  };
  BuildingAddress::heroTraining().ask<UpgradeResult>(
      C2S_Hero_Mastery_Upgrade{heroId, masteryKey, type, num}, Callback<const UpgradeResult&>(upgraded));
}

namespace ServerMessages {

PerformingServerMessage::PerformingServerMessage() {
  onReply<Json>("C2S_ArenaRank_Get_Info", Callback<const Json&>([this](const Json& season) {
    GameData::PerformingData::Instance().InitPerforming(season);
    EventHelper::Do(OnResponseC2S_ArenaRank_Get_Info);
  }));
}

void PerformingServerMessage::SendC2S_ArenaRank_Get_Info(const Callback<>& answered) {
  townHall().ask<Json>(
      C2S_ArenaRank_Get_Info(), Callback<const Json&>([answered](const Json&) { EventHelper::Do(answered); }));
}

void ZivozideThreeArmyServerMessage::SendC2S_ClimbingTower_Result(
    int32_t star, const Callback<const Gains&>& answered) {
  constexpr int32_t kWon = 3;
  if (const auto& tower = HotScriptClassMapping::ZivozideThreeArmyData; tower && star < kWon)
    tower->BattleFailCount(tower->BattleFailCount() + 1);
  townHall().ask<Gains>(C2S_ClimbingTower_Result{star}, Callback<const Gains&>([this, answered](const Gains& gains) {
    EventHelper::Do(answered, gains);
    EventHelper::Do(OnResponseC2S_ClimbingTower_Result, gains);
  }));
}

}  // namespace ServerMessages

UserArmorServerMessage::UserArmorServerMessage() {
  onReply<CraftedArmorId>("C2S_UserEquipment_Armor_Fragment",
      [this](const CraftedArmorId& made) { EventHelper::Do(OnC2S_UserEquipment_Armor_Fragment, made.instanceId); });
  onReply<ServerJsonPackage>("C2S_UserEquipment_Armor_Decompose",
      [this](const ServerJsonPackage& reply) { EventHelper::Do(OnC2S_UserEquipment_Armor_Decompose, reply.Json()); });
}
void UserArmorServerMessage::SendC2S_UserEquipment_Armor_Fragment(const std::string& armorListID) {
  townHall().send(C2S_UserEquipment_Armor_Fragment{armorListID});
}
void UserArmorServerMessage::SendC2S_UserEquipment_Armor_Decompose(const std::vector<int64_t>& guids) {
  townHall().send(C2S_UserEquipment_Armor_Decompose{guids});
}

const MemberTable<C2S_AddUnitServerMessage> kC2S_AddUnitServerMessage =
    Members<&C2S_AddUnitServerMessage::Instance, &C2S_AddUnitServerMessage::OnResponseAddUnit,
        &C2S_AddUnitServerMessage::SendAddUnitServerMessage, &C2S_AddUnitServerMessage::SendOneKeyArray>{};
const MemberTable<C2S_Hero_Mastery_UpgradeServerMessage::Response> kMasteryResponse =
    Members<&C2S_Hero_Mastery_UpgradeServerMessage::Response::data>{};
const MemberTable<C2S_Hero_Mastery_UpgradeServerMessage> kC2S_Hero_Mastery_UpgradeServerMessage =
    Members<&C2S_Hero_Mastery_UpgradeServerMessage::Instance, &C2S_Hero_Mastery_UpgradeServerMessage::Success,
        &C2S_Hero_Mastery_UpgradeServerMessage::Fail, &C2S_Hero_Mastery_UpgradeServerMessage::OnResponse,
        &C2S_Hero_Mastery_UpgradeServerMessage::Send>{};
const MemberTable<ServerMessages::PerformingServerMessage> kPerformingServerMessage =
    Members<&ServerMessages::PerformingServerMessage::Instance,
        &ServerMessages::PerformingServerMessage::OnResponseC2S_ArenaRank_Get_Info,
        taking<>(&ServerMessages::PerformingServerMessage::SendC2S_ArenaRank_Get_Info)>{};
const MemberTable<UserArmorServerMessage> kUserArmorServerMessage =
    Members<&UserArmorServerMessage::Instance, &UserArmorServerMessage::OnC2S_UserEquipment_Armor_Fragment,
        &UserArmorServerMessage::OnC2S_UserEquipment_Armor_Decompose,
        &UserArmorServerMessage::SendC2S_UserEquipment_Armor_Fragment,
        &UserArmorServerMessage::SendC2S_UserEquipment_Armor_Decompose>{};

const MemberTable<ServerMessages::ZivozideThreeArmyServerMessage> kZivozideThreeArmyServerMessage =
    Members<&ServerMessages::ZivozideThreeArmyServerMessage::Instance,
        &ServerMessages::ZivozideThreeArmyServerMessage::OnResponseC2S_ClimbingTower_Result,
        taking<int32_t>(&ServerMessages::ZivozideThreeArmyServerMessage::SendC2S_ClimbingTower_Result)>{};

}  // namespace Ostra
