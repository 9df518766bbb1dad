#include "tables/FragmentTableItem.h"
#include "tables/heroTableItem.h"
#include "ui/WidgetTest.h"
#include "widgets/IconItem.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/RecruitReveals.h"

namespace Ostra {
namespace {

class RecruitEffectsTest : public WidgetTest {
protected:
  RecruitEffectsTest() {
    packTemplate("particleforui", "Effect_UI_chouka_5", R"({"name": "Burst"})");
    frames(2);
  }
};

TEST_F(RecruitEffectsTest, CardsTurnOverOneAfterAnother) {
  const auto ten = widget<EffectRecruitTen>("RecruitTen");
  frames(2);
  const auto cards = ten->object().componentsBelow<EffectRecruitCard>(Search::Active);
  ASSERT_EQ(cards.size(), 10u);
  const auto turn = [&](int32_t place, const char* hero) {
    return ten->start(ten->ShowCard(place, ExcelData::GetheroTableItem(hero)));
  };
  const RoutineHandle common = turn(0, "Her_xiaoman");
  frames(3, 0.1);
  EXPECT_TRUE(common.running());
  frames(6, 0.1);
  EXPECT_FALSE(common.running());
  EXPECT_TRUE(cards[0]->IsAimDone());
  EXPECT_EQ(cards[0]->object().componentBelow<IconItem>(Search::All)->ListID, "Her_xiaoman");

  int shows = 0;
  cards[1]->OnFinish = [&] { ++shows; };
  const RoutineHandle rare = turn(1, "Her_feihu");  // ends at once, because the hero is shown on a screen of its own
  EXPECT_FALSE(rare.running());
  EXPECT_EQ(shows, 1);

  const RoutineHandle nobody = turn(10, "Her_feihu");
  frames(2);
  EXPECT_FALSE(nobody.running());
}

// An IconItem shows an item either with its own images or in an item box, depending on the overload of Init.
class IconItemTest : public WidgetTest {
protected:
  Ref<IconItem> cell = widget<EffectRecruitCard>("RecruitCard")->object().componentBelow<IconItem>(Search::All);
};

TEST_F(IconItemTest, IconShowsTheNumberOfAnItemAndTheBadgeOfAFragment) {
  cell->Init("Ite_AP_1", 25, {.isShowLineupOrLuck = true});
  EXPECT_EQ(cell->Text_Num->text, "x25");
  EXPECT_EQ(cell->ShowItemType, ShowItemType::Item);
  EXPECT_FALSE(isShown(cell->Image_Type));
  cell->Init("Fra_Her_yunque", 0, {.isShowFragment = true, .isShowLineupOrLuck = true});
  EXPECT_EQ(cell->Text_Num->text, "");
  EXPECT_TRUE(isShown(cell->Image_Type));
  cell->Init("Nothing_1", 1, {.isShowLineupOrLuck = true});
  EXPECT_TRUE(log.take("Nothing_1"));
  log.take("no def: Nothing_1");
  EXPECT_EQ(cell->ListID, "Fra_Her_yunque");
}

TEST_F(IconItemTest, RewardWithoutATypeIsAHeroOrGems) {
  for (const auto& [code, kind] : {std::pair("Gem", ShowItemType::Token), {"Her_yunque", ShowItemType::Hero}}) {
    QDNWDef::DefReq reward{.codename = code, .num = 1};
    constexpr bool kShowsGlow = false, kIsButton = true;
    cell->Init(reward, kShowsGlow, kIsButton);
    EXPECT_EQ(cell->Image_Bg->object().children().back()->component<ItemBoxScript>()->ItemType(), kind);
    EXPECT_FALSE(isShown(cell->Image_Icon));
  }
}

}  // namespace
}  // namespace Ostra
