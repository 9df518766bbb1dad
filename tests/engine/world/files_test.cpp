#include "world/Files.h"

#include "DiskFaults.h"
#include "WorldTest.h"

namespace Ostra {

class FilesTest : public WorldTest {
protected:
  std::filesystem::path file = dataFolder() / "deep/er/file.txt";
};

TEST_F(FilesTest, MissingFileReadsAsNone) {
  EXPECT_EQ(readFile(file), std::nullopt);
  replaceFile(file, "");
  EXPECT_EQ(readFile(file), "");
  EXPECT_EQ(readFile(file / "below a file"), std::nullopt);
}

TEST_F(FilesTest, CrashDuringAWriteLeavesTheOldOrTheNewFile) {
  const std::string oldContent(100'000, 'o'), newContent(150'000, 'n');
  replaceFile(file, oldContent);
  int changes = 1;
  while (crashesAt(changes, [&] { replaceFile(file, newContent); })) {
    EXPECT_EQ(readFile(file), oldContent) << "after a crash before file operation " << changes;
    ++changes;
  }
  EXPECT_EQ(changes, 4) << "the file must be created, written and renamed";
  EXPECT_EQ(readFile(file), newContent);
}

TEST_F(FilesTest, FileStreamReplacesTheFileWhenItIsClosed) {
  replaceFile(file, "old");
  {
    FileStream dropped(file, FileMode::Create);
    dropped << std::string(100'000, 'x');
  }
  EXPECT_EQ(readFile(file), "old");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1)
      << "the unfinished file must be deleted";

  FileStream stream(file, FileMode::Create);
  for (int i = 0; i < 10'000; ++i) stream << i << '\n';
  EXPECT_EQ(readFile(file), "old");
  stream.close();

  FileStream appended(file, FileMode::Append);
  appended << "end";
  appended.close();

  FileStream reading(file, FileMode::Open);
  std::string line;
  for (int i = 0; i < 10; ++i) std::getline(reading, line);
  EXPECT_EQ(line, "9");
  EXPECT_TRUE(reading.rest().ends_with("9998\n9999\nend"));
}

TEST_F(FilesTest, FullDiskKeepsTheOldContentAndThrows) {
  replaceFile(file, "old");
  for (int change : {1, 2}) {
    try {
      withFullDisk(change, [&] { replaceFile(file, std::string(10'000, 'x')); });
      ADD_FAILURE() << "a full disk must cause an exception";
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), testing::EndsWith("file.txt.part: No space left on device"));
    }
    EXPECT_EQ(readFile(file), "old");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1)
        << "the unfinished file must be deleted";
  }
}

}  // namespace Ostra
