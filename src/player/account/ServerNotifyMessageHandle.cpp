#include "account/ServerNotifyMessageHandle.h"

#include "account/PlayerInfo.h"
#include "account/ServerDataSynchronizeManager.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "net/Messages.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "state/BuffContainer.h"
#include "state/CityPropertyValueData.h"
#include "state/EventData.h"
#include "state/PlayerData.h"
#include "state/RecordData.h"
#include "state/UserBuffManager.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"
#include "world/Log.h"

namespace Ostra {

using ServerDataSynchronize::ReqPushVO, ServerDataSynchronize::ServerDataSynchronizeManager;

static constexpr const char* kRaided = "ui_tips_01";

void ServerNotifyMessageHandle::Init() {
  onReply<int64_t>("C2S_Get_Server_Time_Push", {this, &ServerNotifyMessageHandle::handleServerTime});
  onReply<ReqPushVO>(
      "C2S_Add_Push", [](const ReqPushVO& gains) { ServerDataSynchronizeManager::Instance().Add(gains); });
  onReply<ReqPushVO>(
      "C2S_Cost_Push", [](const ReqPushVO& costs) { ServerDataSynchronizeManager::Instance().Cost(costs); });
  onReply<PointStock>("C2S_Get_Point_Count", {this, &ServerNotifyMessageHandle::handlePointCount});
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

void ServerNotifyMessageHandle::handlePointCount(const PointStock& points) {
  if (points.codename != TokenType::Pnt_AP) return;
  auto held = player().GetPoints(points.codename);
  held.num = jsonInteger<int32_t>(Json(points.curPoint));
  player().SetPoints(points.codename, held);
}

void ServerNotifyMessageHandle::handleAffairs(const Json& events) {
  GameData::EventData::Instance().InitEventList(events);
  EventHelper::Do(OnResponseC2S_Affair_Push);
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
  const bool hasLost = attack.gold > 0 || attack.oil > 0;
  showInCity(kRaided, LanguageManager::GetLanguageText(
                          hasLost ? "ui_tips_00" : "ui_tips_02", {attack.gold, attack.oil, attack.attackName}));
}

void ServerNotifyMessageHandle::handleRaidBrokenOff(const std::string& opponent) {
  showInCity("UI_Report_Title", LanguageManager::GetLanguageText("UI_Raid_BrokenOff", {opponent}));
}

// Shows a message in the city. During a battle or a change of scenes the message waits for the next scene other than a
// battle, because a change of scenes closes all dialogs.
void ServerNotifyMessageHandle::showInCity(const std::string& title, const std::string& message) {
  unread_[title] = message;
  const auto tell = [this, title] {
    std::vector<std::string> all;
    for (const auto& [_, each] : unread_) all.push_back(each);
    const std::string heading = LanguageManager::GetLanguageText(title),
                      content = fmt::format("{}", fmt::join(all, "\n"));
    if (!unread_.contains(kRaided))
      return hooks().alert(
          {.title = heading, .content = content, .onConfirm = [this] { unread_.clear(); }, .closingConfirms = true});
    hooks().confirm({.title = heading,
        .content = content,
        .onAnswer =
            [this](bool wantsRevenge) {
              unread_.clear();
              if (wantsRevenge) hooks().show("Panel_BattleReport", {});  // this screen lists all attackers
            },
        .okButton = LanguageManager::GetLanguageText("UI_Report_Revenge"),
        .cancelButton = LanguageManager::GetLanguageText("UI_MessageUI_02")});
  };
  auto& scenes = KvLib::GameSceneManager::Instance();
  using KvLib::GameSceneType, KvLib::LoadGameSceneStatus;
  const auto isBattle = [](GameSceneType scene) { return scene >= GameSceneType::Arena; };
  const GameSceneType here = scenes.CurSceneType();
  if (!isBattle(here) && here != GameSceneType::LoginScene && scenes.Status() != LoadGameSceneStatus::Loading)
    return tell();
  nextCityScene_ = scenes.OnLoadFinished.add([this, tell, isBattle](GameSceneType scene) {
    if (isBattle(scene)) return;
    const Subscription last = std::move(nextCityScene_);
    if (scene == GameSceneType::LoginScene) return unread_.clear();  // the player was led back to the login
    tell();
  });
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
  shield->buffId = "Buff_Shield";  // a row of the table Buff; the service gives the same buff
  shield->scope = "City";
  shield->startTime = session().serverNowMilliseconds();
  shield->endTime = endTime;
  buffs.AddBuff(shield);
}

const MemberTable<ServerNotifyMessageHandle> kServerNotifyMessageHandle = Members<&ServerNotifyMessageHandle::Instance,
    &ServerNotifyMessageHandle::OnResponseC2S_Affair_Push, &ServerNotifyMessageHandle::Init>{};

}  // namespace Ostra
