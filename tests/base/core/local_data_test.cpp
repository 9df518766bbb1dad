#include <sys/stat.h>

#include "DiskFaults.h"
#include "WorldTest.h"
#include "app/Platform.h"
#include "core/LocalDataManager.h"
#include "world/Files.h"

namespace Ostra::LocalData {

struct ReadNotices : LocalDataItem {
  std::vector<int32_t> IdList;
  std::string Note;
};
struct OpenBanquet : LocalDataItem {
  bool IsOpen = false;
};

class LocalDataTest : public WorldTest {
protected:
  static constexpr LocalDataType kNotice = LocalDataType::ReadNotice;

  static std::shared_ptr<ReadNotices> notices(std::vector<int32_t> ids, int64_t user = 7) {
    auto record = std::make_shared<ReadNotices>();
    record->Param = {user, kNotice, {}};
    record->IdList = std::move(ids);
    return record;
  }
  static std::shared_ptr<ReadNotices> load(int64_t user = 7) {
    return LocalDataManager::Instance().GetLocalData<ReadNotices>({user, kNotice, {}});
  }
  static void save(const std::shared_ptr<ReadNotices>& record) { LocalDataManager::Instance().SetLocalData(record); }

  std::filesystem::path fileOf(int64_t user) const {
    return folder / "LocalData" / std::to_string(user) / "ReadNotice/ReadNotice.json";
  }
  std::string written(int64_t user = 7) const { return readFile(fileOf(user)).value_or("none"); }
  void runTo(double seconds) {
    while (World::current().clock.time() < seconds - 0.05) frames();
  }
  // Waits until the saving thread has written the record.
  std::string awaitWritten(int64_t user) {
    framesUntil([&] { return written(user) != "none"; });
    return written(user);
  }

  std::filesystem::path folder = dataFolder();
};

TEST_F(LocalDataTest, ChangesAreSavedTogetherFiveSecondsAfterTheFirst) {
  frames();
  const auto record = notices({1});
  save(record);
  runTo(2);
  save(record);
  save(notices({2}, 8));
  record->IdList = {-1, 3};
  record->Note = "\"新\x7F\n";
  runTo(4.9);
  EXPECT_EQ(written(), "none");
  runTo(5.2);
  EXPECT_NE(awaitWritten(8), "none");
  EXPECT_EQ(
      written(), R"({"Param":{"UserID":7,"DataType":3,"FileName":""},"IdList":[-1,3],"Note":"\"\u65b0\u007f\n"})");
}

TEST_F(LocalDataTest, PendingChangesAreSavedAtShutdown) {
  save(notices({1, 2}));
  restart();
  EXPECT_THAT(load()->IdList, testing::ElementsAre(1, 2));
}

TEST_F(LocalDataTest, ClearingDiscardsPendingChanges) {
  save(notices({1}));
  LocalDataManager::Instance().ClearAllLocalDataItem();
  runTo(11);
  restart();
  EXPECT_EQ(written(), "none");
}

TEST_F(LocalDataTest, MissingFileIsLookedUpOnce) {
  EXPECT_EQ(load(), nullptr);
  replaceFile(fileOf(7), "{}");
  EXPECT_EQ(load(), nullptr);
  LocalDataManager::Instance().ClearAllLocalDataItem();
  EXPECT_NE(load(), nullptr);
}

TEST_F(LocalDataTest, RecordsWithDifferentFileNamesAreSeparate) {
  auto record = notices({1});
  record->Param.FileName = "Old";
  save(record);
  EXPECT_EQ(load(), nullptr);
  EXPECT_EQ(LocalDataManager::Instance().GetLocalData<ReadNotices>({7, kNotice, "Old"}), record);
  EXPECT_THROW(LocalDataManager::Instance().GetLocalData<OpenBanquet>({7, kNotice, "Old"}), Error);
}

TEST_F(LocalDataTest, DamagedFileIsReportedOnceAndThenCountsAsMissing) {
  replaceFile(fileOf(8), R"({"IdList":[8]})");
  for (const char* damaged : {R"({"IdList":[1,)", "", "\xFF\xFE", "7"}) {
    LocalDataManager::Instance().ClearAllLocalDataItem();
    replaceFile(fileOf(7), damaged);
    try {
      load();
      ADD_FAILURE() << "nothing was thrown for " << damaged;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr("LocalData/7/ReadNotice/ReadNotice.json"));
    }
    EXPECT_EQ(load(), nullptr);
    EXPECT_THAT(load(8)->IdList, testing::ElementsAre(8));
  }
  save(notices({9}));
  restart();
  EXPECT_THAT(load()->IdList, testing::ElementsAre(9));
}

