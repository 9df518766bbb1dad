#include "ui/SortingOrders.h"

#include "core/OstraUtil.h"
#include "drawing/ParticleSystem.h"
#include "ui/WeftUtil.h"
#include "world/Log.h"

namespace Ostra {

namespace {

template <class T>
void addOrder(const Ref<Object>& target, int32_t order) {
  if (!target) return;
  const Ref<T> own = target->component<T>();
  (own ? own : target->add<T>())->AddOrder(order);
}

// Calls `set` for each object that still exists and has a stored order.
template <class T, class Set>
void lift(const std::vector<Ref<T>>& things, const std::vector<int32_t>& orders, int32_t by, const Set& set) {
  for (size_t i = 0; i < std::min(things.size(), orders.size()); ++i)
    if (things[i]) set(things[i], by + orders[i]);
}

}  // namespace

static constexpr int32_t kInterfaceLayer = 5;

void drawWithCanvas(Ref<Object> thing) {
  Ref<Canvas> canvas = thing->componentAbove<Canvas>(Search::All);
  while (canvas && !canvas->overrideSorting && !canvas->isRoot())
    canvas = canvas->object().parent()->componentAbove<Canvas>(Search::All);
  if (!canvas) return;
  OstraUtil::UpdateLayer(thing, kInterfaceLayer, true);
  for (const Ref<Renderer>& renderer : thing->componentsBelow<Renderer>(Search::All)) {
    renderer->setSortingLayer(canvas->sortingLayer);
    renderer->setSortingOrder(canvas->sortingOrder);
  }
}

void SortingOrderOffset::Init() {
  Canvases = object().componentsBelow<Canvas>(Search::All);
  CanvasesOrders.clear();
  for (const Ref<Canvas>& canvas : Canvases) CanvasesOrders.push_back(canvas->sortingOrder);
}

void SortingOrderOffset::AddOrder(int32_t order) {
  lift(Canvases, CanvasesOrders, order, WEFTHelper::SetCanvasOrderInLayer);
}

void UIChangeRendererSortingOrderScript::AddOrder(Ref<Object> target, int32_t order) {
  addOrder<UIChangeRendererSortingOrderScript>(target, order);
}

void ChangeRendererSortingOrderScript::Init() {
  SortingOrderOffset::Init();
  Renderers = object().componentsBelow<Renderer>(Search::All);
  RendererOrders.clear();
  for (const Ref<Renderer>& renderer : Renderers) {
    const Ref<SortingOrderScript> told = renderer->component<SortingOrderScript>();
    RendererOrders.push_back(told ? told->SortingOrder : renderer->sortingOrder());
  }
}

void ChangeRendererSortingOrderScript::AddOrder(int32_t order) {
  SortingOrderOffset::AddOrder(order);
  lift(Renderers, RendererOrders, order,
      [](const Ref<Renderer>& renderer, int32_t lifted) { renderer->setSortingOrder(lifted); });
}

void ChangeRendererSortingOrderScript::AddOrder(Ref<Object> target, int32_t order) {
  addOrder<ChangeRendererSortingOrderScript>(target, order);
}

void SetRenderSortingOrders::SetSortingOrder(int32_t order) {
  sortingOrder_ = order;
  apply();
}

void SetRenderSortingOrders::apply() {
  for (const Ref<Renderer>& renderer : meshs)
    if (renderer) renderer->setSortingOrder(sortingOrder_);
}

void SetRenderSortingOrder::apply() {
  if (!mesh) mesh = component<Renderer>();
  meshs = {mesh};
  SetRenderSortingOrders::apply();
}

void RenderQueueModifier::DoInit() {
  _renderers = object().componentsBelow<Renderer>(Search::Active);
  _lastQueue = 0;
}

void RenderQueueModifier::onFixedStep() {
  if (!m_target) return;
  const int32_t queue = m_target->drawnMaterial().renderQueue + (m_type == RenderType::FRONT ? 1 : -1);
  if (queue == _lastQueue) return;
  _lastQueue = queue;
  for (const Ref<Renderer>& renderer : _renderers) {
    if (!renderer) continue;
    // Without a material, the renderer uses the default material that all renderers share. material() creates its own
    // copy.
    if (renderer->sharedMaterials.empty()) renderer->material();
    if (const auto& material = renderer->sharedMaterials.front()) material->renderQueue = queue;
  }
}

void ParticleDepthAdjuster::RefreshDepth(Ref<Object> target) {
  if (!m_baseBg) return Log::warning("ParticleDepthAdjuster base bg is null.");
  for (const Ref<ParticleSystem>& particles : target->componentsBelow<ParticleSystem>(Search::Active)) {
    particles->setSortingLayer(m_baseBg->sortingLayer);
    particles->setSortingOrder(m_baseBg->sortingOrder);
  }
}

const MemberTable<SortingOrderScript> kSortingOrderScript = Members<&SortingOrderScript::SortingOrder>{};

const MemberTable<SortingOrderOffset> kSortingOrderOffset =
    Members<&SortingOrderOffset::Canvases, &SortingOrderOffset::CanvasesOrders, &SortingOrderOffset::Init>{};

const MemberTable<UIChangeRendererSortingOrderScript, SortingOrderOffset> kUIChangeRendererSortingOrderScript =
    Members<taking<Ref<Object>, int32_t>(&UIChangeRendererSortingOrderScript::AddOrder)>{};

const MemberTable<ChangeRendererSortingOrderScript, SortingOrderOffset> kChangeRendererSortingOrderScript =
    Members<&ChangeRendererSortingOrderScript::Renderers, &ChangeRendererSortingOrderScript::RendererOrders,
        taking<Ref<Object>, int32_t>(&ChangeRendererSortingOrderScript::AddOrder)>{};

const MemberTable<SetRenderSortingOrders> SetRenderSortingOrders::kMembers = {
    Members<&SetRenderSortingOrders::meshs, &SetRenderSortingOrders::SortingOrder,
        &SetRenderSortingOrders::SetSortingOrder>{},
    {"sortingOrder", &SetRenderSortingOrders::sortingOrder_},
};

const MemberTable<SetRenderSortingOrder, SetRenderSortingOrders> kSetRenderSortingOrder =
    Members<&SetRenderSortingOrder::mesh>{};

const EnumTable<RenderQueueModifier::RenderType> kRenderTypes =
    Members<RenderQueueModifier::RenderType::FRONT, RenderQueueModifier::RenderType::BACK>{};

const MemberTable<RenderQueueModifier> kRenderQueueModifier =
    Members<&RenderQueueModifier::m_target, &RenderQueueModifier::m_type>{};

const MemberTable<ParticleDepthAdjuster, AutoPlay> kParticleDepthAdjuster = Members<&ParticleDepthAdjuster::m_baseBg>{};

}  // namespace Ostra
