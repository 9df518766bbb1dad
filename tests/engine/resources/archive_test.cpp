#include "resources/Archive.h"

#include "WorldTest.h"
#include "drawing/PictureFile.h"
#include "world/Files.h"

namespace Ostra {
namespace {

class ArchiveTest : public WorldTest {
protected:
  std::filesystem::path keep(const std::string& name, const std::string& bytes) {
    replaceFile(dataFolder() / name, bytes);
    return dataFolder() / name;
  }
};

const char* const kGate = R"({"name": "Gate", "children": [{"name": "Lamp"}]})";

TEST_F(ArchiveTest, SynchronousAndAsynchronousOpeningGiveTheSameAssets) {
  const auto file = keep("gate", Archive::write({{"Gate.template.json", kGate}, {"Parts/Note.txt", "大门"}}));

  ArchiveOpening opening(file);  // reads the file in the background while Archive::open() reads it, too
  const auto archive = Archive::open(file);
  const auto later = opening.result();
  EXPECT_TRUE(opening.done());

  for (const auto& each : {archive, later}) {
    EXPECT_THAT(each->files(), testing::ElementsAre("Gate.template.json", "Parts/Note.txt"));
    EXPECT_EQ(each->load<TextAsset>("Parts/Note")->text(), "大门");
    EXPECT_EQ(each->loadAll().size(), 2);
    EXPECT_EQ(each->load<TextAsset>("Gate"), nullptr);  // a template isn't a text
  }
}

TEST_F(ArchiveTest, PicturesAreDecodedInTheBackgroundAndDamagedOnesAreLogged) {
  const std::string picture = writePng(Texture(2, 3));
  const auto file = keep("flags", Archive::write({{"Flag.png", picture}, {"Torn.png", picture.substr(0, 40)}}));
  const auto archive = ArchiveOpening(file).result();
  const auto flag = archive->load<Texture>("Flag");
  EXPECT_EQ(flag->height(), 3);
  EXPECT_EQ(flag->name, "Flag");
  EXPECT_EQ(archive->load<Sprite>("Flag")->texture, flag);
  EXPECT_EQ(archive->load<Texture>("Torn"), nullptr);
  EXPECT_TRUE(log.take("Torn.png")) << "the damaged picture must be logged";
}

TEST_F(ArchiveTest, LoadedAssetsOutliveTheirArchive) {
  std::shared_ptr<Template> gate;
  {
    const auto archive = Archive::of(Archive::write({{"Gate.template.json", kGate}}), "gate");
    gate = archive->load<Template>("Gate");
  }
  EXPECT_TRUE(instantiate(*gate)->child("Lamp"));
}

TEST_F(ArchiveTest, OpenArchiveProvidesResources) {
  auto archive = Archive::of(Archive::write({{"Note.txt", "here"}}), "notes");
  EXPECT_EQ(loadResource<TextAsset>("Note")->text(), "here");
  archive.reset();
  EXPECT_EQ(loadResource<TextAsset>("Note"), nullptr);
  EXPECT_TRUE(log.take("No TextAsset 'Note'"));
}

TEST_F(ArchiveTest, DamagedArchiveIsRefusedWithNameAndReason) {
  const std::string whole = Archive::write({{"Long.txt", std::string(5000, 'x') + "end"}, {"Other.txt", "other"}});
  const auto refused = [](std::string bytes) {
    try {
      const auto archive = Archive::of(std::move(bytes), "some archive");
      for (const std::string& file : archive->files()) archive->read(file);
      return std::string("nothing");
    } catch (const Error& error) {
      return std::string(error.what());
    }
  };
  EXPECT_EQ(refused(whole), "nothing");
  EXPECT_THAT(refused(whole.substr(0, whole.size() / 2)), testing::HasSubstr("some archive"));
  EXPECT_THAT(refused("no archive at all"), testing::HasSubstr("some archive"));

  std::string changed = whole;  // with one changed byte
  changed[45] ^= 0x55;
  EXPECT_THAT(refused(changed), testing::HasSubstr("some archive"));

  const auto partly = Archive::of(changed, "some archive");  // a damaged file doesn't affect the others
  EXPECT_EQ(partly->load<TextAsset>("Long"), nullptr);
  EXPECT_TRUE(log.take("Long.txt: Reading Long.txt in some archive"));
  EXPECT_EQ(partly->load<TextAsset>("Other")->text(), "other");

  // Other.txt gets a path that leads out of the archive. A zip file contains each path twice.
  std::string outside = whole;
  for (size_t at; (at = outside.find("Other.txt")) != std::string::npos;) outside.replace(at, 9, "../er.txt");
  EXPECT_THAT(refused(outside), testing::HasSubstr("isn't a valid path"));

  std::string huge = whole;  // the file list at the end of the archive gives an impossible size
  const size_t listed = huge.rfind("Long.txt") - 46 + 24;
  huge.replace(listed, 4, std::string("\0\0\0\x10", 4));
  EXPECT_THAT(refused(huge), testing::HasSubstr("some archive"));
}

TEST_F(ArchiveTest, MissingArchiveThrows) {
  EXPECT_THROW(Archive::open(dataFolder() / "nothing"), Error);
  EXPECT_THROW(ArchiveOpening(dataFolder() / "nothing").result(), Error);
}

}  // namespace
}  // namespace Ostra
