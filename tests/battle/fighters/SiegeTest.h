#pragma once

#include "../../city/town/TownTest.h"
#include "../FieldTest.h"
#include "Wav.h"
#include "camera/CameraMove.h"
#include "fighters/Health.h"
#include "fighters/Movement.h"
#include "fighters/SummonSkill.h"
#include "fighters/Targeting.h"
#include "ground/BuildingLookup.h"
#include "ground/GridQueries.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierModel.h"
#include "tables/unitTableItem.h"
#include "units/PaoTaAutoRotate.h"
#include "units/UnitVisual.h"

namespace Ostra::GameBattle {

// A city that is attacked. The stats are those of content/tables/. The skills and behaviour trees are those of
// content/GameAssets/TxtData/.
class SiegeTest : public OnField<TownTest> {
protected:
  using Kind = BaseObject::Kind;

  SiegeTest() {
    loadTables();
    loadTable("Sound", "ListID");  // an empty table: fighters have no sounds
    if (const Ref<CameraMove> camera = CameraMove::Instance()) destroyNow(camera);
    for (const std::string ruin :
        {"feixu_1_donghua", "feixu_2_donghua", "feixu_3_donghua", "ruin_2", "ruin_3", "ruin_4"})
      replaceFile(dataFolder() / "package/gameassets/sceneprefab/buildruin" / ruin,
          Archive::write({{ruin + ".template.json", "{}"}}));
    replaceFile(dataFolder() / "package/gameassets/sound/sound_prompt_defeat",
        Archive::write({{"SOUND_PROMPT_DEFEAT.wav", wav(0.1)}}));
    const std::string folder = "content/GameAssets/TxtData/";
    const auto script = [&](const std::string& name) {
      return KvLisp::RT::LoadASTTreeFromTxt(name, readFile(folder + name + ".txt").value());
    };
    UnitHelper::addCommonBehaviors(script("CommonBehaviors"));
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      const std::string name = file.path().stem();
      if (name.starts_with("unit_") || name.starts_with("hero_") || name.starts_with("shenqi_") || name == "buildings")
        UnitHelper::addUnitFile(script(name));
    }
    battleUnits().addSoldier = [this](const std::string& row, vec3 place, Camp camp, bool) {
      const vec2 at = GridQueries::WorldToGameCoordinate({place.x, place.z});
      return soldier(row, camp, at);
    };
    battleUnits().onDying += [this](Fighter& dying, auto by) { onDying(dying, by); };
  }

  // Removes a dead fighter from the lists of units. If it is a building, its cells become free.
  void onDying(Fighter& dying, Ref<GameLib::KvUnit::Unit>) {
    for (BattleUnits::List* list : {&battleUnits().Players, &battleUnits().AllEnemys, &battleUnits().DefHeroAndSoldier,
             &battleUnits().OutBattleEnemeys})
      std::erase(*list, Ref(dying));
    if (dying.buildInfo) dying.buildInfo->unSetBuilding();
  }

  static bool isGone(Ref<Fighter> fighter) { return !fighter || fighter->IsDie(); }

  Ref<Fighter> join(Ref<Fighter> fighter, Camp camp) {
    (camp == Camp::Self ? battleUnits().Players : battleUnits().AllEnemys).push_back(fighter);
    if (camp == Camp::Enemy && !fighter->IsBuilding()) battleUnits().DefHeroAndSoldier.push_back(fighter);
    scene.AddUnit(fighter);
    fighter->StartAI(true);
    return fighter;
  }

  Ref<Fighter> makeFighter(const std::string& name, vec2 place) {
    const Ref<Object> made = makeObject(fmt::format("{}_{}", name, ++made_));
    const Ref<Fighter> fighter = made->add<Fighter>();
    fighter->movement->PutAt(place);
    made->add<FighterAI>();
    made->add<UnitVisual>()->model = makeObject("Model", made);
    return fighter;
  }

