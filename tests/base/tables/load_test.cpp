#include "WorldTest.h"
#include "app/Platform.h"
#include "core/Reflection.h"
#include "tables/ContentTables.h"
#include "tables/ProgressItem_LoadAllExcelData.h"
#include "tables/TableItemBase.h"

namespace Ostra {
namespace {

using Progress::ProgressItemStatus;

class TableLoadTest : public WorldTest {
protected:
  // Runs frames until loading has ended. Returns the highest progress below 1.
  float load(ProgressItem_LoadAllExcelData::GetFile getFile) {
    ExcelData::Init();
    const auto task = std::make_shared<ProgressItem_LoadAllExcelData>(std::move(getFile));
    float highest = 0;
    task->OnProgressChange += [&](IProgressItemBase& item) {
      if (item.Progress() < 1) highest = std::max(highest, item.Progress());
    };
    task->Start(false);
    framesUntil([&] { return task->Status() != ProgressItemStatus::Run; });
    EXPECT_EQ(task->Status(), ProgressItemStatus::Finished);
    EXPECT_TRUE(ExcelData::IsLoadData());
    return highest;
  }
};

TEST_F(TableLoadTest, AllTablesAreLoadedOnAWorker) {
  load([](const std::string& name) { return contentTables().at(name); });
  EXPECT_EQ(ExcelData::FileNames().size(), 86u);
  EXPECT_EQ(ExcelData::FileNames()[0], "ActivityNotice");
  EXPECT_EQ(ExcelData::FileNames()[85], "work");
  EXPECT_EQ(ExcelData::LoadCount(), 86);
  EXPECT_EQ(ExcelData::GetQualityDic().size(), 7u);
  EXPECT_EQ(AssemblyHelper::GetTypesByBaseClassType(typeOf<TableItemBase>()).size(), 86u);
}

TEST_F(TableLoadTest, LoadingFinishesDespiteMissingOrDamagedFiles) {
  load([](const std::string& name) -> TableFile {
    if (name == "hero" || name == "unit") return nullptr;
    if (name == "Quality") return std::make_shared<const std::string>("\0\0\1\0\0\0\0\x25", 8);
    return contentTables().at(name);
  });
  EXPECT_TRUE(log.take("Tables without a file: hero unit"));
  EXPECT_TRUE(log.take("Reading the table Quality"));
  EXPECT_TRUE(ExcelData::HastokenListID("Gold"));
  EXPECT_FALSE(ExcelData::GetQualityDic());
}

TEST_F(TableLoadTest, TablesAreLoadedOncePerLogin) {
  loadTable("Quality", "ListID\nold");
  ExcelData::SetIsLoadData(true);
  ExcelData::LoadAllLocalData({{"Quality", tableFile("Quality", "ListID\nnew")}});
  EXPECT_TRUE(ExcelData::HasQualityListID("old"));
  ExcelData::UnloadAllLocalData();
  EXPECT_TRUE(ExcelData::HasQualityListID("old"));
  ExcelData::LoadAllLocalData({{"Quality", tableFile("Quality", "ListID\nnew")}});
  EXPECT_FALSE(ExcelData::HasQualityListID("old"));
}

// If the tables counted as loaded, the client would keep them instead of reading its updated files.
TEST_F(TableLoadTest, LogoutDuringLoadingLeavesNoTables) {
  ExcelData::Init();
  const auto task =
      std::make_shared<ProgressItem_LoadAllExcelData>([](const std::string& name) { return contentTables().at(name); });
  task->Start(false);
  ExcelData::UnloadAllLocalData();
  framesUntil([&] { return task->Status() != ProgressItemStatus::Run; });
  EXPECT_FALSE(ExcelData::IsLoadData());
  load([](const std::string& name) { return contentTables().at(name); });
  EXPECT_EQ(ExcelData::LoadCount(), 86);
}

TEST_F(TableLoadTest, EditorReportsErrorsInTheTableOfCosts) {
  service<Platform>().kind = PlatformKind::Editor;
  load([](const std::string& name) {
    if (name != "req") return contentTables().at(name);
    return tableFile("req", "ListID ResTypeNum ResCatalog1 ResType1\ngood 1 Tok Gold\nbad 2 Tok Gold");
  });
  EXPECT_TRUE(log.take("策划表错误:\nRepListID:bad ResTypeNum和实际配表不相符"));
}

class ModuleTables : public IHotScriptConfigManager {
public:
  void Init() override { isInit_ = true; }
  std::vector<std::string> FileNames() const override { return {"Shop"}; }
  void LoadAllLocalData(const TableFiles& files) override { loaded = *files.at("Shop"); }
  int32_t LoadCount() const override { return loaded.empty() ? 0 : 1; }
  void UnloadAllLocalData() override { isInit_ = false; }
  bool IsInit() const override { return isInit_; }
  std::string loaded;

private:
  bool isInit_ = false;
};

TEST_F(TableLoadTest, ScriptModuleAddsItsOwnTables) {
  const auto module = std::make_shared<ModuleTables>();
  *ExcelData::configManager = module;
  const float highest = load([](const std::string& name) {
    return name == "Shop" ? std::make_shared<const std::string>("goods") : contentTables().at(name);
  });
  EXPECT_LT(highest, 1);
  EXPECT_EQ(ExcelData::FileNames().back(), "Shop");
  EXPECT_EQ(ExcelData::LoadCount(), 87);
  EXPECT_EQ(module->loaded, "goods");
  ExcelData::UnloadAllLocalData();
  EXPECT_FALSE(module->IsInit());
}

}  // namespace
}  // namespace Ostra
