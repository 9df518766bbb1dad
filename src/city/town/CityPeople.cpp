#include "town/CityPeople.h"

#include <set>

#include "account/PlayerInfo.h"
#include "buildings/BuildHelper.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "ground/GameSceneHelper.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"
#include "heroes/LineupServerMessage.h"
#include "heroes/PlayerHeroData.h"
#include "physics/Collider.h"
#include "rules/DefendingHeroCount.h"
#include "rules/Stairs.h"
#include "tables/buildingsTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "ui/Screens.h"
#include "units/CityUnitFactory.h"
#include "units/SceneUnits.h"
#include "units/UnitWalk.h"

namespace Ostra {

using GameBattle::BaseObject;
using GameData::PlayerHeroData;

namespace {

using Hero = std::shared_ptr<HeroData>;

constexpr vec3 kOnAltar{0.5f, 0, 0.5f};

rules::DefendingHeroCount defenders() {
  rules::DefendingHeroCount all;
  for (const Hero& hero : PlayerHeroData::Instance().GetAllValues()) {
    if (hero->IsDefending()) ++(hero->DefendsBeforeGate() ? all.beforeGate : all.inCity);
  }
  return all;
}

// Returns the home of a villager. Two villagers live on each terrace.
std::optional<ivec2> homeOf(int32_t pos, Random& random) {
  constexpr int32_t kPlaces = 6, kOfATerrace = 2;
  const PathGrid& ways = PathGrid::current();
  if (pos < 0 || pos >= kPlaces) return std::nullopt;
  if (pos == 0) return ways.nearestCorner(vec2(random.whole(10, 20), random.whole(10, 25)));
  if (pos == 1) return ways.nearestCorner(vec2(random.whole(10, 20), random.whole(25, 50)));
  return ways.randomCorner(pos / kOfATerrace * rules::kTerrace, random);
}

const townhall_levelsTableItem* hall() { return PlayerInfo::Instance().GetPlayerTownHallInfo(); }
bool hasRoomInCity() { return defenders().hasRoomInCity(hall()); }

// Returns the numbers of the positions before the gate where heroes stand.
std::set<int32_t> takenBeforeGate() {
  std::set<int32_t> taken;
  for (const auto& [guid, record] : ground().BuildingList)
    if (record->buildingInfo) taken.insert(record->buildingInfo->ShenjiangIndex);
  return taken;
}

void copyPosition(BuildingInfo& altar, const HeroData& hero) {
  altar.data->PosX = hero.PosX;
  altar.data->PosY = hero.PosY;
}

}  // namespace

// --- Villagers.

Ref<BaseObject> CityPeople::CreateBuildingPeople(const std::string& model, bool startAi, int32_t pos) {
  const Ref<BaseObject> villager = CityUnitFactory::CreateDefencePeople(model, vec3(0));
  if (!villager) return {};
  if (const auto home = homeOf(pos, SceneUnits::Instance()->random()))
    villager->component<UnitWalk>()->PutAt(vec2(*home) * 0.5f);
  villager->StartAI(startAi);
  return villager;
}

void CityPeople::AddVillagers() {
  constexpr const char *kMan = "Uni_nancunmin", *kWoman = "Uni_nvcunmin";
  int32_t pos = 0;
  for (const char* const model : {kMan, kWoman, kMan, kWoman, kMan, kWoman}) CreateBuildingPeople(model, true, pos++);
}

// --- Heroes on their altars.

Ref<BaseObject> CityPeople::CreateBuildingHero(
    Ref<BuildingInfo> altar, int64_t heroKey, const AltarHeroOptions& options) {
  altar->AssociateHeroKey = heroKey;
  Hero hero = heroOf(*altar);
  if (!hero) hero = altar->data->AssocHeroData;  // in the city of another player
  if (!hero) {
    Log::error("======================= {}is not in the player HeroDatas", heroKey);
    return {};
  }
  const bool isNew = altar->data->IsCreate;
  altar->data->FillFromHeroData(hero);
  altar->data->IsCreate = isNew;
  const Ref<BaseObject> unit = CityUnitFactory::CreateDefencePlayer(vec3(0), options.isOutCity, hero);
  if (!unit) return {};
  unit->object().setParent(&altar->object(), Object::Keep::LocalPlace);
  unit->transform().setLocalPosition(kOnAltar);
  AddCollider(&unit->object(), true);
  unit->SetFatherBuild(altar, 0);
  unit->StartAI(options.startAi);
  altar->AssociateHero = unit;
  return unit;
}

// The collider is larger than the hero, so that a finger hits it easily.
Ref<CapsuleCollider> CityPeople::AddCollider(Ref<Object> object, bool on) {
  constexpr float kRadius = 0.6f, kHeight = 2.4f;
  if (!on) {
    OstraUtil::RemoveComponent<CapsuleCollider>(object);
    return {};
  }
  const Ref<CapsuleCollider> volume = OstraUtil::TouchComponent<CapsuleCollider>(object);
  volume->setSize(kRadius, kHeight);
  return volume;
}

Hero CityPeople::heroOf(const BuildingInfo& altar) {
  const auto& heroes = PlayerHeroData::Instance();
  if (altar.GetTID() != BuildTID::ShenJiang || altar.AssociateHeroKey == 0 || !heroes.IsInit()) return nullptr;
  return heroes.GetDataByKey(altar.AssociateHeroKey);
}

void CityPeople::ShenjiangAI(bool isOpen, Ref<BuildingInfo> altar) {
  const Hero hero = heroOf(*altar);
  if (!hero) return;
  for (const Ref<BaseObject>& unit : altar->object().componentsBelow<BaseObject>(Search::All)) {
    unit->isOutCity = altar->ShenjiangIndex > 0;
    unit->transform().setLocalPosition(kOnAltar);
    unit->StartAI(isOpen);
    unit->ResetPath();
    if (isOpen) unit->ShowBloodUI(true);
  }
}

bool CityPeople::IsCanPutHero() { return GameConfigManager::IsGameEditor() || defenders().hasRoom(hall()); }

bool CityPeople::IsCanPutInCityHero() {
  return GameConfigManager::IsGameEditor() || (IsCanPutHero() && hasRoomInCity());
}

bool CityPeople::IsCanPutOutCityHero() {
  const MapRawData::Building gate = city().GetChengmen();
  return IsCanPutHero() && gate && defenders().beforeGate < gate->staticBuild->HousingSpace;
}

void CityPeople::PlaceNewHero(int64_t heroKey) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  const Ref<BuildingInfo> altar =
      BuildingBuilder::CreateBuilding(BuildTID::ShenJiang, BuildHelper::HeroGUIDToBuildGUID(heroKey), heroKey);
  if (!altar) return;
  builder->MoveToFreePlace(altar);
  builder->SelectBuilding(altar);
}

