#include "CanvasTest.h"
#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "canvas/CanvasGroup.h"
#include "core/Session.h"
#include "drawing/PictureFile.h"
#include "panels/FeatImageItem.h"
#include "panels/FeatScrollRect.h"
#include "resources/Archive.h"
#include "resources/Resources.h"
#include "state/PlayerData.h"
#include "tables/ContentTables.h"
#include "world/Files.h"

namespace Ostra {
namespace {

class RankPicturesTest : public CanvasTest {
protected:
  RankPicturesTest() {
    service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
    loadTables();
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
    int width = 0;
    for (const char* const name : kPictures)
      replaceFile(dataFolder() / "package/gameassets/feattexture" / name,
          Archive::write({{std::string(name) + ".png", writePng(Texture(++width, 1))}}));
    makeCanvas();
  }

  static constexpr const char* kPictures[] = {
      "title_body_1", "title_body_3", "title_body_1_2", "title_body_3_2", "skull_1", "skull_6", "hair_6"};

  // Returns the name of a picture. In this test, each picture has a different width, by which it is recognised.
  static const char* nameOf(const RawImage& image) { return kPictures[image.texture->width() - 1]; }
};

TEST_F(RankPicturesTest, PlayerPictureShowsTheTitleAndTheChosenHead) {
  const Ref<Object> made = put(R"({"template": "Widgets/FeatFigure"})");
  const auto figure = made->component<FeatImageItem>();
  figure->InitFeatImage("Tit_3", "6");
  EXPECT_STREQ(nameOf(*figure->Image_Body), "title_body_3_2");
  EXPECT_STREQ(nameOf(*figure->Image_Head), "skull_6");
  EXPECT_STREQ(nameOf(*figure->Image_Hair), "hair_6");
  EXPECT_EQ(RectTransform::of(figure->Image_Head->object()).anchoredPosition(), vec2(0, 124));

  constexpr bool kShowsName = false, kShowsNow = false, kIsMySelf = true;
  figure->InitFeatImage("Tit_77", "99", kShowsName, kShowsNow, kIsMySelf);
  EXPECT_STREQ(nameOf(*figure->Image_Body), "title_body_1");
  EXPECT_STREQ(nameOf(*figure->Image_Head), "skull_1");
  EXPECT_FALSE(figure->Image_Hair->object().active());

  session().isMyCity = session().isMyCityShown = true;
  GameData::PlayerData::Instance().SetHead("6");
  EXPECT_STREQ(nameOf(*figure->Image_Head), "skull_6");
  EXPECT_TRUE(figure->Image_Hair->object().active());
}

struct Swipe {
  const char* name;
  float way;
  int32_t reported;
};

TEST_F(RankPicturesTest, SwipeShowsTheNextRank) {
  const Ref<Object> made = put(R"({"template": "Widgets/FeatRanks", "name": "Ranks"})");
  const auto ranks = made->component<FeatScrollRect>();
  int32_t reported = 0;
  ranks->OnCurIndexAction += [&](int32_t index) { reported = index; };

  for (const Swipe& swipe : {Swipe{"to the next rank", -100, 3}, Swipe{"too short for a swipe", -10, 2},
           Swipe{"to the previous rank", 100, 1}, Swipe{"too far for a swipe", -400, 3}}) {
    SCOPED_TRACE(swipe.name);
    ranks->SetShowMainIndex(1);
    EXPECT_EQ(reported, 2);
    Finger().drag("Ranks", {swipe.way, 0});
    EXPECT_EQ(reported, swipe.reported);
    EXPECT_EQ(ranks->GetCurMidIndex(), swipe.reported - 1);
  }
  ranks->SetShowMainIndex(9);
  EXPECT_EQ(reported, 9);  // pictures 9 and 10, the last two, are both reported as 9
  const auto all = ranks->featImages();
  EXPECT_EQ(all[7]->component<CanvasGroup>()->alpha, 0);
  EXPECT_EQ(all[8]->component<CanvasGroup>()->alpha, 1);
}

}  // namespace
}  // namespace Ostra
