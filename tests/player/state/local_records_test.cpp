#include "state/LocalRecords.h"

#include "WorldTest.h"
#include "core/Session.h"
#include "world/Files.h"

namespace Ostra::LocalData::SubLocalData {

class LocalRecordsTest : public WorldTest {
protected:
  std::filesystem::path folder = dataFolder();
};

TEST_F(LocalRecordsTest, SavedCityLayoutIsCreatedByItsFirstChange) {
  session().setUserId(1234);
  const auto record = std::make_shared<EditModelItem>();
  EXPECT_EQ(record->GetBuildData(1, 50), nullptr);
  EXPECT_TRUE(record->EditDataList.empty()) << "reading creates no layout";

  record->ChangeBuildData(1, 50, 2, 3);
  record->ChangeBuildData(1, 50, 4, 5);
  record->ChangeHeroData(1, 9'007'199'254'740'993, 6, 7);
  record->ChangeHeroData(1, 8, 0, 0);
  record->RemoveHeroData(1, 8);
  record->RemoveHeroData(1, 8);
  record->GetEditHeroGroupListByKey(-2);
  LocalDataManager::Instance().SetLocalData(record);
  LocalDataManager::Instance().SaveNow();
  EXPECT_EQ(readFile(folder / "LocalData/1234/EditModelState/EditModelState.json"),
      R"({"Param":{"UserID":1234,"DataType":2,"FileName":""},"EditDataList":{"1":{"IsEdit":false,)"
      R"("EditBuildList":[{"instanceId":50,"codename":"","x":4,"y":5}],)"
      R"("EditHeroList":[{"instanceId":9007199254740993,"x":6,"y":7}]}},"EditHeroGroupList":{"-2":[]}})");
}

// Files may contain null for fields that were never set.
TEST_F(LocalRecordsTest, NullInASavedRecordIsReadAsEmpty) {
  replaceFile(folder / "LocalData/7/GetNewStatus/GetNewStatus.json",
      R"({"NewStatusInfo_StringValue":null,"NewStatusInfo_LongValue":{"Hero":[9007199254740993]},)"
      R"("Param":{"UserID":7,"DataType":1,"FileName":null}})");
  const auto record = LocalDataManager::Instance().GetLocalData<NewStatusItem>({7, LocalDataType::GetNewStatus, {}});
  EXPECT_TRUE(record->NewStatusInfo_StringValue.empty());
  EXPECT_EQ(record->NewStatusInfo_LongValue.at("Hero")[0], 9'007'199'254'740'993);
}

}  // namespace Ostra::LocalData::SubLocalData