TEST_F(LocalDataTest, RecordsStayInMemoryWithoutADataFolder) {
  service<Platform>().dataFolder.clear();
  EXPECT_EQ(load(), nullptr);
  save(notices({1}));
  LocalDataManager::Instance().SaveNow();
  EXPECT_NE(load(), nullptr);
  restart();
  EXPECT_EQ(load(), nullptr);
}

// The file of user 7 contains the id of user 8, for example because it was copied. The record still belongs to user 7.
TEST_F(LocalDataTest, UserIdInsideARecordFileIsIgnored) {
  replaceFile(fileOf(7), R"({"Param":{"UserID":8,"DataType":2,"FileName":"x"},"IdList":[1]})");
  EXPECT_EQ(load()->Param.UserID, 7);
  EXPECT_EQ(load()->Param.DataType, kNotice);
}

TEST_F(LocalDataTest, BlockedSaveDoesntBlockTheClientOrLoseChanges) {
  // The temporary file of the record is a pipe. Opening it for writing blocks until a program reads from it.
  std::filesystem::path pipe = fileOf(7);
  std::filesystem::create_directories(pipe.parent_path());
  pipe += ".part";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  save(notices({1}));
  runTo(6);
  save(notices({2}, 8));
  runTo(20);
  EXPECT_EQ(written(8), "none") << "a save waits until the previous one has ended";
  EXPECT_FALSE(LocalDataManager::Instance().GetLocalData<LocalDataItem>({.UserID = 9}))
      << "other records can still be read";
  FileStream(pipe, FileMode::Open).rest();
  EXPECT_NE(awaitWritten(8), "none");
  EXPECT_TRUE(log.take("Writing " + pipe.string())) << "a pipe can't be written like a file";
  EXPECT_EQ(written(), "none") << "a record that couldn't be saved is only saved again after its next change";
}

TEST_F(LocalDataTest, DeletingAllRecordsWaitsForARunningSave) {
  for (int user = 1; user < 40; ++user) save(notices(std::vector<int32_t>(1000, user), user));
  frames(52);
  LocalDataManager::Instance().DeleteAllLocalData();
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_FALSE(std::filesystem::exists(folder / "LocalData"));
}

TEST_F(LocalDataTest, FullDiskIsReportedAndKeepsOldRecords) {
  save(notices({1}));
  LocalDataManager::Instance().SaveNow();
  save(notices({2}));
  save(notices({2}, 8));
  withFullDisk(1, [] { LocalDataManager::Instance().SaveNow(); });
  EXPECT_TRUE(log.take("LocalData/7/ReadNotice/ReadNotice.json.part: No space left"));
  EXPECT_TRUE(log.take("LocalData/8/ReadNotice: No space left"));
  restart();
  EXPECT_THAT(load()->IdList, testing::ElementsAre(1));
}

TEST_F(LocalDataTest, CrashWhileSavingLeavesEveryRecordReadable) {
  for (int user : {1, 2, 3}) save(notices({user}, user));
  LocalDataManager::Instance().SaveNow();
  const auto saveAll = [] {
    for (int user : {1, 2, 3, 4}) save(notices({user, 100}, user));
    LocalDataManager::Instance().SaveNow();
  };
  int change = 1;
  size_t most = 0;
  for (; crashesAt(change, saveAll); ++change) {
    LocalDataManager::Instance().ClearAllLocalDataItem();
    size_t newOnes = 0;
    for (int user : {1, 2, 3, 4}) {
      const auto record = load(user);
      if (user == 4 && !record) continue;
      ASSERT_TRUE(record) << "after a crash at change " << change;
      EXPECT_EQ(record->IdList[0], user);
      newOnes += record->IdList.size() - 1;
    }
    EXPECT_GE(newOnes, most) << "a later crash must not lose more changes";
    most = newOnes;
  }
  EXPECT_GE(change, 13) << "three disk operations for each of four records";
  EXPECT_EQ(most, 3u);
}

const MemberTable<ReadNotices, LocalDataItem> kReadNotices = Members<&ReadNotices::IdList, &ReadNotices::Note>{};
const MemberTable<OpenBanquet, LocalDataItem> kOpenBanquet = Members<&OpenBanquet::IsOpen>{};

}  // namespace Ostra::LocalData
