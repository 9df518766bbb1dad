#include "heroes/HeroServerMessage.h"

#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/Heroes.h"
#include "net/messages/ServerRecords.h"

namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;

auto& heroes() { return GameData::PlayerHeroData::Instance(); }
void refreshPanels() { KvEventManager::Inst().CallEvent("InternalHeroCtrl.RefreshHeroInfo"); }
void showRefund(const Gains& gains) {
  EventHelper::Do(HeroServerMessage::Instance().OnShowGetItem, QDNWDef::DefInstance::createDefReqs(gains));
}

}  // namespace

void HeroServerMessage::SendC2S_Trainhero_Train_Hero_Rebirth(HeroRebirthType kind, const HeroData& hero) {
  const int64_t id = hero.GUID;
  BuildingAddress::heroTraining().ask<Gains>(
      C2S_Trainhero_Train_Hero_Rebirth{id, static_cast<int32_t>(kind)}, [id, kind](const Gains& gains) {
        showRefund(gains);
        heroes().DisPoseRebirth(id, kind);
        refreshPanels();
      });
}

void HeroServerMessage::SendC2S_Trainhero_Train_Hero_Awaken(const HeroData& hero, int32_t addLevel) {
  BuildingAddress::heroTraining().send(C2S_Trainhero_Train_Hero_Awaken{hero.GUID, addLevel});
  heroes().ChangeAwakeLevel(hero.GUID, addLevel);
  refreshPanels();
}

void HeroServerMessage::SendC2S_Trainhero_Train_Hero_Resolve(const HeroData& hero) {
  BuildingAddress::heroTraining().ask<Gains>(C2S_Trainhero_Train_Hero_Resolve{hero.GUID}, &showRefund);
}

const MemberTable<HeroServerMessage> kHeroServerMessage = Members<&HeroServerMessage::Instance,
    &HeroServerMessage::OnShowGetItem, &HeroServerMessage::SendC2S_Trainhero_Train_Hero_Rebirth,
    &HeroServerMessage::SendC2S_Trainhero_Train_Hero_Awaken,
    &HeroServerMessage::SendC2S_Trainhero_Train_Hero_Resolve>{};

}  // namespace Ostra
