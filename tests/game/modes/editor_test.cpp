#include "../PlayerTest.h"
#include "Finger.h"
#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "buildings/BuildingData.h"
#include "camera/CameraMove.h"
#include "canvas/InputField.h"
#include "core/GameConfigManager.h"
#include "ground/Ground.h"
#include "modes/editor/PveEditorScene.h"
#include "modes/editor/StagePalette.h"
#include "resources/Archive.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "world/Files.h"

namespace Ostra {
namespace {

class StageEditorTest : public PlayerTest {
protected:
  static std::shared_ptr<PveEditorScene> editor() { return KvLib::GameSceneManager::Instance().Cur<PveEditorScene>(); }

  void begin() {
    start();
    GameConfigManager::IsGameEditor(true);
    *StagePalette::Folder = dataFolder() / "stages";
    waitFor("Panel_PVESelectUnit/Button_Take");
    log.take("PVE地图编辑模式");  // the client logs that it runs as an editor
  }
  void open(const std::string& stage) {
    const auto before = editor();
    StagePalette::take("Stages", stage);
    waitUntil([&] { return editor() && editor() != before && editor()->IsLoad(); }, stage);
    waitFor("Panel_PVESelectUnit/Button_Take");
  }
  // Returns a text for each unit on the map. Only buildings and heroes are listed with their ids.
  static std::vector<std::string> unitsOn(const PVEMap& map) {
    std::vector<std::string> all;
    const auto add = [&](const auto& units, bool hasId) {
      for (const auto& unit : units) {
        all.push_back(
            fmt::format("{} {} {} {},{}", unit.Group, unit.ListID, hasId ? unit.GUID : 0, unit.PosX, unit.PosY));
        if constexpr (requires { unit.AppearTime; }) all.back() += fmt::format(" after {} s", unit.AppearTime);
        if constexpr (requires { unit.DefendsType; }) all.back() += fmt::format(" in line {}", unit.DefendsType);
      }
    };
    add(map.Build, true), add(map.Heros, true), add(map.Obstacles, false), add(map.Decorates, false);
    std::ranges::sort(all);
    return all;
  }
};

TEST_F(StageEditorTest, StageIsEditedAndSaved) {
  begin();
  std::set<std::string> offered, packed;
  for (const Offer& stage : StagePalette::of("Stages")) offered.insert(stage.tid);
  for (const auto& file : std::filesystem::directory_iterator(packedContent() / "gameassets/pvejsondata"))
    packed.insert(file.path().filename());
  EXPECT_EQ(offered, packed);

  for (const char* const name : {"camp_5", "town_9"}) {
    SCOPED_TRACE(name);
    open(name);
    const auto packed =
        Archive::open(packedContent() / "gameassets/pvejsondata" / name)->read(std::string(name) + ".json");
    const PVEMap before = PVEMap::read(*packed, name);
    EXPECT_EQ(unitsOn(editor()->Map()), unitsOn(before));
    EXPECT_FALSE(editor()->IsChanged());
    EXPECT_EQ(editor()->Map().MapName, before.MapName);
  }

  const size_t before = editor()->Map().Build.size();
  enter("Panel_PVESelectUnit/Input_Name", "mine");
  tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");  // another town hall
  tap("Panel_PVESelectUnit/Button_Save");
  EXPECT_EQ(editor()->Map().Build.size(), before) << "an unconfirmed building isn't saved";
  tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");
  tap("Panel_BuildMessage/Button_OK");
  tap("Panel_PVESelectUnit/Button_Save");
  const PVEMap mine = PVEMap::read(*readFile(dataFolder() / "stages/mine.json"), "mine");
  ASSERT_EQ(mine.Build.size(), before + 1);
  EXPECT_EQ(mine.Build.back().ListID, "Monster_TownHall1");

  const size_t heroes = mine.Heros.size();
  tap("英雄");
  for (int i = 0; i < 2; ++i) {  // places the same hero twice
    tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");
    tap("Panel_BuildMessage/Button_OK");
  }
  std::set<int64_t> ids;
  const PVEMap manned = editor()->Map();
  for (const MapUnit_Hero& hero : manned.Heros) ids.insert(hero.GUID);
  EXPECT_EQ(ids.size(), heroes + 2);
  tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");
  tap("Panel_BuildMessage/Button_OK");
  for (const auto& [guid, record] : ground().BuildingList)
    if (record->AssociateHeroKey > 0 && !ids.contains(record->AssociateHeroKey)) {
      BuildingBuilder::Instance()->SelectBuilding(record->buildingInfo);
      break;
    }
  service<Input>().pressed = {Key::Delete};
  step(1);
  EXPECT_EQ(unitsOn(editor()->Map()), unitsOn(manned));

  tap("Panel_PVEEditorMainView/Button_Console");
  waitFor("Dialog_PveEditor/Button_Close");
  step(20);
  tap("Dialog_PveEditor/Button_Close");
  tap("Panel_PVESelectUnit/Button_Save");
  open("mine");
  std::vector<std::string> others;
  std::ranges::set_symmetric_difference(unitsOn(editor()->Map()), unitsOn(manned), std::back_inserter(others));
  EXPECT_THAT(others, testing::IsEmpty());
}

TEST_F(StageEditorTest, DesignerLosesNoWorkWithoutAQuestion) {
  begin();
  const std::filesystem::path file = dataFolder() / "stages/mine.json";
  enter("Panel_PVESelectUnit/Input_Name", "mine");
  tap("Panel_PVESelectUnit/Button_Save");
  open("camp_5");  // nothing has changed since, so there is no question
  EXPECT_FALSE(editor()->IsChanged());
  const std::optional<std::string> before = readFile(file);

  enter("Panel_PVESelectUnit/Input_Name", "mine");
  tap("Panel_PVESelectUnit/Button_Save");
  tap("取消");
  EXPECT_EQ(readFile(file), before);
  tap("Panel_PVESelectUnit/Button_Save");
  tap("确定");
  EXPECT_NE(readFile(file), before);

  tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");
  tap("Panel_BuildMessage/Button_OK");
  const auto edited = editor();
  StagePalette::take("Stages", "town_9");
  tap("取消");
  EXPECT_EQ(editor(), edited);

  replaceFile(dataFolder() / "file", "");
  *StagePalette::Folder = dataFolder() / "file";  // no file can be saved in a file
  tap("Panel_PVESelectUnit/Button_Save");
  waitFor("Dialog_MessageUI");
}

TEST_F(StageEditorTest, UnsavedChangesAreThereAfterTheNextStart) {
  begin();
  open("camp_5");
  const auto buildOne = [&] {
    tapFirst("Panel_PVESelectUnit/Box/List_Things", "Button_Take");
    tap("Panel_BuildMessage/Button_OK");
    return unitsOn(editor()->Map());
  };
  std::vector<std::string> changed = buildOne();
  service<OperatingSystem>().quit();
  restart();
  begin();
  EXPECT_EQ(unitsOn(editor()->Map()), changed);

  changed = buildOne();
  step(40);  // then the client is killed
  restart();
  begin();
  EXPECT_EQ(unitsOn(editor()->Map()), changed);
  tap("Panel_PVESelectUnit/Button_Save");
  EXPECT_TRUE(exists(dataFolder() / "stages/camp_5.json"));
  service<OperatingSystem>().quit();
  restart();
  begin();
  EXPECT_THAT(unitsOn(editor()->Map()), testing::IsEmpty());
}

TEST_F(StageEditorTest, GateStaysWhereItWasDragged) {
  begin();
  open("town_9");
  tapBuilding("Gate");
  const auto placeOfGate = [] { return ivec2(buildingOf("Gate")->data->PosX, buildingOf("Gate")->data->PosY); };
  const ivec2 before = placeOfGate();
  const vec2 pixel(CameraMove::Instance()->GetCamera()->worldToScreen(buildingOf("Gate")->Build->transform.position()));
  Finger().drag(pixel, pixel + vec2(-150, 50));
  const ivec2 after = placeOfGate();
  EXPECT_NE(after, before);
  tap("Panel_PVESelectUnit/Button_Save");
  open("town_9");
  EXPECT_EQ(placeOfGate(), after);
}

TEST_F(StageEditorTest, OnlyTemplatesWithLimitsAreUsedAsCameras) {
  begin();
  tap("Panel_PVEEditorMainView/Button_Console");
  waitFor("Dialog_PveEditor/Input_Camera");
  const auto cameraAfter = [&](const std::string& name) {
    findObject("Input_Camera")->component<InputField>()->setText(name);
    tap("Dialog_PveEditor/Button_ChangeCamera");
    return CameraMove::Instance()->LimitPrefabPath;
  };
  const std::string before = CameraMove::Instance()->LimitPrefabPath;
  EXPECT_EQ(cameraAfter("CameraMoveParam"), before);
  EXPECT_EQ(cameraAfter("nothing"), before);
  log.take("No Template 'CameraPrefab/nothing'");
  const std::string other = "CameraMoveLimitParam_player_castle_layer_3";
  EXPECT_EQ(cameraAfter(other), "CameraPrefab/" + other);
}

TEST_F(StageEditorTest, SaveButtonOfTheDialogSavesTheTypedTime) {
  begin();
  open("camp_5");
  for (const auto& [guid, record] : ground().BuildingList)
    if (record->staticMonsterBuild && !record->AssocHeroData) {
      BuildingBuilder::Instance()->SelectBuilding(record->buildingInfo);
      break;
    }
  tap("Panel_PVEEditorMainView/Button_Console");
  enter("Dialog_PveEditor/Input_Time", "1234");
  tap("Dialog_PveEditor/Button_SaveScene");
  const std::optional<std::string> saved = readFile(dataFolder() / "stages/camp_5.json");
  ASSERT_TRUE(saved);
  EXPECT_THAT(*saved, testing::HasSubstr("1234"));
}

}  // namespace
}  // namespace Ostra
