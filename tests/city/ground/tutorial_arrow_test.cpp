#include "ground/TutorialArrow.h"

#include "ui/ScreenTest.h"

namespace Ostra {
namespace {

using TutorialArrow = ScreenTest;

TEST_F(TutorialArrow, ArrowBouncesBesideItsTarget) {
  const Ref<Object> thing = makeObject("Thing", makeObject("Screen"));
  thing->transform.setLocalPosition({10, 20, 0});
  thing->transform.setLocalScale({40, 60, 1});
  thing->layer = 3;
  const Ref<Object> above = AddTutorialArrow(thing, 5), aside = AddTutorialArrowLd(thing, 5);
  EXPECT_EQ(above->parent(), thing->parent());
  EXPECT_EQ(above->layer, 3);
  EXPECT_EQ(above->transform.localPosition(), vec3(10, 130, 5));
  EXPECT_EQ(aside->transform.localPosition(), vec3(30, 130, 5));
  EXPECT_EQ(aside->transform.localScale(), vec3(100, 100, 1));

  thing->transform.setLocalPosition({10, 20, 7});
  for (const Ref<Object>& arrow : {AddTutorialArrow(thing, 0), AddTutorialArrowLd(thing, 0)})
    EXPECT_EQ(arrow->transform.localPosition().z, 7) << "0 means the depth of the target";

  float lowest = 130;
  for (int i = 0; i < 20; ++i) {
    frames(1, 0.05);
    lowest = std::min(lowest, above->transform.localPosition().y);
  }
  EXPECT_NEAR(lowest, 100, 5);
}

}  // namespace
}  // namespace Ostra
