#include "CanvasTest.h"
#include "canvas/Image.h"
#include "drawing/ParticleSystem.h"
#include "ui/AutoLoadPrefab.h"
#include "ui/SortingOrders.h"

namespace Ostra {
namespace {

TEST_F(CanvasTest, OffsetKeepsTheDrawingOrderInsideAnEffect) {
  const Ref<Object> effect = put(R"({"name": "Effect", "components": [{"type": "ChangeRendererSortingOrderScript"}],
      "children": [
        {"name": "Glow", "components": [{"type": "MeshRenderer"}, {"type": "SortingOrderScript", "SortingOrder": 5}]},
        {"name": "Words", "active": false, "components": [{"type": "Canvas", "sortingOrder": 2}]}]})");
  const Ref<Renderer> glow = effect->child("Glow")->component<Renderer>();
  const Ref<Canvas> words = effect->child("Words")->component<Canvas>();
  ChangeRendererSortingOrderScript::AddOrder(effect, 130);
  EXPECT_EQ(glow->sortingOrder(), 0);  // no effect before Init was called

  effect->component<ChangeRendererSortingOrderScript>()->Init();
  for (const int order : {130, 10}) {
    ChangeRendererSortingOrderScript::AddOrder(effect, order);
    EXPECT_EQ(glow->sortingOrder(), order + 5);
    EXPECT_EQ(words->sortingOrder, order + 2);
    EXPECT_TRUE(words->overrideSorting);
  }
  UIChangeRendererSortingOrderScript::AddOrder(nullptr, 1);
}

TEST_F(CanvasTest, RendererUsesTheRenderQueueOfItsElement) {
  const Ref<Image> element = put(R"({"name": "Element", "components": [{"type": "Image"}]})")->component<Image>();
  element->material = std::make_shared<Material>();
  element->material->renderQueue = 3000;
  const Ref<MeshRenderer> model = makeObject("Model")->add<MeshRenderer>(),
                          other = makeObject("Other")->add<MeshRenderer>();
  model->object().add<RenderQueueModifier>()->m_target = element;
  frames(2);
  EXPECT_EQ(model->material()->renderQueue, 3001);
  EXPECT_NE(other->material()->renderQueue, 3001);
}

TEST_F(CanvasTest, ParticlesUseTheSortingOrderOfACanvas) {
  const Ref<Object> smoke = put(R"({"name": "Smoke", "components": [{"type": "ParticleSystem"}]})");
  const Ref<ParticleDepthAdjuster> adjuster = smoke->add<ParticleDepthAdjuster>();
  adjuster->Play();
  EXPECT_TRUE(log.take("ParticleDepthAdjuster base bg is null."));
  adjuster->m_baseBg = canvas->component<Canvas>();
  adjuster->m_baseBg->sortingOrder = 77;
  adjuster->Play();
  EXPECT_EQ(smoke->component<ParticleSystem>()->sortingOrder(), 77);
}

TEST_F(WorldTest, NestedPrefabIsLoadedOnce) {
  const Ref<Object> outer = makeObject("Outer");
  outer->setActive(false);
  const Ref<AutoLoadPrefab> loader = outer->add<AutoLoadPrefab>();
  loader->LoadMoment = AutoLoadPrefab::AutoLoadMoment::OnEnable;
  loader->SourcePrefab = Template::read("Inner", parseJson(R"({"name": "Inner", "position": [1, 2, 3]})", "Inner"));
  for (int i = 0; i < 3; ++i) {
    outer->setActive(true);
    outer->setActive(false);
  }
  EXPECT_EQ(outer->childCount(), 1u);
  EXPECT_EQ(loader->GetLoadObject()->transform.localPosition(), vec3(1, 2, 3));
  loader->DestroyInstancePrefab();
  EXPECT_FALSE(loader->GetLoadObject());
  outer->setActive(true);
  EXPECT_EQ(outer->childCount(), 1u);
}

}  // namespace
}  // namespace Ostra
