#pragma once

#include <memory>
#include <vector>

#include "canvas/Graphic.h"
#include "drawing/Renderer.h"
#include "ui/AutoRun.h"

// What puts effects and models in the right place between the canvases of screens.
namespace Ostra {

struct ShaderNames {
  static constexpr const char* ImageGray = "WEFT/ImageGray";
  static constexpr const char* ImageGrayAndColor = "WEFT/ImageGrayAndColor";
};

// What is no part of a canvas itself, an effect or a model, is drawn with it from now on: right after what stands
// before it in the tree.
void drawWithCanvas(Ref<Object> thing);

// The order that counts for the renderer on its object, in place of the renderer's own.
class SortingOrderScript : public Component {
public:
  int32_t SortingOrder = 0;
};

// Lifts all canvases below by an order. Among each other they stay as they were when Init was called, which may have
// been when the template was made.
class CanvasLifter : public Component {
public:
  std::vector<Ref<Canvas>> Canvases;
  std::vector<int32_t> CanvasesOrders;

  virtual void Init();
  virtual void AddOrder(int32_t order);  // the last call counts
};

class UIChangeRendererSortingOrderScript : public CanvasLifter {
public:
  using CanvasLifter::AddOrder;
  static void AddOrder(Ref<Object> targetGameObject, int32_t order);  // one that was never prepared stays as it is
};

// Lifts renderers, too.
class ChangeRendererSortingOrderScript : public CanvasLifter {
public:
  std::vector<Ref<Renderer>> Renderers;
  std::vector<int32_t> RendererOrders;

  void Init() override;
  void AddOrder(int32_t order) override;
  static void AddOrder(Ref<Object> targetGameObject, int32_t order);  // as above
};

// Keeps renderers at one order.
class SetRenderSortingOrders : public Component {
public:
  std::vector<Ref<Renderer>> meshs;

  int32_t SortingOrder() const { return sortingOrder_; }
  void SetSortingOrder(int32_t order);
  void onEnabled() override { apply(); }

protected:
  virtual void apply();

private:
  static const Described<SetRenderSortingOrders> kMembers;
  int32_t sortingOrder_ = 0;
};

// The same for one: that on its own object, unless told.
class SetRenderSortingOrder : public SetRenderSortingOrders {
public:
  Ref<Renderer> mesh;

protected:
  void apply() override;
};

// Draws all renderers below just in front of what an element of the interface is drawn with, or just behind it.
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

// Gives particles the sorting layer and order of a canvas.
class ParticleDepthAdjuster : public AutoPlay {
public:
  Ref<Canvas> m_baseBg;

  void Play() override { RefreshDepth(); }
  void RefreshDepth() { RefreshDepth(object()); }
  void RefreshDepth(Ref<Object> target);
};

}  // namespace Ostra
