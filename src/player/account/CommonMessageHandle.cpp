#include "account/CommonMessageHandle.h"

#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/KvEventManager.h"
#include "heroes/BuildingAddress.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "net/XqProtocol.h"
#include "net/messages/City.h"
#include "scenes/SceneHooks.h"
#include "state/PlayerDataReset.h"
#include "state/RecordData.h"

namespace Ostra {

using HotScript::UI::Param::Panel_WorldMapParam;

namespace {

std::string addressOf(const WebServiceUrl& service, int64_t userLongId) {
  return service({userLongId, GameHelper::GetServerID(userLongId)});
}

KvLib::GameSceneManager& scenes() { return KvLib::GameSceneManager::Instance(); }

void showCity() {
  if (const auto scene = sceneHooks().cityScene()) scenes().LoadScene2(scene, scenes().kClouds);
}

const PlayerDataReset kReturnScreens({.clear = [] {
  CommonMessageHandle& messages = CommonMessageHandle::Instance();
  reset(messages.IsExpeditionVisit, messages.ComeBackTo, messages.IsOpenShop, messages.IsOpenExplorer);
}});

}  // namespace

CommonMessageHandle::CommonMessageHandle() {
  PlayerInfo::Instance().OnLogout += {this, &CommonMessageHandle::handleOnLogout};
}

void CommonMessageHandle::SendOnC2S_Return_Home() {
  KvEventManager::Inst().CallEvent("BattleScene.GoHome");
  BuildingAddress::townHall().ask<ServerJsonPackage>(C2S_Return_Home(), {this, &CommonMessageHandle::handleReturnHome});
}

void CommonMessageHandle::SendOnC2S_Get_Point_Count() {
  BuildingAddress::townHall().send(C2S_Get_Point_Count{TokenType::Pnt_AP});
}

void CommonMessageHandle::handleReturnHome(const ServerJsonPackage& reply) {
  PlayerInfo::Instance().InitFromLoginJson(reply, {this, &CommonMessageHandle::goHome});
}

void CommonMessageHandle::goHome() {
  if (const auto& clan = HotScriptClassMapping::ClanData; clan && clan->IsClanLogin()) {
    clan->IsClanLogin(false);
    return scenes().LoadHotScene("HotScript.GameScene.Clan.ClanScene");
  }
  onCityLoaded_ = nullptr;
  const std::string screen = std::exchange(ComeBackTo, {});
  const bool isCityBattle = std::exchange(isCityBattle_, false);
  if (isCityBattle)
    onCityLoaded_ = [mission = selectMissonListId_] {
      hooks().show("Panel_WorldMap", {std::make_shared<Panel_WorldMapParam>(
                                         Panel_WorldMapParam{.MoveToMissionListID = mission, .IsClick = true})});
    };
  else if (std::exchange(IsExpeditionVisit, false))
    onCityLoaded_ = [] { hooks().show("Dialog_Expedition", {}); };
  else if (!screen.empty())
    onCityLoaded_ = [screen] { hooks().show(screen, {}); };

  scenes().OnLoadFinished -= {this, &CommonMessageHandle::handleOnLoadFinished};
  if (onCityLoaded_) scenes().OnLoadFinished += {this, &CommonMessageHandle::handleOnLoadFinished};
  showCity();
  if (!isCityBattle) EventHelper::Do(OnC2S_Return_Home);
}

void CommonMessageHandle::handleOnLogout() {
  answered_.clear();
  isCityBattle_ = false;
}

void CommonMessageHandle::handleOnLoadFinished(KvLib::GameSceneType) {
  scenes().OnLoadFinished -= {this, &CommonMessageHandle::handleOnLoadFinished};
  EventHelper::Do(std::exchange(onCityLoaded_, nullptr));
}

void CommonMessageHandle::GetHttp(const std::string& address, const OnText& answered) {
  AddGetHttpHandleFunc(address, answered);
  HttpMessage::RequestHttp(address, "GET", "", [address, this](const std::string& answer) {
    if (const auto waiting = answered_.extract(address)) waiting.mapped()(answer);
  });
}

void CommonMessageHandle::RequestVisitPlayer(int64_t userLongId, bool isCityBattle, const std::string& missionListId) {
  isCityBattle_ = isCityBattle;
  selectMissonListId_ = missionListId;
  GetHttp(addressOf(ServerPath::VisitPlayer, userLongId), [](const std::string& city) {
    PlayerInfo::Instance().InitFormVisitPlayerJson(ServerJsonPackage(city), &showCity);
  });
}

void CommonMessageHandle::RequestVisitRecord(int64_t userLongId, const PlayerSummary& shown) {
  GetHttp(addressOf(ServerPath::VisitRecord, userLongId), [shown](const std::string& text) {
    const auto record = std::make_shared<GameData::RecordResponse>();
    XqProtocol::StrictReading reading("a player's record of battles");
    TypeConverter<GameData::RecordResponse>::read(parseJson(text, reading.source()), *record, reading);
    hooks().show("Dialog_PlayerMilitaryExploits",
        {record, shown.type, shown.rank, shown.playerName, shown.vipLevel, shown.num, shown.title, shown.head});
  });
}

const MemberTable<CommonMessageHandle> kCommonMessageHandle = {
    Members<&CommonMessageHandle::Instance, &CommonMessageHandle::OnC2S_Return_Home,
        &CommonMessageHandle::SendOnC2S_Return_Home, &CommonMessageHandle::SendOnC2S_Get_Point_Count,
        &CommonMessageHandle::RequestVisitPlayer, &CommonMessageHandle::AddGetHttpHandleFunc,
        &CommonMessageHandle::RemoveGetHttpHandleFunc, &CommonMessageHandle::IsExpeditionVisit,
        &CommonMessageHandle::ComeBackTo>{},
    {"ShowExpetion", +[](KvLib::GameSceneType) { hooks().show("Dialog_Expedition", {}); }},
    {"RequestVisitRecord",
        +[](const NotNull<CommonMessageHandle>& common, int64_t userLongId, int32_t type, int32_t rank,
             std::string name, int32_t vipLevel, int32_t num, std::string title, std::string head) {
          common->RequestVisitRecord(userLongId, {type, rank, name, vipLevel, num, title, head});
        }},
};

}  // namespace Ostra
