#include "WorldTest.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/FileHelper.h"
#include "core/FileUtil.h"
#include "core/GameUtility.h"

namespace Ostra {

using GenUtil::Util::FileUtil;
using Local = AppPersistentDataPathFileHelper;
using testing::ElementsAre;

class LocalFiles : public WorldTest {
protected:
  std::string folder = dataFolder().string() + "/";
};

TEST_F(LocalFiles, RelativePathsReferToTheDataFolder) {
  EXPECT_EQ(
      Local::FullPath("LocalData/1/ReadNotice/ReadNotice.json"), folder + "LocalData/1/ReadNotice/ReadNotice.json");
  EXPECT_EQ(Local::GetLocalFile("a/b"), std::nullopt);
  Local::CreateLocalFile("a/b", "");
  EXPECT_EQ(Local::GetLocalFile("a/b"), "");
  FileStream stream = Local::CreateLocalFile("a/b");
  stream << "12345";
  stream.close();
  EXPECT_EQ(Local::GetLocalFileSize("a/b"), 5);
  Local::DeleteFile("a/b");
  Local::DeleteFile("a/b");
  EXPECT_FALSE(Local::ExistsFile("a/b"));
  Local::DeleteDir("a", false);
  EXPECT_FALSE(Local::ExistsDir("a"));
}

TEST_F(LocalFiles, PathsOutsideTheDataFolderAreRefused) {
  for (const char* path : {"../x", "a/../../x", "a/b/../../../x", "/../x", ".."}) {
    EXPECT_THROW(Local::CreateLocalFile(path, "x"), Error) << path;
    EXPECT_THROW(Local::DeleteDir(path, true), Error) << path;
  }
  EXPECT_EQ(Local::FullPath("a/../b..c"), folder + "a/../b..c");
}

TEST_F(LocalFiles, FileUtilLogsFailuresAndReturnsFalse) {
  EXPECT_EQ(FileUtil::ReadFile(folder + "none"), std::nullopt);
  EXPECT_TRUE(log.take("none: No such file"));
  EXPECT_TRUE(FileUtil::WriteFile(folder + "new/text", "\xEF\xBB\xBFtext"));
  EXPECT_EQ(FileUtil::ReadFile(folder + "new/text"), "text") << "without the byte-order mark";
  EXPECT_FALSE(FileUtil::WriteFile(folder + "new/text", std::nullopt));
  EXPECT_FALSE(FileUtil::WriteFile(folder + "new", "a folder is there"));
  EXPECT_TRUE(log.take("Renaming"));
  EXPECT_EQ(FileUtil::ReadFile(folder + "new/text"), "text");
}

TEST_F(LocalFiles, FailedOutputDoesntReplaceTheOldFile) {
  FileUtil::WriteFile(folder + "in", "in");
  FileUtil::WriteFile(folder + "out", "old");
  EXPECT_FALSE(FileUtil::OpenFile(folder + "in", folder + "out", [](FileStream& input, FileStream& output) {
    output << "half";
    return false;
  }));
  EXPECT_EQ(FileUtil::ReadFile(folder + "out"), "old");
  EXPECT_TRUE(FileUtil::OpenFile(
      folder + "in", folder + "out", [](FileStream& input, FileStream& output) { output << input.rest() << "to"; }));
  EXPECT_EQ(FileUtil::ReadFile(folder + "out"), "into");
}

TEST(FilePaths, PathsAreJoinedAndSplit) {
  EXPECT_EQ(FileUtil::CombinePath("a/", "/b"), "a//b");
  EXPECT_EQ(FileUtil::CombinePath("a", "b"), "a/b");
  EXPECT_EQ(FileUtil::CombinePath("", "b"), "b");
  EXPECT_EQ(FileUtil::GetDirParent("a/b/c/"), "a/b/");
  EXPECT_EQ(FileUtil::GetDirParent("a/b/c"), "a/b/");
  EXPECT_EQ(FileUtil::GetDirParent("a"), "");
  EXPECT_EQ(FileUtil::GetFileParent("a/b"), "a/");
  EXPECT_EQ(FileUtil::GetFileParent("a"), "");
  EXPECT_EQ(FileUtil::FormatPath("a\\b", true), "a/b/");
}

TEST_F(LocalFiles, ForeachFilesReportsProgressAndSkipsExclusions) {
  for (const char* name : {"in/b/2.txt", "in/1.txt", "in/3.tmp"}) Local::CreateLocalFile(name, name);
  std::vector<std::string> copied, told;
  const auto walk = [&](bool onlyNewer) {
    copied.clear();
    FileUtil::ForeachFiles(
        folder + "in", folder + "out", "\\.tmp$", onlyNewer,
        [&](FileStream& input, FileStream& output) { output << copied.emplace_back(input.rest()); },
        [&](int number, int count, const std::string& path) {
          told.push_back(fmt::format("{}/{} {}", number, count, path.substr(folder.size())));
        });
  };
  walk(true);
  EXPECT_THAT(copied, ElementsAre("in/1.txt", "in/b/2.txt"));
  EXPECT_THAT(told, ElementsAre("1/3 in/1.txt", "2/3 in/3.tmp", "3/3 in/b/2.txt"));
  EXPECT_EQ(Local::GetLocalFile("out/b/2.txt"), "in/b/2.txt");
  walk(true);
  EXPECT_THAT(copied, ElementsAre()) << "all output files are up to date";
  walk(false);
  EXPECT_EQ(copied.size(), 2u);
  EXPECT_EQ(FileHelper::GetDirectorySize(folder + "in"), 8u + 10u + 8u);
}

TEST_F(LocalFiles, ReadLinesStopsAtANulCharacter) {
  const std::string file = folder + "lines";
  EXPECT_EQ(FileHelper::ReadLines(folder + "no/lines", FileMode::Open), std::nullopt);
  FileHelper::WriteLinesText(file, {"一", "", "3"}, FileMode::Create);
  EXPECT_THAT(*FileHelper::ReadLines(file, FileMode::Open), ElementsAre("一", "", "3"));
  FileHelper::WriteBytes(file, std::string("\0rest", 5), FileMode::Append);
  EXPECT_THAT(*FileHelper::ReadLines(file, FileMode::Open), ElementsAre("一", "", "3"));
  EXPECT_TRUE(FileHelper::ReadBytes(file, FileMode::Open)->ends_with(std::string("\0rest", 5)));
  EXPECT_EQ(FileHelper::ReadBytes(folder + "no/lines", FileMode::Open), std::nullopt);
}

TEST_F(LocalFiles, FilesExistUntilTheyAreDeleted) {
  const std::string file = folder + "text";
  FileUtil::WriteFile(file, "一");
  EXPECT_TRUE(FileHelper::Exists(file));
  EXPECT_FALSE(FileHelper::Exists(folder)) << "a folder is no file";
  EXPECT_EQ(GameUtility::LoadTxtByIO(file), "一");
  FileUtil::DeleteFile(file);
  FileUtil::DeleteFile(file);
  EXPECT_FALSE(FileHelper::Exists(file));
  EXPECT_EQ(GameUtility::LoadTxtByIO(file), "");
}

}  // namespace Ostra
