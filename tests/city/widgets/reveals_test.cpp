#include "WidgetTest.h"
#include "tables/FragmentTableItem.h"
#include "tables/heroTableItem.h"
#include "widgets/IconItem.h"
#include "widgets/RecruitReveals.h"

namespace Ostra {
namespace {

class Reveals : public WidgetTest {
protected:
  Reveals() {
    packTemplate("particleforui", "Effect_UI_chouka_5", R"({"name": "Burst"})");
    frames(2);
  }
};

TEST_F(Reveals, CardsTurnOneAfterTheOther) {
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
  const RoutineHandle rare = turn(1, "Her_feihu");  // who gets a show of his own isn't waited for
  EXPECT_FALSE(rare.running());
  EXPECT_EQ(shows, 1);

  const RoutineHandle nobody = turn(10, "Her_feihu");
  frames(2);
  EXPECT_FALSE(nobody.running());
}

}  // namespace
}  // namespace Ostra
