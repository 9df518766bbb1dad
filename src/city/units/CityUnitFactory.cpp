#include "units/CityUnitFactory.h"

#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "heroes/HeroData.h"
#include "tables/SummonUnitTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "units/SceneUnits.h"
#include "units/Stroll.h"
#include "units/UnitVisual.h"
#include "units/UnitWalk.h"

namespace Ostra {

namespace {

using GameBattle::BaseObject;

CityUnitFactory::Unit makeUnit(const std::string& model, const std::shared_ptr<Template>& look, vec3 pos) {
  constexpr vec3 kToTheGate{0, -90, 0};
  if (!look) {
    Log::error("Not find Prefab {}", model);
    return {};
  }
  const Ref<SceneUnits> units = SceneUnits::Instance();
  const Ref<Object> made = makeObject(model, units ? Ref<Object>(units->object()) : nullptr);
  made->transform.setPosition(pos);
  made->transform.setLocalAngles(kToTheGate);
  const Ref<BaseObject> unit = made->add<BaseObject>();
  made->add<Stroll>();
  const Ref<UnitWalk> walk = made->add<UnitWalk>();
  const Ref<UnitVisual> body = made->add<UnitVisual>();
  body->attachModel(look);
  walk->speed = std::min(body->stride, 1.0f);
  OstraUtil::DetailQuality(made);
  return unit;
}

CityUnitFactory::Unit makeUnitOf(const unitTableItem& row, vec3 pos, BaseObject::Kind kind) {
  const std::string model(row.Model);
  const CityUnitFactory::Unit unit = makeUnit(model, AssetItemManager_UnitModel::Instance().GetAssetItem(model), pos);
  if (unit) unit->InitAI(kind, BaseObject::Camp::Enemy, std::string(row.ListID), false);
  return unit;
}

}  // namespace

CityUnitFactory::Unit CityUnitFactory::CreateDefencePeople(const std::string& clientName, vec3 pos) {
  if (GameConfigManager::IsGameEditor()) return {};
  if (const unitTableItem* const row = TableHelper::GetSoldierByClientNameAndLevel(clientName, 1))
    return makeUnitOf(*row, pos, BaseObject::Kind::People);
  Log::error("CreateDefencePeople  is not find UnitTableItem  {}", clientName);
  return {};
}

CityUnitFactory::Unit CityUnitFactory::AddSoldier(vec3 pos, const std::string& unitListID) {
  if (const unitTableItem* const row = ExcelData::GetunitTableItem(unitListID))
    return makeUnitOf(*row, pos, BaseObject::Kind::Zabing);
  Log::error("Not find heroTable {}", unitListID);
  return {};
}

const unitTableItem* CityUnitFactory::SummonedBy(const BuildingData& building) {
  const SummonUnitTableItem* const row =
      building.Summon.empty() ? nullptr : ExcelData::GetSummonUnitTableItem(building.Summon);
  return row ? TableHelper::GetSoldierByClientNameAndLevel(row->UnitCodename, row->UnitLevel) : nullptr;
}

CityUnitFactory::Unit CityUnitFactory::CreateDefencePlayer(
    vec3 pos, bool isOutCity, const std::shared_ptr<HeroData>& hero) {
  const bool isSenior = hero->heroTableItem && hero->heroTableItem->UniorHer == 1;
  const auto look = isSenior ? AssetItemManager_HeroModel::Instance().GetAssetItem(hero->Model)
                             : AssetItemManager_UnitModel::Instance().GetAssetItem(hero->Model);
  const Unit unit = makeUnit(hero->Model, look, pos);
  if (!unit) return {};
  unit->HeroData = hero;
  unit->GUID = hero->GUID;
  unit->InitAI(BaseObject::Kind::Hero, BaseObject::Camp::Enemy, hero->ListID, isOutCity);
  return unit;
}

}  // namespace Ostra