  Ref<Fighter> soldier(const std::string& listID, Camp camp, vec2 place) {
    const unitTableItem& row = *ExcelData::GetunitTableItem(listID);
    const Ref<Fighter> fighter = makeFighter(listID, place);
    fighter->InitAI(camp == Camp::Self ? row.MyInnerType : row.EnemyInnerType, Kind::Zabing, camp, listID);
    return join(fighter, camp);
  }

  std::shared_ptr<HeroData> recruit(const std::string& listID) {
    constexpr int32_t kLevel = 10;
    return HeroDataHelper::NewHeroData(++heroes_, listID, kLevel);
  }
  Ref<Fighter> hero(const std::string& listID, Camp camp, vec2 place, const char* soldiers = nullptr) {
    const auto data = recruit(listID);
    if (soldiers) data->SetSoldier(std::make_shared<SoldierModel>(soldiers), 0);
    return hero(data, camp, place);
  }
  Ref<Fighter> hero(const std::shared_ptr<HeroData>& data, Camp camp, vec2 place) {
    const Ref<Fighter> fighter = makeFighter(data->ListID, place);
    fighter->InitHeroAttr(data);
    fighter->InitAI(camp == Camp::Self ? data->MyInnerType : data->EnemyInnerType, Kind::Hero, camp, data->ListID);
    return join(fighter, camp);
  }

  static Ref<SummonSkill> addSummonSkill(Fighter& fighter) {
    loadTable("SummonUnit",
        "ListID SummonEffect UnitCodename UnitLevel CDTime FirstCDTime EachNum MaxNum DelayTime Location MaxRange "
        "DefenceNum\nWaves -1 Uni_shibing 1 20 10 3 5 1 2 3 0");
    const Ref<SummonSkill> waves = fighter.object().add<SummonSkill>();
    waves->Init("Waves", false);
    return waves;
  }

  Building stand(const std::string& tid, int32_t level, ivec2 cell, const std::string& relic = "") {
    const auto record = std::make_shared<BuildingData>(tid, level, BuildingDataType::Normal);
    record->shenqiId = relic;
    record->Guid = BuildingLookup::GetNewBuildingId();
    record->PosX = cell.x;
    record->PosY = cell.y;
    const Ref<Object> made = makeObject(tid);
    const Ref<Object> body = makeObject("Build", made);
    body->transform.setLocalPosition(vec3(record->gridW, 0, record->gridH) * 0.5f);
    const Building info = made->add<BuildingInfo>();
    info->GUID = record->Guid;
    info->SetData(record);
    info->SetGridSize(record->gridW, record->gridH, BuildingDirection::Front);
    ground().BuildingList[record->Guid] = record;
    TownTest::put(*info, cell.x, cell.y);
    return info;
  }

  // Adds a building that can be attacked. As in a city, its Fighter is a component of the child object "Build".
  Ref<Fighter> building(const std::string& tid, int32_t level, ivec2 cell, const std::string& relic = "") {
    const Building info = stand(tid, level, cell, relic);
    const Ref<Object> body = info->object().child("Build");
    const auto& record = info->data;
    const Ref<Fighter> fighter = body->add<Fighter>();
    body->add<FighterAI>();
    constexpr int32_t kHasGun = 6;  // AI id of towers with a gun
    if (record->DefAI == kHasGun) body->add<PaoTaAutoRotate>()->RotatePaoTa = makeObject("Gun", body);
    fighter->BuildData = record;
    fighter->InitAI(record->DefAI, Kind::Building, Camp::Enemy, record->ListID);
    return join(fighter, Camp::Enemy);
  }

  // Removes all fighters and buildings, so that the test can begin another siege.
  void clear() {
    for (const auto& unit : std::vector(scene.SceneUnits())) {
      const Ref<Fighter> fighter = Fighter::of(unit);
      if (fighter) destroyNow(fighter->buildInfo ? Handle(fighter->buildInfo->object()) : Handle(fighter->object()));
      scene.RemoveUnit(unit);
    }
    battleUnits().Players.clear();
    battleUnits().AllEnemys.clear();
  }

private:
  int64_t heroes_ = 0;
  int made_ = 0;
};

}  // namespace Ostra::GameBattle
