#include "WorldTest.h"
#include "animation/Animator.h"
#include "resources/Resources.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra {
namespace {

class PeopleTest : public WorldTest {
protected:
  PeopleTest() { service<Resources>().add(std::make_unique<FolderSource>("content/resources")); }

  Ref<Object> person(const std::string& name) {
    return make(readFile("content/GameAssets/" + name + ".template.json").value());
  }
};

TEST_F(PeopleTest, LegsSwingOnlyWhileWalking) {
  for (const char* name : {"UnitModel/unit_nancunmin", "HeroModel/hero_zhuifeng"}) {  // the second model rides a horse
    const Ref<Object> model = person(name);
    const auto swing = [&](const char* leg) { return model->child(leg)->transform.localRotation().x; };
    float most = 0;
    const auto look = [&] {
      most = 0;
      for (int i = 0; i < 20; ++i) {
        frames(1, 0.05);
        most = std::max(most, swing("Figure/RightLeg"));
        EXPECT_NEAR(swing("Figure/RightLeg"), -swing("Figure/LeftLeg"), 0.01f) << name;
      }
    };
    look();
    EXPECT_NEAR(most, 0, 0.001f) << name;
    model->component<Animator>()->set("isMove", 1);
    look();
    EXPECT_GT(most, 0.2f) << name;
    model->component<Animator>()->set("isMove", 0);
    frames(10, 0.05);
    look();
    EXPECT_NEAR(most, 0, 0.001f) << name;
  }
}

TEST_F(PeopleTest, DeadUnitFallsAndStaysDown) {
  const Ref<Object> soldier = person("UnitModel/unit_daodun");
  frames(2, 0.05);
  soldier->component<Animator>()->setTrigger("Die");
  frames(40, 0.05);
  EXPECT_TRUE(soldier->component<Animator>()->state().is("Dead"));
  EXPECT_LT(soldier->child("Figure")->transform.localRotation().x, -0.6f);
}

}  // namespace
}  // namespace Ostra