void CityPeople::ReplaceHero(Ref<BuildingInfo> altar, int64_t heroKey) {
  const Hero old = heroOf(*altar), hero = PlayerHeroData::Instance().GetDataByKey(heroKey);
  if (!old || !hero || hero->IsDefending()) return;
  LineupServerMessage::Instance().SendC2S_Hanger_Update_Lineup(
      BattleLineupType::Defend, heroKey, old->GUID, old->PosX, old->PosY, 0);
  const ivec2 place(altar->A, altar->B);
  city().RemoveHero(old->GUID);
  BuildingObjects::discard(altar);

  const auto record = std::make_shared<BuildingData>();
  record->FillFromHeroData(hero);
  record->SetGridKey(gridKey(place.x, place.y));
  city().AddHeroData(record);
  ground().BuildingList[record->Guid] = record;
  BuildingObjects::CreateBuilding(record, true);
}

void CityPeople::leavePassage(BuildingInfo& altar) {
  if (altar.ShenjiangIndex < 1)
    BuildingObjects::PlaceBeforeGate(
        altar, GameSceneHelper::Instance()->GetGateHeroPointIndex(*altar.gridInfo, takenBeforeGate()));
}

bool CityPeople::placeHero(BuildingInfo& altar, const Hero& hero) {
  constexpr auto kDefend = BattleLineupType::Defend;
  constexpr const char* kNoRoom = "Panel_DriftMessage_BuildingHeroAllLimit";
  auto& lineup = LineupServerMessage::Instance();
  if (hero->IsDefending() && altar.ShenjiangIndex > 0) {  // only the gate's passage leads out of the city
    BuildingObjects::putBack(altar);
    return true;
  }
  leavePassage(altar);
  const int32_t x = altar.gridInfo->PX, y = altar.gridInfo->PY;
  const bool isInside = !rules::isBeforeGate({x, y});
  Hero other = PlayerInfo::Instance().GetCityHeroIdByPos(x, y);
  if (other == hero) other = nullptr;
  const Ref<BuildingInfo> theirs =
      other ? BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(other->GUID)) : nullptr;

  if (hero->IsDefending()) {
    if (other) {
      lineup.SendC2S_Hanger_Replace_Lineup(kDefend, hero->GUID, other->GUID, 0, 0, 0);
      if (theirs) moveToHero(theirs);
    } else if (isInside && hero->DefendsBeforeGate() && !hasRoomInCity()) {
      screens().DriftAlertName("Panel_DriftMessage_BuildingHeroInCityLimit");
      return false;
    } else if (hero->PosX != x || hero->PosY != y) {
      lineup.SendC2S_Hanger_Replace_Lineup(kDefend, hero->GUID, -1, x, y, 0);
    }
  } else if (!IsCanPutHero() || (isInside && !IsCanPutInCityHero())) {
    screens().DriftAlertName(IsCanPutHero() ? "Panel_DriftMessage_BuildingHeroInCityLimit" : kNoRoom);
    return false;
  } else {
    if (other) {
      lineup.SendC2S_Hanger_Update_Lineup(kDefend, hero->GUID, other->GUID, x, y, 0);
      city().RemoveHero(other->GUID);
      if (theirs) BuildingObjects::discard(theirs);
    } else {
      lineup.SendC2S_Hanger_Add_Lineup(kDefend, hero->GUID, x, y, 0);
    }
    city().AddHeroData(altar.data);
  }
  copyPosition(altar, *hero);
  return true;
}

// Moves an altar to the position where its hero now defends: a cell of the city or a position before the gate.
void CityPeople::moveToHero(Ref<BuildingInfo> altar) {
  copyPosition(*altar, *heroOf(*altar));
  BuildingObjects::putBack(*altar);
  BuildingBuilder::SetOverflow(altar, false);
  altar->setBuilding();
  ShenjiangAI(false, altar);
}

}  // namespace Ostra
