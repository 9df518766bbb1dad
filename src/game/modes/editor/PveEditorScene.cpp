#include "modes/editor/PveEditorScene.h"

#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/OstraUtil.h"
#include "core/RunTimer.h"
#include "ground/GameMapData.h"
#include "ground/GameMapRoot.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "state/PlayerData.h"
#include "tables/EnemyHeroTableItem.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/Screens.h"
#include "units/BaseObject.h"
#include "world/Files.h"

namespace Ostra {

using KvLib::GameSceneManager;

// --- The map.

namespace {

// Loads the heroes of the map. Also loads the heroes of the table EnemyHero, so that the designer can place copies of
// them.
void fillHeroes(std::vector<std::shared_ptr<HeroData>> heroes) {
  int64_t id = PveEditorScene::kFirstSample;
  for (const EnemyHeroTableItem& row : ExcelData::GetEnemyHeroDic()) {
    if (!ExcelData::GetheroDic().find(row.Hero_ID)) continue;
    heroes.push_back(HeroDataHelper::FillFromTableDataMonster(std::string(row.ListID)));
    heroes.back()->GUID = id++;
    heroes.back()->SetDefenseStatus(true);
  }
  std::vector<int64_t> ids;
  for (const auto& hero : heroes) ids.push_back(hero->GUID);
  GameData::PlayerHeroData::Instance().Load(ids, heroes);
}

std::string jsonOf(const PVEMap& map) { return writeJson(TypeConverter<PVEMap>::write(map)); }

}  // namespace

void PveEditorScene::Begin() {
  constexpr int32_t kHighestLevel = 60, kHonor = 2000;  // enough for everything that needs a level or honour
  PlayerInfo& info = PlayerInfo::Instance();
  fillHeroes({});
  player().SetLevel(kHighestLevel);
  player().SetHonor(kHonor);
  info.IsMyCity(true);
  if (openUnsaved()) return;
  std::vector<MapRawData::Building> nothing;
  info.MapRawData(MapRawData::ParseFromLoginJsonData(nothing, {}, {}));
  GameSceneManager::Instance().LoadScene2<PveEditorScene>({});
}

void PveEditorScene::OpenMap(const std::string& filePath) {
  if (filePath.empty()) return;
  const std::optional<std::string> text = readFile(filePath);
  if (!text) throw Error("The stage {} can't be read", filePath);
  show(PVEMap::read(*text, filePath), filePath);
}

void PveEditorScene::show(const PVEMap& map, const std::string& filePath, bool isUnsaved) {
  if (MapGridEdit::GameMapData::GetMapNameByMapGridInfoName(map.JsonName).empty())
    throw Error("{}: there is no map grid '{}'", filePath, map.JsonName);
  int64_t last = 0;  // The highest id of a building in the stage. New buildings get higher ids.
  for (const MapUnit_Build& unit : map.Build) last = std::max(last, unit.GUID);
  PlayerInfo::Instance().MaxInstanceId(last);
  std::vector<MapRawData::Building> buildings = map.buildings();
  const std::vector<std::shared_ptr<HeroData>> heroes = map.heroes();
  fillHeroes(heroes);
  const auto contents = MapRawData::ParseFromLoginJsonData(buildings, heroes, {});
  // The gate of a player's city has a fixed position. In a stage, it stands where the designer has placed it.
  for (const MapUnit_Build& unit : map.Build)
    if (const auto building = contents->GetBuildingDataByGUID(unit.GUID))
      building->PosX = unit.PosX, building->PosY = unit.PosY;
  PlayerInfo::Instance().MapRawData(contents);
  GameSceneManager::Instance().LoadScene2<PveEditorScene>(
      {}, {}, ValueMap{{"MapGridInfoName", map.JsonName}, {"StageFilePath", filePath}, {"IsUnsaved", isUnsaved}});
}

PVEMap PveEditorScene::Map() const {
  const GameMapManager& ground = GameMapManager::Instance();
  PVEMap map{.MapName = ground.MapName(), .JsonName = ground.MapGridInfoName()};
  const auto place = [](auto& unit, std::string_view group, std::string_view row, const BuildingData& record) {
    unit.Group = group;
    unit.ListID = row;
    unit.GUID = record.Guid;
    unit.PosX = record.PosX;
    unit.PosY = record.PosY;
  };
  for (const auto& [guid, record] : Ostra::ground().BuildingList) {
    if (record->IsCreate) continue;
    const std::shared_ptr<HeroData> hero = record->AssociateHeroKey > 0 ? record->AssocHeroData : nullptr;
    if (record->BuildingType == BuildingDataType::Obstacles) {
      place(map.Obstacles.emplace_back(), record->Group, record->ListID, *record);
    } else if (record->BuildingType == BuildingDataType::Decorate) {
      place(map.Decorates.emplace_back(), record->Group, record->ListID, *record);
    } else if (hero) {
      MapUnit_Hero& unit = map.Heros.emplace_back();
      place(unit, record->Group, hero->EnemyHeroListID, *record);
      unit.GUID = hero->GUID;
      // The position decides whether the hero defends the city or the field before it.
      hero->PosX = unit.PosX, hero->PosY = unit.PosY;
      unit.DefendsType = PVEHelper::GetMapUnit_HeroDefendsType(*hero);
      unit.AppearTime = hero->AppearTime;
    } else if (const MonsterBuildTableItem* const monster = record->staticMonsterBuild) {
      MapUnit_Build& unit = map.Build.emplace_back();
      place(unit, monster->Group, monster->ListID, *record);
      unit.AppearTime = std::max(record->AppearTime, 0);
    }
  }
  return map;
}

// Saves the map. If writing fails, the old file stays as it was.
void PveEditorScene::SaveMap(const std::string& filePath, int32_t type) {
  constexpr int32_t kDrawOn = 1;
  if (filePath.empty()) return;
  const std::string map = jsonOf(Map());
  replaceFile(filePath, map);
  saved_ = map;
  if (type == kDrawOn) StageFilePath = filePath;
}

bool PveEditorScene::IsChanged() const { return jsonOf(Map()) != saved_; }

// --- Unsaved changes.

namespace {

// A file in the data folder. It contains the path of the stage's file, a line break and the map.
constexpr const char* kUnsaved = "UnsavedStage.txt";

}  // namespace

// Stores unsaved changes, so that the next start of the editor continues with them, however this one ends.
void PveEditorScene::keepUnsaved() {
  const std::string map = jsonOf(Map()), unsaved = map == saved_ ? "" : StageFilePath + '\n' + map;
  if (kept_ == unsaved) return;
  kept_ = unsaved;
  try {
    if (unsaved.empty())
      AppPersistentDataPathFileHelper::DeleteFile(kUnsaved);
    else
      AppPersistentDataPathFileHelper::CreateLocalFile(kUnsaved, unsaved);
  } catch (const std::exception& error) {
    screens().Alert("", textOf("UI_StageEditor_Failed", {std::string(error.what())}));
  }
}

// Returns false if there are no unsaved changes.
bool PveEditorScene::openUnsaved() {
  try {
    const std::string unsaved = AppPersistentDataPathFileHelper::GetLocalFile(kUnsaved).value_or("");
    const size_t end = unsaved.find('\n');
    if (end == std::string::npos) return false;
    show(PVEMap::read(unsaved.substr(end + 1), kUnsaved), unsaved.substr(0, end), true);
    return true;
  } catch (const std::exception& error) {
    Log::error("The unsaved changes of the last stage can't be opened: {}", error.what());
    return false;
  }
}

// --- The scene.

void PveEditorScene::init(const Value& objParam) {
  const ValueMap given = objParam.is<ValueMap>() ? objParam.as<ValueMap>() : ValueMap();
  const auto textOf = [&](const char* name, const char* otherwise) {
    const Value* const value = given.find(name);
    return value && value->is<std::string>() ? value->as<std::string>() : std::string(otherwise);
  };
  const std::string grid = textOf("MapGridInfoName", "map_grid_01");
  std::string map = textOf("MapName", "");
  if (map.empty()) map = MapGridEdit::GameMapData::GetMapNameByMapGridInfoName(grid);
  StageFilePath = textOf("StageFilePath", "");
  const Value* const isUnsaved = given.find("IsUnsaved");
  isUnsaved_ = isUnsaved && isUnsaved->as<bool>();
  sceneLoader =
      std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::Map{.sceneName = OstraSceneNames::GameMap,
          .mapName = map,
          .wallTextureName = "Wall1",
          .mapGridInfoName = grid,
          .contents = PlayerInfo::Instance().MapRawData()});
  GameData::LineupData::Instance().Load({BattleLineupType::Attack},
      {{std::make_shared<std::vector<GameData::LineupHero>>(), std::make_shared<std::vector<std::string>>()}});
}

