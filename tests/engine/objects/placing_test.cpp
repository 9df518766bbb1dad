#include "WorldTest.h"
#include "objects/Component.h"

namespace Ostra {
namespace {

// Sets the x position of its object to the y position of the parent.
class TestProvider : public Component, public ComputedTransformProvider {
public:
  void place(vec3& position, quat&, vec3&) override { position.x = object().parent()->transform.localPosition().y; }
  void onPositionSet(vec3 position) override { set = position; }
  vec3 set{0};
};

TEST(TransformProviderTest, ProviderComputesThePositionWhenItIsRead) {
  const World world;
  const Ref<Object> top = makeObject("top"), leaning = makeObject("leaning", top);
  top->transform.setLocalPosition({0, 2, 0});
  const Ref<TestProvider> placing = leaning->add<TestProvider>();
  EXPECT_EQ(leaning->transform.localPosition(), vec3(2, 0, 0));
  top->transform.setLocalPosition({0, 5, 0});
  EXPECT_EQ(leaning->transform.position(), vec3(5, 5, 0));
  leaning->transform.setLocalPosition({7, 1, 0});
  EXPECT_EQ(placing->set, vec3(7, 1, 0));
  EXPECT_EQ(leaning->transform.localPosition(), vec3(5, 1, 0));

  const Ref<Object> copy = instantiate(*leaning, top);
  EXPECT_EQ(copy->transform.localPosition(), vec3(5, 1, 0));
  destroyNow(copy->component<TestProvider>());
  copy->transform.setLocalPosition({7, 1, 0});
  EXPECT_EQ(copy->transform.localPosition(), vec3(7, 1, 0));
}

}  // namespace
}  // namespace Ostra
