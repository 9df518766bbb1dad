#include "modes/editor/StagePalette.h"

#include <algorithm>
#include <set>

#include "account/PlayerInfo.h"
#include "assets/AssetItemManagers.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "match/Stages.h"
#include "modes/editor/PveEditorScene.h"
#include "scenes/GameSceneManager.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

std::shared_ptr<PveEditorScene> scene() { return KvLib::GameSceneManager::Instance().Cur<PveEditorScene>(); }

template <class Row>
std::shared_ptr<Sprite> lookOf(const Row& row) {
  if constexpr (requires { row.HudIcon; })
    return iconOf(IconType::BuildingIcon, std::string(row.HudIcon));
  else
    return nullptr;
}

template <class Table>
std::vector<Offer> offersOf(const Table& table) {
  std::vector<Offer> offers;
  for (const auto& row : table)
    offers.push_back({.tid = std::string(row.ListID),
        .name = textOf(row.NameTextID),
        .info = std::string(row.ListID),
        .icon = lookOf(row),
        .level = row.Level});
  return offers;
}

std::vector<Offer> heroes() {
  std::vector<Offer> offers;
  for (const auto& [id, hero] : GameData::PlayerHeroData::Instance())
    if (id >= PveEditorScene::kFirstSample)
      offers.push_back({.tid = std::to_string(id),
          .name = textOf(hero->NameTextID),
          .info = hero->EnemyHeroListID,
          .icon = iconOf(IconType::HeroIcon, hero->Icon),
          .level = hero->Level});
  return offers;
}

// Returns the names of the maps that the tables of stages use, and of those that were saved in Folder.
std::vector<Offer> stages() {
  std::set<std::string> names;
  for (const auto& [name, isStormed] : Stages::files()) names.insert(name);
  if (exists(*StagePalette::Folder))
    for (const auto& file : std::filesystem::directory_iterator(*StagePalette::Folder))
      names.insert(file.path().stem());
  std::vector<Offer> offers;
  for (const std::string& name : names) offers.push_back({.tid = name, .name = name});
  return offers;
}

std::filesystem::path fileOf(const std::string& name) { return *StagePalette::Folder / (name + ".json"); }

// Opens or saves a file. If that fails, tells the designer why.
void tryFile(const Callback<>& use) {
  try {
    use();
  } catch (const std::exception& error) {
    screens().Alert("", textOf("UI_StageEditor_Failed", {std::string(error.what())}));
  }
}

void openStage(const std::string& name) {
  tryFile([&] {
    const std::filesystem::path file = fileOf(name);
    if (exists(file)) return PveEditorScene::OpenMap(file);
    const auto packed = AssetItemManager_PveJsonData::Instance().GetAssetItem(name);
    if (packed) PveEditorScene::show(PVEMap::read(packed->text(), name), file);
  });
}

void saveStage(const std::string& name) {
  constexpr int32_t kDrawOn = 1;
  tryFile([&] {
    if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance()) builder->ClearPressInfo();
    const auto editor = scene();
    if (!editor) throw Error("The stage '{}' can't be saved: the stage editor isn't open", name);
    editor->SaveMap(fileOf(name), kDrawOn);
    screens().DriftAlert(textOf("UI_StageEditor_Saved", {fileOf(name).string()}));
  });
}

// Goes on at once, or, if work would be lost, only after a yes.
void confirmIf(bool losesWork, std::string question, Callback<> goOn) {
  if (!losesWork) return goOn();
  screens().Confirm("", std::move(question), [goOn](bool yes) {
    if (yes) goOn();
  });
}

void place(const Ref<BuildingInfo>& made) {
  if (!made) return;
  BuildingBuilder::Instance()->MoveToFreePlace(made);
  BuildingBuilder::Instance()->SelectBuilding(made);
}

void placeMonster(const std::string& listID, int64_t id) {
  if (const MonsterBuildTableItem* const row = ExcelData::GetMonsterBuildTableItem(listID))
    place(BuildingBuilder::CreateBuilding(std::string(row->TID), id, 0, listID));
}

// Places a copy of the hero, because the same hero may be on the map several times. The copies are numbered from 1.
void placeHero(int64_t sample) {
  auto& heroes = GameData::PlayerHeroData::Instance();
  const auto wanted = heroes.GetDataByKey(sample);
  if (!wanted) return;
  const auto hero = HeroDataHelper::FillFromTableDataMonster(wanted->EnemyHeroListID);
  hero->GUID = 1;
  while (heroes.GetDataByKey(hero->GUID)) ++hero->GUID;
  hero->SetDefenseStatus(true);
  heroes.Add(hero->GUID, hero);
  CityPeople::PlaceNewHero(hero->GUID);
}

}  // namespace

Global<std::filesystem::path> StagePalette::Folder{"content/GameAssets/PveJsonData"};

std::vector<Offer> StagePalette::of(const std::string& kind) {
  if (kind == "Buildings") return offersOf(ExcelData::GetMonsterBuildDic());
  if (kind == "Heroes") return heroes();
  if (kind == "Obstacles") return offersOf(ExcelData::GetobstaclesDic());
  if (kind == "Decorations") return offersOf(ExcelData::GetdecoratesDic());
  return stages();
}

void StagePalette::take(const std::string& kind, const std::string& tid) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (kind == "Stages")
    return confirmIf(
        scene() && scene()->IsChanged(), textOf("UI_StageEditor_Unsaved", {name()}), [tid] { openStage(tid); });
  if (!builder) return;
  builder->ClearPressInfo();  // if the selected building is new and not confirmed yet, this removes it
  const int64_t id = PlayerInfo::Instance().MaxInstanceId() + 1;
  if (kind == "Buildings") return placeMonster(tid, id);
  if (kind == "Heroes") return placeHero(std::stoll(tid));
  if (const auto* const tree = ExcelData::GetobstaclesDic().find(tid))
    return place(BuildingBuilder::CreateObstacle(std::string(tree->TID), id));
  if (const auto* const lamp = ExcelData::GetdecoratesDic().find(tid))
    place(BuildingBuilder::CreateDecorate(std::string(lamp->TID), id));
}

void StagePalette::remove() {
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance(); builder && builder->GetSelectBuilding())
    builder->CancelBuild();
}

std::string StagePalette::name() {
  return scene() ? std::filesystem::path(scene()->StageFilePath).stem().string() : std::string();
}

void StagePalette::save(const std::string& name) {
  const bool isName = !name.empty() && name.find_first_of("/\\.") == std::string::npos;
  if (!isName) return screens().DriftAlertName("UI_StageEditor_NoName");
  const bool replacesOther = name != StagePalette::name() && std::ranges::count(stages(), name, &Offer::tid) > 0;
  confirmIf(replacesOther, textOf("UI_StageEditor_Replace", {name}), [name] { saveStage(name); });
}

const MemberTable<StagePalette> kStagePalette =
    Members<&StagePalette::of, &StagePalette::take, &StagePalette::remove, &StagePalette::name, &StagePalette::save>{};

}  // namespace Ostra
