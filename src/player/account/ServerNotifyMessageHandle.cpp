#include "account/ServerNotifyMessageHandle.h"

#include "account/PlayerInfo.h"
#include "account/ServerDataSynchronizeManager.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/RunTimer.h"
#include "net/Messages.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "state/BuffContainer.h"
#include "state/CityPropertyValueData.h"
#include "state/EventData.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/RecordData.h"
#include "state/UserBuffManager.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"
#include "ui/Screens.h"
#include "world/Log.h"

namespace Ostra {

using ServerDataSynchronize::ReqPushVO, ServerDataSynchronize::ServerDataSynchronizeManager;

void ServerNotifyMessageHandle::Init() {
  onReply<int64_t>("C2S_Get_Server_Time_Push", {this, &ServerNotifyMessageHandle::handleServerTime});
  onReply<ReqPushVO>(
      "C2S_Add_Push", [](const ReqPushVO& gains) { ServerDataSynchronizeManager::Instance().Add(gains); });
  onReply<ReqPushVO>(
      "C2S_Cost_Push", [](const ReqPushVO& costs) { ServerDataSynchronizeManager::Instance().Cost(costs); });
  onReply<Json>("C2S_Get_Point_Count", {this, &ServerNotifyMessageHandle::handlePointCount});
  onReply<CityValueMessage>("C2S_Remember_Time_Push",
      [](const CityValueMessage& message) { GameData::CityPropertyValueData::Instance().Update(message); });
  onReply<ServerJsonPackage>("S2C_City_Attacked", {this, &ServerNotifyMessageHandle::handleCityAttacked});
  onReply<std::string>("S2C_Raid_Broken_Off", {this, &ServerNotifyMessageHandle::handleRaidBrokenOff});
  onReply<Json>("C2S_Affair_Push", {this, &ServerNotifyMessageHandle::handleAffairs});
}

void ServerNotifyMessageHandle::handleServerTime(const int64_t& milliseconds) {
  const auto apart = PlayerInfo::Instance().NewServerTime() - TimeHelper::JavaLongTimeToDateTime(milliseconds);
  Log::info("本地记录时间和服务器晚{}秒", std::chrono::duration_cast<std::chrono::seconds>(apart).count());
}

// Servers send the number of points as a text or as a number.
void ServerNotifyMessageHandle::handlePointCount(const Json& points) {
  if (needText(points, "codename") != TokenType::Pnt_AP) return;
  auto held = player().GetPoints(TokenType::Pnt_AP);
  held.num = needInt(points, "curPoint");
  player().SetPoints(TokenType::Pnt_AP, held);
}

void ServerNotifyMessageHandle::handleAffairs(const Json& events) {
  GameData::EventData::Instance().InitEventList(events);
  EventHelper::Do(OnResponseC2S_Affair_Push);
}

// Shows a message outside battles. It waits for the end of a scene change, which would close it, and until an open
// message is closed, which it would replace.
static Routine tell(std::string title, std::string content) {
  using KvLib::GameSceneManager, KvLib::GameSceneType, KvLib::LoadGameSceneStatus;
  co_await nextFrame();  // the server's next message may start a battle
  co_await until([] {
    const GameSceneManager& scenes = GameSceneManager::Instance();
    return !session().isLogin() ||
           (scenes.CurSceneType() != GameSceneType::LoginScene && !isBattle(scenes.CurSceneType()) &&
               scenes.Status() != LoadGameSceneStatus::Loading && !screens().IsShow("Dialog_MessageUI"));
  });
  if (session().isLogin()) hooks().alert({.title = title, .content = content});
}

void ServerNotifyMessageHandle::handleCityAttacked(const ServerJsonPackage& report) {
  const auto attack = readReply<MyCityStatus>(report);
  if (!attack.start) {
    applyRaidDamage(attack);
    if (const Json* const raid = member(report.Data(), "raid")) battleHooks().wasRaided(*raid);
    setShieldEnd(attack.sheild);
  }
  GameData::MyCityStatusData::Instance().SetDefend(attack);
  if (attack.start) return;
  RunTimer::Instance().start(tell(LanguageManager::GetLanguageText("ui_tips_01"),
      LanguageManager::GetLanguageText("ui_tips_00", {attack.gold, attack.oil})));
}

void ServerNotifyMessageHandle::handleRaidBrokenOff(const std::string& opponent) {
  RunTimer::Instance().start(tell(LanguageManager::GetLanguageText("UI_Report_Title"),
      LanguageManager::GetLanguageText("UI_Raid_BrokenOff", {opponent})));
}

void ServerNotifyMessageHandle::applyRaidDamage(const MyCityStatus& attack) {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  if (!city) return;
  for (const auto& lost : attack.produceLost)
    if (const auto building = city->GetByBuildID(lost.id)) building->ReSetProduceInfo(lost.remain);
  if (const auto gate = city->GetChengmen())
    gate->RecoverEndTime = TimeHelper::JavaLongTimeToDateTime(attack.gateEndTime);
}

void ServerNotifyMessageHandle::setShieldEnd(int64_t endTime) {
  auto& buffs = GameData::ServerBuffData::Instance();
  if (const auto shield = buffs.GetBuffByAction(UserBuff::BuffAction::BUFF_TYPE_SHIELD))
    return void(shield->endTime = endTime);
  const auto shield = std::make_shared<BuffData>();
  shield->codename = UserBuff::BuffAction::BUFF_TYPE_SHIELD;
  shield->scope = "City";
  shield->startTime = session().serverNowMilliseconds();
  shield->endTime = endTime;
  buffs.AddBuff(shield);
}

const MemberTable<ServerNotifyMessageHandle> kServerNotifyMessageHandle = Members<&ServerNotifyMessageHandle::Instance,
    &ServerNotifyMessageHandle::OnResponseC2S_Affair_Push, &ServerNotifyMessageHandle::Init>{};

}  // namespace Ostra
