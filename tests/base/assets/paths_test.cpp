#include "assets/AssetLoadTypeManager.h"

#include "AssetTest.h"
#include "assets/AssetPathManager.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class AssetPaths : public AssetTest {};

TEST_F(AssetPaths, PathFollowsFromAssetTypeAndLoadMode) {
  const AssetPathManager& paths = AssetPathManager::Instance();
  const std::string data = dataFolder().string() + "/";
  struct Case {
    AssetType kind;
    LoadAssetMode mode;
    std::string file;
  };
  for (const auto& [kind, mode, file] : {
           Case{AssetType::UnitModel, LoadAssetMode::PackageAssetBundle, data + "package/gameassets/unitmodel/unit_a"},
           {AssetType::UnitModel, LoadAssetMode::LocalAssetBundle, data + "gameassets/unitmodel/unit_a"},
           {AssetType::ExcelDataBytesFile, LoadAssetMode::LocalAssetBundle, data + "gameassets/exceldata/unit_a"},
           {AssetType::HeroPic, LoadAssetMode::Resource, "GameAssets/HeroPic/unit_a"},
           {AssetType::HeroPic, LoadAssetMode::Editor, "Assets/GameAssets/HeroPic/unit_a.png"},
       })
    EXPECT_EQ(paths.CombineFilePath(paths.GetAssetFilePath(kind, mode), "Unit_A"), file);
}

TEST_F(AssetPaths, DownloadedFilesAreRecordedByAssetType) {
  AssetLoadTypeManager& records = AssetLoadTypeManager::Instance();
  records.Init();
  for (const char* path : {"gameassets/UNITMODEL/Unit_A", "gameassets/exceldata/hero", "gameassets/unitmodel/unit_a",
           "gameassets/sceneprefab/buildruin/feixu_1"})
    records.AddAssetLoadTypeItem(path);
  EXPECT_EQ(readFile(dataFolder() / "AssetLoadTypeData.txt"),
      R"({"AssetLoadTypeItemList":[{"AssetType":16,"StringNames":["Unit_A"]},{"AssetType":4,"StringNames":["hero"]},)"
      R"({"AssetType":10,"StringNames":["buildruin/feixu_1"]}]})");

  for (const char* path : {"gameassets/ExcelData/hero", "gameassets/nothing/hero", "gameassets/hero", "hero"})
    EXPECT_THROW(records.AddAssetLoadTypeItem(path), Error) << path;
  records.AddAssetLoadTypeItem("");
  EXPECT_TRUE(log.take("下载的资源路径错误===="));

  restart();
  AssetLoadTypeManager& again = AssetLoadTypeManager::Instance();
  again.Init();
  EXPECT_TRUE(again.GetIsBeAssetLoadTypeItemName(AssetType::UnitModel, "UNIT_A"));
  EXPECT_FALSE(again.GetIsBeAssetLoadTypeItemName(AssetType::BuildModel, "unit_a"));
  again.DeleteAssetLoadTypeDataList();
  EXPECT_FALSE(again.GetIsBeAssetLoadTypeItemName(AssetType::UnitModel, "unit_a"));
  EXPECT_FALSE(std::filesystem::exists(dataFolder() / "AssetLoadTypeData.txt"));
}

TEST_F(AssetPaths, DamagedRecordFileCountsAsEmpty) {
  replaceFile(dataFolder() / "AssetLoadTypeData.txt", R"({"AssetLoadTypeItemList":[{"Ass)");
  AssetLoadTypeManager::Instance().Init();
  EXPECT_TRUE(log.take("AssetLoadTypeData.txt"));
  AssetLoadTypeManager::Instance().AddAssetLoadTypeItem("gameassets/music/drums");
  EXPECT_THAT(AssetLoadTypeManager::Instance().GetAssetLoadTypeItemNames(AssetType::Music), ElementsAre("drums"));
}

}  // namespace
}  // namespace Ostra
