#include "net/SendJsonDataToServerHelper.h"
#include "panels/TopInfoPanel.h"
#include "panels/TopUnit.h"
#include "state/PlayerData.h"
#include "tables/ContentTables.h"
#include "ui/IconSets.h"
#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// The announcement banner and the resource bars at the top of the main view.
class MainViewTopTest : public ScreenTest {
protected:
  Ref<Object> putPart(const char* name) {
    constexpr const char* kView = "content/GameAssets/GameUI/Panel_PlayerMainView.template.json";
    const Json view = parseJson(*readFile(kView), kView);
    for (const Json& part : view.at("children").as_array())
      if (part.at("name").as_string() == name) return put(writeJson(part));
    throw Error("{} has no {}", kView, name);
  }
};

TEST_F(MainViewTopTest, AnnouncementsScrollThroughTheBannerOneAfterAnother) {
  for (const int width : {853, 1136, 1493}) {
    makeCanvas(width, 640);
    const Ref<TopUnit> banner = putPart("News")->component<TopUnit>();
    const auto isVisible = [&] { return Finger::middleOf(*banner->UIG).y < 640; };
    const auto announce = [](const char* text) {
      SendJsonDataToServerHelper::Instance().responseMessage(
          ServerJsonPackage(fmt::format(R"({{"messageType": "C2S_Roll_Msg_Send", "error": 1, "data": "{}"}})", text)));
    };
    frames(1);
    EXPECT_FALSE(isVisible());
    for (const char* text : {"一", "二", "三"}) announce(text);
    for (const char* text : {"一", "二", "三"}) {
      frames(80, 0.1);
      EXPECT_TRUE(isVisible());
      EXPECT_EQ(banner->Text_MoveText->text, text);
      frames(text == std::string_view("一") ? 78 : 71, 0.1);
    }
    frames(8, 0.1);
    EXPECT_FALSE(isVisible());
    EXPECT_FALSE(banner->isPlaying());

    // The next scene shows the announcements that haven't begun.
    announce("四");
    frames(8, 0.1);
    destroyNow(canvas);
    announce("五");
    makeCanvas(width, 640);
    const Ref<TopUnit> next = putPart("News")->component<TopUnit>();
    const vec3 place = next->transform().localPosition();
    next->transform().setLocalPosition(place + vec3(0, 10000, 0));  // outside the screen, like a screen that is opening
    frames(1);
    next->transform().setLocalPosition(place);
    frames(80, 0.1);
    EXPECT_EQ(next->Text_MoveText->text, "五");
    EXPECT_LT(Finger::middleOf(*next->UIG).y, 640);
    destroyNow(canvas);
  }
}

TEST_F(MainViewTopTest, AnnouncementColoursAreConverted) {
  EXPECT_EQ(TopUnit::getColor("{r:255,g:128,b:0}"), "ff8000");
}

TEST_F(MainViewTopTest, ResourceBarsFollowThePlayersResources) {
  loadTables();
  haveIconSets(dataFolder(), {"TokenIcon"});
  GameData::PlayerData& player = GameData::PlayerData::Instance();
  player.SetMaxGold(1000);
  player.SetGold(250);
  const Ref<TopInfoPanel> purse = putPart("Purse")->component<TopInfoPanel>();
  frames(1);
  EXPECT_EQ(purse->Text_CurGold->text, "250");
  EXPECT_FLOAT_EQ(purse->Slider_Gold->value(), 0.25f);
  EXPECT_EQ(purse->Slider_Food->value(), 0);  // the player can't store any food
  EXPECT_FALSE(purse->Image_GoldMAX->active());
  player.AddGold(750);
  EXPECT_EQ(purse->Text_CurGold->text, "1000");
  EXPECT_FLOAT_EQ(purse->Slider_Gold->value(), 1);
  EXPECT_TRUE(purse->Image_GoldMAX->active());
}

}  // namespace
}  // namespace Ostra
