#pragma once

#include <memory>
#include <vector>

#include "canvas/Graphic.h"
#include "drawing/Renderer.h"
#include "ui/AutoRun.h"

// Components that set the drawing order, so that effects and models are drawn between the canvases of screens.
namespace Ostra {

struct ShaderNames {
  static constexpr const char* ImageGray = "WEFT/ImageGray";
  static constexpr const char* ImageGrayAndColor = "WEFT/ImageGrayAndColor";
};

// Draws an effect or model as part of a canvas: right after the element that precedes it in the tree.
void drawWithCanvas(Ref<Object> thing);

// The original sorting order of the renderer on the same object. ChangeRendererSortingOrderScript adds its offset to
// this order instead of the renderer's own order.
class SortingOrderScript : public Component {
public:
  int32_t SortingOrder = 0;
};

// Adds an offset to the sorting orders of all canvases below it. Init() stores the original orders. A template can
// already contain them.
class SortingOrderOffset : public Component {
public:
  std::vector<Ref<Canvas>> Canvases;
  std::vector<int32_t> CanvasesOrders;

  virtual void Init();
  virtual void AddOrder(int32_t order);  // replaces the previous offset
};

// Adds an offset to the sorting orders of all canvases below it, but not of renderers.
class UIChangeRendererSortingOrderScript : public SortingOrderOffset {
public:
  using SortingOrderOffset::AddOrder;
  static void AddOrder(Ref<Object> targetGameObject, int32_t order);  // has no effect while no orders are stored
};

// Adds an offset to the sorting orders of all canvases and renderers below it.
class ChangeRendererSortingOrderScript : public SortingOrderOffset {
public:
  std::vector<Ref<Renderer>> Renderers;
  std::vector<int32_t> RendererOrders;

  void Init() override;
  void AddOrder(int32_t order) override;
  static void AddOrder(Ref<Object> targetGameObject, int32_t order);  // has no effect while no orders are stored
};

// Sets several renderers to one sorting order.
class SetRenderSortingOrders : public Component {
public:
  std::vector<Ref<Renderer>> meshs;

  int32_t SortingOrder() const { return sortingOrder_; }
  void SetSortingOrder(int32_t order);
  void onEnabled() override { apply(); }

protected:
  virtual void apply();

private:
  static const MemberTable<SetRenderSortingOrders> kMembers;
  int32_t sortingOrder_ = 0;
};

// Sets one renderer to a sorting order. By default, that is the renderer on its own object.
class SetRenderSortingOrder : public SetRenderSortingOrders {
public:
  Ref<Renderer> mesh;

protected:
  void apply() override;
};

// Sets the render queue of the renderers below it, so that they are drawn in front of or behind an element of the
// interface.
class RenderQueueModifier : public Component {
public:
  enum class RenderType : int32_t { FRONT, BACK };
  Ref<Graphic> m_target;
  RenderType m_type = RenderType::FRONT;

  void DoInit();
  void onStart() override { DoInit(); }
  void onFixedStep() override;

private:
  std::vector<Ref<Renderer>> _renderers;
  int32_t _lastQueue = 0;
};

// Sets the sorting layer and order of particles to those of a canvas.
class ParticleDepthAdjuster : public AutoPlay {
public:
  Ref<Canvas> m_baseBg;

  void Play() override { RefreshDepth(); }
  void RefreshDepth() { RefreshDepth(object()); }
  void RefreshDepth(Ref<Object> target);
};

}  // namespace Ostra
