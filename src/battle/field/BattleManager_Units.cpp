#include "ai/FighterAI.h"
#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "assets/PoolManager.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "field/BattleManager.h"
#include "field/BattleScene.h"
#include "fighters/FighterAnimator.h"
#include "fighters/Movement.h"
#include "fighters/UnitPositions.h"
#include "ground/CurrentScene.h"
#include "ground/FreeUnitPositionFinder.h"
#include "ground/GridQueries.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "physics/Collider.h"
#include "record/Recorder.h"
#include "tables/ExcelData.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "town/EngineBuilding.h"
#include "units/SceneUnits.h"
#include "units/UnitCombineManager.h"
#include "units/UnitVisual.h"

// Adds units to a battle. Heroes and soldiers are new objects, only their models are reused. Buildings, and the archers
// on towers, are objects of the city that become fighters.
namespace Ostra::GameBattle {

using Kind = BaseObject::Kind;
using Camp = BaseObject::Camp;

namespace {

using Look = std::shared_ptr<Template>;

Look modelTemplateOf(const HeroData& hero) {
  const bool isSenior = hero.heroTableItem && hero.heroTableItem->UniorHer == 1;
  return isSenior ? AssetItemManager_HeroModel::Instance().GetAssetItem(hero.Model)
                  : AssetItemManager_UnitModel::Instance().GetAssetItem(hero.Model);
}

// Creates a fighter with a model and an AI. The caller then initialises it as a certain hero or soldier.
Ref<Fighter> createFighter(const std::string& model, const Look& look, vec3 place) {
  constexpr vec3 kToTheGate{0, -90, 0};
  if (!look) {
    Log::error("Not find Prefab {}", model);
    return {};
  }
  const Ref<SceneUnits> units = SceneUnits::Instance();
  const Ref<Object> made = makeObject("e_" + model, units ? Ref<Object>(units->object()) : nullptr);
  made->transform.setPosition(place);
  made->transform.setLocalAngles(kToTheGate);
  const Ref<Fighter> fighter = made->add<Fighter>();
  made->add<FighterAI>();
  made->add<FighterAnimator>();
  made->add<UnitVisual>()->attachModel(look, model);
  return fighter;
}

bool isBeforeGate() { return CurrentScene::CurBattleStage() == BattleStage::OutCastle; }

vec3 onGround(vec3 place) {
  return {
      place.x, GridQueries::SceneHeight() + static_cast<float>(GridQueries::GetGridHeight(place.x, place.z)), place.z};
}

}  // namespace

BattleManager::Unit BattleManager::join(Unit unit, BattleUnits::List& side) {
  side.push_back(unit);
  scene_->AddUnit(unit);
  return unit;
}

// --- The city.

void BattleManager::AddBuilding(BuildingInfo& building) {
  if (!scene_ || !scene_->hasFight()) return;
  BuildingData& record = *building.data;
  const Ref<Object> body = building.object().child("Build");
  if (record.tid == BuildTID::ShenJiang) {
    const bool isOfCampaign = CurrentScene::CurBattleType() == BattleType::PVE;
    const bool isFoundCamp = CurrentScene::scene_status() == KvLib::GameSceneType::PveScene && !isOfCampaign;
    if (isFoundCamp) return;  // altars of a camp that the search for opponents found are only scenery
    body->setActive(false);
    building.unSetBuilding();  // frees the cells, because the building is invisible
    if (!record.AssocHeroData) return;
    if (const Unit hero = AddDefendArmy(body->transform.position(), record.AssocHeroData))
      hero->SetFatherBuild(building, 0);
    return;
  }
  const bool isGateWall = record.tid == BuildTID::GATEWALL;
  const Unit fighter = OstraUtil::TouchComponent<Fighter>(body);
  OstraUtil::TouchComponent<FighterAI>(body);
  fighter->BuildData = building.data;
  fighter->InitAI(record.DefAI, Kind::Building, Camp::Enemy, record.ListID, static_cast<float>(building.gridW));
  if (isGateWall) return;  // AddEnemysWall adds the segments of the gate wall to the battle
  join(fighter, battleUnits().AllEnemys);
  if (const Ref<Object> guard = body->child("Body/Guard")) AddGuard(guard);
  if (record.tid == BuildTID::Wall) return;  // walls don't count for the result
  ++buildings;
  MaxLifeNew += record.ScoreBuilding;
  battleUnits().Enemys.push_back(fighter);
}

// Turns the archer on a tower into a fighter. Until now, the archer was only a part of the tower's model.
void BattleManager::AddGuard(Ref<Object> guard) {
  constexpr int32_t kAIOfGuards = 4;
  const Unit fighter = OstraUtil::TouchComponent<Fighter>(guard);
  OstraUtil::TouchComponent<FighterAI>(guard);
  UnitVisual::showSide(*guard, true);
  fighter->InitAI(kAIOfGuards, Kind::Child, Camp::Enemy, "");
  join(fighter, battleUnits().Children);
  fighter->StartAI(true);
}

void BattleManager::AddEnemysWall(Ref<Object> segment) {
  const Unit wall = segment ? Unit(segment->component<Fighter>()) : Unit();
  if (!wall || std::ranges::count(battleUnits().AllEnemys, wall)) return;
  wall->groupType = Camp::Enemy;
  join(wall, battleUnits().AllEnemys);
}

BattleManager::Unit BattleManager::AddDefendArmy(vec3 place, const Hero& hero) {
  const Unit unit = createFighter(hero->Model, modelTemplateOf(*hero), onGround(place));
  if (!unit) return {};
  unit->InitHeroAttr(hero);
  unit->InitAI(hero->EnemyInnerType, Kind::Hero, Camp::Enemy, hero->ListID);
  battleUnits().DefArmy.push_back(unit);
  battleUnits().DefHeroAndSoldier.push_back(unit);
  return join(unit, battleUnits().AllEnemys);
}

// --- The player.

BattleManager::Unit BattleManager::AddHeroPlayer(vec3 place, const Hero& hero, bool showEffect) {
  constexpr const char* kArrival = "Spell/Effect_Hero_chuchang";
  constexpr float kSeconds = 2;
  constexpr int32_t kTwoCells = 2;
  const bool isOutCity = isBeforeGate();
  const vec3 free =
      GridQueries::mimiVector + (isOutCity ? FreeUnitPositionFinder::FindNearPosOutCityCanPut(place, kTwoCells)
                                           : FreeUnitPositionFinder::FindNearPosCanPut(place, kTwoCells));
  const Unit unit = createFighter(hero->Model, modelTemplateOf(*hero), free);
  if (!unit) return {};
  unit->InitHeroAttr(hero);
  unit->BlockSize = hero->ModelRadius;
  // FindNearPosCanPut can return a cell with an obstacle, such as a fountain. So the hero gets the nearest free
  // position.
  if (!isOutCity)
    if (const auto room = UnitPositions::Instance().nearestFree(unit->movement->place(), *unit))
      unit->movement->PutAt(*room);
  unit->InitAI(
      isOutCity ? hero->MyOutsiderType : hero->MyInnerType, Kind::Hero, Camp::Self, hero->ListID, 0, isOutCity);
  AutoBattleDic[hero->GUID] = GameBattleHelper::GetHeroBattleAutoSkill(hero->GUID);
  join(unit, battleUnits().Players);
  unit->StartAI(true);
  if (showEffect)
    PoolInstantiater::UnSpawn(true, PoolInstantiater::Spawn(kArrival, unit->transform().position()), kSeconds);
  if (isOutCity && battleUnits().OutBattleEnemeys.empty()) {
    CaculateStars(false);
    OutCityOver(true);
  }
  return unit;
}

BattleManager::Unit BattleManager::AddSoldier(
    const std::string& unitListID, vec3 place, Camp camp, bool outCity, bool isGateHeroReturn) {
  const unitTableItem* const row = ExcelData::GetunitTableItem(unitListID);
  if (!row) {
    Log::error("Not find heroTable {}", unitListID);
    return {};
  }
  const std::string model(row->Model);
  const bool isOutCity = outCity && isBeforeGate(), isEnemy = camp == Camp::Enemy;
  const Unit unit = createFighter(model, AssetItemManager_UnitModel::Instance().GetAssetItem(model),
      isOutCity ? vec3(place.x, ground().OutSideMapCenter.y, place.z) : onGround(place));
  if (!unit) return {};
  const int32_t aiId = isOutCity ? row->MyOutsiderType : isEnemy ? row->EnemyInnerType : row->MyInnerType;
  unit->InitAI(aiId, Kind::Zabing, camp, unitListID, 0, isOutCity, isGateHeroReturn && !isOutCity);
  UnitCombineManager::Instance().CombineUnit(unit->GUID, model, unit->object(), {});
  if (isEnemy && !isOutCity) battleUnits().DefHeroAndSoldier.push_back(unit);
  join(unit, !isEnemy ? battleUnits().Players : isOutCity ? battleUnits().OutBattleEnemeys : battleUnits().AllEnemys);
  unit->StartAI(true);
  if (isEnemy) {
    constexpr float kUntilEnemiesAct = 0.5f;
    unit->component<FighterAI>()->StartAI(false);
    later(kUntilEnemiesAct, [unit] {
      if (unit && !unit->IsDie() && !battleState().isBattleOver) unit->component<FighterAI>()->StartAI(true);
    });
  }
  return unit;
}

// A tactic has no model. Only its effects are visible.
BattleManager::Unit BattleManager::AddCitySpell(const std::string& spellListID, vec3 place) {
  constexpr int32_t kAIOfTactics = 16;
  const Ref<SceneUnits> units = SceneUnits::Instance();
  const Ref<Object> made = makeObject(spellListID, units ? Ref<Object>(units->object()) : nullptr);
  made->transform.setPosition(place);
  const Unit spell = made->add<Fighter>();
  made->add<FighterAI>();
  spell->InitAI(kAIOfTactics, Kind::Spell, Camp::Self, spellListID);
  join(spell, battleUnits().Spells);
  spell->StartAI(true);
  return spell;
}

// --- The heroes outside the gate.

namespace {

// Returns the parent of the objects that mark the positions of the heroes. Creates the parent if it is missing.
Ref<Object> formationOf(KvLib::GameSceneType scene, Ref<Object> middle) {
  constexpr const char* kName = "ZhenXing_Enemy2";
  constexpr vec3 kInArena{9.18f, 0, -1.33f}, kInDrill{-2.5f, 0, 3}, kTurnInDrill{0, 15, 0};
  if (const Ref<Object> there = middle->child(kName)) return there;
  const bool isArena = scene == KvLib::GameSceneType::Arena, isDrill = scene == KvLib::GameSceneType::PerformingScene;
  const char* const points = isArena ? "ZhenxingArena" : isDrill ? "ZhenxingPerforming" : "Zhenxing_Enemy2";
  const auto look = AssetItemManager_ScenePrefab::Instance().GetAssetItem(points);
  if (!look) return {};
  const Ref<Object> made = WEFTHelper::AddChild(middle, look);
  made->name = kName;
  if (isArena) made->transform.setLocalPosition(kInArena);
  if (isDrill) {
    made->transform.setLocalPosition(kInDrill);
    made->transform.setLocalAngles(kTurnInDrill);
  }
  return made;
}

}  // namespace

void BattleManager::LoadOutCity() {
  constexpr bool kOutCity = true;
  const Ref<Object> middle = ground().outCenterTran;
  if (!middle) return Log::warning("没有找到 OutSideCityCenter");
  outCitySelfHeroDieNum = 0;
  const KvLib::GameSceneType scene = scene_->SceneType();
  const bool isDrill = scene == KvLib::GameSceneType::PerformingScene;
  const Ref<Object> formation = formationOf(scene, middle);
  const auto city = BattleData::Instance().Defender->PlayerMapRawData;
  if (!formation || !city || city->GridRawDatas.size() < 2) return;
  const auto& heroes = city->GridRawDatas[1].Items;
  for (size_t i = 0; i < heroes.size(); ++i) {
    const Hero& hero = heroes[i].ItemHeroData;
    const Ref<Object> point = formation->child(fmt::format("{}{}", isDrill ? "gate" : "player", i));
    if (!hero || !point) continue;
    vec3 place = point->transform.position();
    place.y = middle->transform.position().y;
    const Unit unit = createFighter(hero->Model, modelTemplateOf(*hero), place);
    if (!unit) continue;
    unit->object().name = fmt::format("gate{}", i);
    unit->InitHeroAttr(hero);
    unit->InitAI(hero->EnemyOutsiderType, Kind::Hero, Camp::Enemy, hero->ListID, 0, kOutCity);
    join(unit, battleUnits().OutBattleEnemeys);
    EventHelper::Do(LoadOutCityEvent);
  }
}

// --- For scripts.

namespace {

Ref<Fighter> anyHero(const BattleUnits::List& side) {
  BattleUnits::List heroes;
  std::ranges::copy_if(
      side, std::back_inserter(heroes), [](const auto& unit) { return unit && unit->ObjType == Kind::Hero; });
  const int32_t drawn = service<Random>().whole(0, static_cast<int32_t>(heroes.size()));
  return heroes.empty() ? nullptr : heroes[static_cast<size_t>(drawn)];
}

}  // namespace

BattleManager::Unit BattleManager::AddExploreHero(
    vec3 place, const std::string& heroListID, Kind kind, const Hero& hero) {
  if (!hero || !ExcelData::HasheroListID(heroListID)) return {};
  const Unit unit = createFighter(hero->Model, modelTemplateOf(*hero), place);
  if (!unit) return {};
  unit->InitHeroAttr(hero);
  unit->InitAI(hero->MyInnerType, kind, Camp::Self, heroListID);
  unit->object().name = fmt::format("{}{}", hero->Model, unit->GUID);
  return unit;
}

Ref<CapsuleCollider> BattleManager::AddCollider(Ref<Object> object, bool isTrue) {
  constexpr float kRadius = 1.25f, kHeight = 3.15f;
  constexpr vec3 kMiddle{0, 1.47f, 0};
  if (!isTrue) {
    OstraUtil::RemoveComponent<CapsuleCollider>(object);
    return {};
  }
  const Ref<CapsuleCollider> body = OstraUtil::TouchComponent<CapsuleCollider>(object);
  body->setSize(kRadius, kHeight);
  body->setCenter(kMiddle);
  return body;
}

void BattleManager::AddCollider(bool isTrue) {
  for (const Unit& enemy : battleUnits().OutBattleEnemeys)
    if (enemy) AddCollider(&enemy->object(), isTrue);
}

const MemberTable<BattleManager> kBattleManager = {
    Members<&BattleManager::Instance, &BattleManager::AddExploreHero,
        taking<Ref<Object>, bool>(&BattleManager::AddCollider), taking<bool>(&BattleManager::AddCollider),
        &BattleManager::LoadOutCityEvent, &BattleManager::OnBattleStart, &BattleManager::OnBattleStarChange,
        &BattleManager::OnBattleEnd>{},
    {"GetEnemyRandomHero", +[] { return anyHero(battleUnits().AllEnemys); }},  // null: there is no hero
    {"GetPlayerRandomHero", +[] { return anyHero(battleUnits().Players); }},
};

}  // namespace Ostra::GameBattle
