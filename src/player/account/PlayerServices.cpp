#include "account/PlayerServices.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "account/ServerNotifyMessageHandle.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "heroes/FeatTalentData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerArmorData.h"
#include "state/CityHooks.h"
#include "state/PlayerActivityData.h"
#include "state/PlayerEquipmentData.h"

namespace Ostra {

namespace {

PlayerInfo::Building buildingOf(const std::string& tid) {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  return city ? city->GetBuildingDataByBuildTID(tid) : nullptr;
}

int32_t highestLevel(const std::string& codeName) {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  int32_t highest = -1;
  if (city)
    for (const auto& building : city->GetBuildingDatasByBuildCodeName(codeName))
      highest = std::max(highest, building->level);
  return highest;
}

int32_t heldNumber(ShowItemType kind) {
  switch (kind) {
    case ShowItemType::Hero: return GameData::PlayerHeroData::Instance().Length();
    case ShowItemType::Soldier: return GameData::PlayerSoldierData::Instance().Length();
    case ShowItemType::Equipment: return GameData::PlayerEquipmentData::Instance().Length();
    case ShowItemType::Arm: {
      const auto& armour = HotScriptClassMapping::PlayerArmorData;
      return armour ? armour->CountPieces() : 0;
    }
    default: return 0;
  }
}

bool isFeatLawReady() {
  const FeatTalentData& feats = FeatTalentData::Instance();
  const auto isLearnt = [](const auto& law) { return law.second->CurLevel > 0; };
  return feats.CheckFeatLawLock().empty() && feats.FeatLawRunName.empty() &&
         std::ranges::any_of(feats.FeatLawtDic, isLearnt);
}

void assignCityHooks() {
  CityHooks& hooks = cityHooks();
  hooks.buildingLevel = [](const std::string& tid) {
    const auto building = buildingOf(tid);
    return building ? building->level : 0;
  };
  hooks.buildingId = [](const std::string& tid) {
    const auto building = buildingOf(tid);
    return building ? building->Guid : 0;
  };
  hooks.buildingRow = [](const std::string& tid) {
    const auto building = buildingOf(tid);
    return building ? building->ListID : "";
  };
  hooks.levelByCodeName = &highestLevel;
  hooks.heldNumber = &heldNumber;
  hooks.isFeatLawReady = &isFeatLawReady;
}

constexpr StartupStep kServices[] = {
    {"hooks for data of the loaded city", &assignCityHooks},
    {"the player's data", [] { PlayerInfo::Instance().Init(); }},
    {"messages that the server sends by itself",
        [] {
          ServerNotifyMessageHandle::Instance().Init();
          ActivityMessageHandle::Instance();
        }},
};

}  // namespace

std::span<const StartupStep> playerServices() { return kServices; }

}  // namespace Ostra