void PveEditorScene::load() {
  const Ref<GameMapRoot> map = GameMapRoot::Instance();
  if (!map || !map->BuildRoot) return;
  OstraUtil::TouchComponent<BuildingBuilder>(map->BuildRoot)->EnableAction(true);
  if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->UpdateBattleStage();
  if (!isUnsaved_) saved_ = jsonOf(Map());
  service<OperatingSystem>().exiting += {this, &PveEditorScene::keepUnsaved};
  running_ = RunTimer::Instance().start(run());
}

Routine PveEditorScene::run() {
  screens().Show("Panel_BloodController");
  screens().Show(UIID::Panel_PVEEditorMainView);
  co_await nextFrame();
  screens().Show("Panel_PVESelectUnit");
  co_await nextFrame();
  screens().Show(UIID::Panel_BuildMessage);
  co_await nextFrame();
  for (const auto& [guid, record] : ground().BuildingList) {
    const Ref<BuildingInfo> altar = record->buildingInfo;
    const Ref<GameBattle::BaseObject> hero = altar ? altar->AssociateHero : nullptr;
    if (!hero) continue;
    hero->InitBloodUI(GameBattle::BaseObject::Kind::Hero, hero->groupType);
    hero->ShowBloodUI(true);
    hero->RefreshUIInfo(record->AssocHeroData, 0);
  }
  if (isUnsaved_) screens().DriftAlertName("UI_StageEditor_Restored");
  for (;;) {
    keepUnsaved();
    co_await seconds(1);
  }
}

void PveEditorScene::exit() {
  running_.stop();
  service<OperatingSystem>().exiting -= {this, &PveEditorScene::keepUnsaved};
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const MemberTable<PveEditorScene, KvLib::GameSceneBase> kPveEditorScene = {
    {"Instance", +[] { return GameSceneManager::Instance().Cur<PveEditorScene>(); }},  // null in other scenes
    Members<&PveEditorScene::StageFilePath, &PveEditorScene::OpenMap, &PveEditorScene::SaveMap>{},
};

}  // namespace Ostra
