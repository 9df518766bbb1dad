#include "drawing/PictureFile.h"

#include "WorldTest.h"
#include "drawing/Renderer.h"
#include "resources/Resources.h"
#include "world/Files.h"

namespace Ostra {
namespace {

class PictureTest : public WorldTest {
protected:
  PictureTest() { service<Resources>().add(std::make_shared<FolderSource>(dataFolder())); }
};

TEST_F(PictureTest, PngRoundTripKeepsThePixels) {
  Texture texture(3, 2);
  texture.setPixel(0, 0, {1, 0, 0, 1});
  texture.setPixel(2, 1, {0, 0, 1, 0.2f});
  EXPECT_EQ(readPicture(writePng(texture), "picture")->bytes(), texture.bytes());
}

TEST_F(PictureTest, SpriteIsAWholePictureOrAPart) {
  replaceFile(dataFolder() / "Panels.png", writePng(Texture(8, 4)));
  replaceFile(
      dataFolder() / "Corner.sprite.json", R"({"texture": "Panels", "rect": [4, 0, 4, 4], "border": [1, 1, 1, 1]})");
  replaceFile(dataFolder() / "Beyond.sprite.json", R"({"texture": "Panels", "rect": [6, 0, 4, 4]})");
  replaceFile(dataFolder() / "Endless.sprite.json", R"({"texture": "Panels", "pixelsPerUnit": 0})");
  const auto corner = loadResource<Sprite>("Corner");
  ASSERT_TRUE(corner);
  EXPECT_EQ(corner->texture, loadResource<Texture>("Panels"));
  EXPECT_EQ(loadResource<Sprite>("Panels")->rect, (Rect{0, 0, 8, 4}));
  EXPECT_FALSE(loadResource<Sprite>("Beyond"));
  EXPECT_TRUE(log.take("Beyond.sprite.json: the sprite's rectangle lies outside of the picture"));
  EXPECT_FALSE(loadResource<Sprite>("Endless"));
  EXPECT_TRUE(log.take("Endless.sprite.json: pixelsPerUnit can't be 0"));
}

TEST_F(PictureTest, DamagedPictureIsRefusedWithNameAndReason) {
  const std::string whole = writePng(Texture(64, 64, {1, 0.5f, 0, 1}));
  std::string changed = whole, huge = whole;
  changed[whole.size() / 2] ^= 0x55;
  huge.replace(16, 4, std::string("\x7F\xFF\xFF\xFF", 4));
  const struct {
    std::string bytes;
    const char* reason;
  } cases[] = {{whole.substr(0, 20), "incomplete"}, {whole.substr(0, whole.size() / 2), ""}, {changed, ""},
      {huge, "2147483647 x 64 pixels"}, {"GIF89a", "neither PNG nor JPEG"}, {"\xFF\xD8\xFF\xE0", "incomplete"}};
  for (const auto& [bytes, reason] : cases) {
    try {
      readPicture(bytes, "Gate.png");
      ADD_FAILURE() << "the picture must be refused, but was read; expected error: " << reason;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), testing::AllOf(testing::HasSubstr("Gate.png"), testing::HasSubstr(reason)));
    }
  }
}

TEST_F(PictureTest, MissingMeshOrSpriteIsReplacedByAPlaceholder) {
  const Ref<Object> gate = make(R"({"components": [{"type": "MeshRenderer", "mesh": "Models/Nothing"},
      {"type": "SpriteRenderer", "sprite": "Nothing"}]})");
  std::vector<DrawItem> items;
  for (Drawable* each : gate->components<Drawable>()) each->collect(items);
  EXPECT_EQ(items.size(), 2);
  EXPECT_TRUE(log.take("No Mesh 'Models/Nothing'"));
  EXPECT_TRUE(log.take("No Sprite 'Nothing'"));
}

}  // namespace
}  // namespace Ostra
