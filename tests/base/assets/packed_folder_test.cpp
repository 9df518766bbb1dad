#include "pack/PackedFolder.h"

#include "WorldTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

namespace fs = std::filesystem;

class PackedFolderTest : public WorldTest {
protected:
  PackedFolder packed() { return {dataFolder() / "packed", listFiles(content)}; }
  void pack() { packed().write({{"VersionData.txt", "1"}, {"gameassets/rules", "packed"}}); }

  const fs::path content = dataFolder() / "content";
};

TEST_F(PackedFolderTest, ContentIsPackedAgainOnlyAfterAChange) {
  replaceFile(content / "tables/hero.tsv", "old");
  replaceFile(content / "story.txt", "old");
  EXPECT_FALSE(packed().isUpToDate());
  const std::pair<const char*, std::function<void()>> kChanges[] = {
      {"changed file", [&] { replaceFile(content / "tables/hero.tsv", "newer"); }},
      {"file from an older archive",
          [&] {
            replaceFile(content / "story.txt", "new");
            fs::last_write_time(content / "story.txt", fs::file_time_type::clock::now() - std::chrono::hours(48));
          }},
      {"added file", [&] { replaceFile(content / "tables/unit.tsv", ""); }},
      {"deleted file", [&] { fs::remove(content / "tables/unit.tsv"); }},
      {"damaged package", [&] { fs::remove(dataFolder() / "packed/gameassets/rules"); }},
  };
  for (const auto& [name, change] : kChanges) {
    pack();
    EXPECT_TRUE(packed().isUpToDate()) << "before: " << name;
    change();
    EXPECT_FALSE(packed().isUpToDate()) << name;
  }
}

TEST_F(PackedFolderTest, ChangeDuringPackingIsPackedNextTime) {
  replaceFile(content / "story.txt", "old");
  const PackedFolder folder = packed();
  replaceFile(content / "story.txt", "newer");
  folder.write({{"VersionData.txt", "1"}, {"gameassets/rules", "packed"}});
  EXPECT_FALSE(packed().isUpToDate());
}

}  // namespace
}  // namespace Ostra
