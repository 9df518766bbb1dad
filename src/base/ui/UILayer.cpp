#include "ui/UILayer.h"

#include <algorithm>

#include "core/RunTimer.h"
#include "core/WEFTHelper.h"
#include "core/WaitMaskRequest.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "ui/WeftUtil.h"
#include "world/Log.h"

namespace Ostra::KvLib {

namespace {

constexpr vec3 kOutOfSight(0, 10000, 0);  // position of a screen until it becomes visible
constexpr vec3 kScaleStart(0.001f);
constexpr int32_t kOrderStep = -UILayer::AddZ / 10, kOrdersOfLayer = 1000;

// A panel gets the size of the interface. A dialog keeps its design size.
void layOut(BaseWidget& widget, UIStyleType style) {
  const AspectRatioInfo& info = screens().UIAspectRatioInfo;
  const vec2 size = style == UIStyleType::Dialog ? info.StandardResolution : info.NowResolution;
  RectTransform& rect = RectTransform::of(widget.object());
  rect.setAnchors(vec2(0.5f), vec2(0.5f));
  rect.setSizeDelta(size);
  CanvasScaler& scaler = *widget.UICanvasScript()->CanvasScaler;
  scaler.setReferenceResolution(size);
  scaler.setMatchWidthOrHeight(info.IsEnlargeWidth ? 1 : 0);
}

void allowMaskClose(BaseWidget& widget, const OpenUIItem& item) {
  if (!item.IsClickMaskClose) return;
  widget.UICanvasScript()->SetButtonAction([id = item.UIID] { screens().Close(id); });
}

// Uses unscaled time, so that the animation also runs while the game is paused.
Tween grow(BaseWidget& widget, vec3 scale) { return scaleTo(widget.object(), scale, UILayer::playAnimTime).unscaled(); }

void remove(Object& canvas) {
  canvas.setActive(false);
  destroy(canvas);
}

}  // namespace

UILayer::UILayer(const std::string& layerName, int32_t layerId, float z, Ref<Object> parent,
    std::shared_ptr<Template> canvasTemplate)
    : startSortingOrder_(layerId * 1000),
      canvasStartPlaneDistance_(z),
      canvasTemplate_(std::move(canvasTemplate)),
      layerGameObject_(WEFTHelper::AddChild(parent)) {
  layerGameObject_->name = layerName;
  screens().OnReCalculationNowResolution += {this, &UILayer::layOutAll};
}

// --- Creating screens.

Ref<BaseWidget> UILayer::Show(const OpenUIItem& item) {
  if (const Ref<BaseWidget> open = GetUI(item.UIID)) return open;
  const auto original = screens().Screens.get(item.UIID);
  if (!original) {
    Log::error("Load UI {0} failed.", item.UIID);
    return {};
  }
  const Ref<UICanvasScript> canvas = addCanvas(item);
  const Ref<BaseWidget> widget = build(item, *original, canvas);
  if (!widget) return {};
  init(widget, item, canvas);
  if (!find(widget)) return {};  // the screen has closed itself during Init
  begin(widget, item);
  return widget;
}

void UILayer::ShowAsync(const OpenUIItem& item) {
  if (GetUI(item.UIID) || creating_.contains(item.UIID)) return;
  const int request = creating_[item.UIID] = ++lastRequest_;
  auto build = [this, item, request, waiting = std::make_shared<WaitMaskRequest>()]() mutable {
    RunTimer::Instance().start(buildLater(item, request, std::move(waiting)));
  };
  const TemplateProvider& templates = screens().Screens;
  if (templates.has(item.UIID))
    build();
  else
    templates.load(item.UIID, build);
}

Routine UILayer::buildLater(OpenUIItem item, int request, std::shared_ptr<WaitMaskRequest> waiting) {
  const auto isWanted = [&] {  // false: the screens of this layer were closed meanwhile
    const auto known = creating_.find(item.UIID);
    return known != creating_.end() && known->second == request;
  };
  if (!isWanted()) co_return EventHelper::Do(item.OnShowUIFailed);
  const auto original = screens().Screens.get(item.UIID);
  if (!original) {
    creating_.erase(item.UIID);
    Log::error("Load UI {0} failed.", item.UIID);
    co_return EventHelper::Do(item.OnShowUIFailed);
  }
  const Ref<UICanvasScript> canvas = addCanvas(item);
  canvas->SetBlackMask(false);
  co_await nextFrame();

  if (!isWanted()) {
    destroy(canvas->object());
    co_return EventHelper::Do(item.OnShowUIFailed);
  }
  creating_.erase(item.UIID);
  const Ref<BaseWidget> widget = build(item, *original, canvas);
  if (!widget) co_return EventHelper::Do(item.OnShowUIFailed);
  LayerScreen& screen = *find(widget);
  screen.waiting = std::move(waiting);
  screen.ready = widget->OnInitFinished.add([this, widget, item] {
    if (LayerScreen* ready = find(widget)) {
      const Subscription once = std::move(ready->ready);
      ready->waiting.reset();
      begin(widget, item);
    }
  });
  // A screen whose init failed never reports that it is ready. Without this event, the wait mask would stay forever.
  if (!init(widget, item, canvas) && find(widget)) EventHelper::Do(widget->OnInitFinished);
}

Ref<UICanvasScript> UILayer::addCanvas(const OpenUIItem& item) {
  const Ref<Object> object = WEFTHelper::AddChild(layerGameObject_, canvasTemplate_);
  object->name = item.UIID + "CanvasRoot";
  object->setActive(true);
  const Ref<UICanvasScript> canvas = object->component<UICanvasScript>();
  canvas->SetBlackMask(item.IsMask);
  return canvas;
}

Ref<BaseWidget> UILayer::build(const OpenUIItem& item, const Template& original, Ref<UICanvasScript> canvas) {
  const Ref<BaseWidget> widget = WEFTHelper::AddChild(canvas->object(), original)->component<BaseWidget>();
  if (!widget) {
    destroy(canvas->object());
    Log::error("UI {0} missing BaseWidget component.", item.UIID);
    return {};
  }
  std::erase_if(open_, [](const LayerScreen& screen) { return !screen.widget; });
  if (getCurMaxOrder() + kOrderStep >= startSortingOrder_ + kOrdersOfLayer) restackScreens();
  const int32_t z = open_.empty() ? 0 : open_.back().z + AddZ;
  canvas->Canvas->setPlaneDistance(canvas->Canvas->planeDistance() + canvasStartPlaneDistance_);
  open_.push_back({widget, canvas, item.ViewStyle, 0});
  stack(open_.back(), z);
  widget->transform().setLocalPosition(kOutOfSight);
  return widget;
}

void UILayer::stack(LayerScreen& screen, int32_t z) {
  Canvas& canvas = *screen.canvas->Canvas;
  canvas.setPlaneDistance(canvas.planeDistance() + static_cast<float>(z - std::exchange(screen.z, z)));
  WEFTHelper::SetCanvasOrderInLayer(canvas, startSortingOrder_ - z / 10);
  screen.widget->Z = z;
  screen.widget->SetLayerOrder(canvas.sortingOrder);
}

// Removes the gaps between the sorting orders of the screens. Otherwise, two windows that are opened in turn would get
// higher and higher orders and cover the next layer.
void UILayer::restackScreens() {
  int32_t z = 0;
  for (LayerScreen& screen : open_) stack(screen, std::exchange(z, z + AddZ));
}

bool UILayer::init(Ref<BaseWidget> widget, const OpenUIItem& item, Ref<UICanvasScript> canvas) {
  bool done = false;
  EventHelper::Do([&] {
    widget->Init(item.UIID, canvas, item.UIParams);
    done = true;
  });
  return done;
}

// --- Opening.

void UILayer::begin(Ref<BaseWidget> widget, const OpenUIItem& item) {
  EventHelper::Do(item.OnShowUIBefore);
  RunTimer::Instance().start(open(widget, item));
}

Routine UILayer::open(Ref<BaseWidget> widget, OpenUIItem item) {
  co_await nextFrame();
  if (!find(widget)) co_return;  // the screen was closed meanwhile
  const bool grows = item.AnimType == UIAnimationType::Scale;
  const Ref<UICanvasScript> canvas = widget->UICanvasScript();
  layOut(*widget, item.ViewStyle);
  canvas->SetBlackMask(item.IsMask);
  if (item.IsMask) {
    if (grows)
      canvas->PlayShowBlackMaskAnim(playAnimTime);
    else
      canvas->SetMaskShow();
  }
  try {
    widget->Open();
  } catch (...) {
    allowMaskClose(*widget, item);
    Log::currentException("Opening " + item.UIID);
  }
  co_await nextFrame();

  LayerScreen* screen = find(widget);
  if (!screen) co_return;
  widget->transform().setLocalPosition(vec3(0));
  widget->transform().setLocalScale(grows ? kScaleStart : vec3(1));
  if (!grows) co_return finish(widget, item);
  screen->growing = grow(*widget, vec3(1)).ease(ease::outCubic).then([this, widget, item] { finish(widget, item); });
}

void UILayer::finish(Ref<BaseWidget> widget, const OpenUIItem& item) {
  EventHelper::Do([&] { widget->OpenAnimFinished(); });
  if (!find(widget)) return;  // the screen may have closed itself
  allowMaskClose(*widget, item);
  EventHelper::Do(item.OnShowUIFinished);
}

void UILayer::layOutAll() {
  for (const LayerScreen& screen : open_)
    if (screen.widget && screen.widget->UICanvasScript()) layOut(*screen.widget, screen.style);
}

// Compares the size of each window's frame, the child "Box", with the size of the window's root object. That is the
// design size for dialogs, and the size of the interface for panels. A hidden frame covers nothing.
bool UILayer::coversMostOfTheScreen() const {
  return std::ranges::any_of(open_, [](const LayerScreen& screen) {
    const Ref<Object> frame = screen.widget ? screen.widget->object().child("Box") : nullptr;
    if (!frame || !frame->active()) return false;
    const vec2 size = RectTransform::of(*frame).size(), all = RectTransform::of(screen.widget->object()).size();
    return size.x * size.y > all.x * all.y / 2;
  });
}

// --- Finding.

Ref<BaseWidget> UILayer::GetUI(const std::string& name) const {
  const auto found = std::find_if(open_.rbegin(), open_.rend(),
      [&](const LayerScreen& screen) { return screen.widget && screen.widget->TargetUIID() == name; });
  return found == open_.rend() ? nullptr : found->widget;
}

UILayer::LayerScreen* UILayer::find(Ref<BaseWidget> widget) {
  const auto found =
      std::find_if(open_.begin(), open_.end(), [&](const LayerScreen& screen) { return screen.widget == widget; });
  return widget && found != open_.end() ? &*found : nullptr;
}

int32_t UILayer::getCurMaxOrder() const { return startSortingOrder_ - (open_.empty() ? 0 : open_.back().z / 10); }

// --- Closing.

void UILayer::Close(Ref<BaseWidget> widget, UIAnimationType animType, const OnCloseAfter& onCloseAfter) {
  LayerScreen* screen = find(widget);
  if (!screen) return;
  screen->growing.stop();
  open_.erase(open_.begin() + (screen - open_.data()));

  const std::string id = widget->TargetUIID();
  const Ref<UICanvasScript> canvas = widget->UICanvasScript();
  const Ref<Object> canvasObject = canvas->object();
  widget->CloseWidget();
  if (animType == UIAnimationType::Scale) {
    canvas->PlayHideBlackMaskAnim(playAnimTime);
    grow(*widget, vec3(0.01f)).then([canvasObject] { remove(*canvasObject); });
    if (onCloseAfter) onCloseAfter(id);
    return;
  }
  canvas->SetMaskHide();
  // Removes the screen at the end of this function, even if a listener throws.
  const std::shared_ptr<void> atEnd(nullptr, [&](void*) { remove(*canvasObject); });
  if (onCloseAfter) onCloseAfter(id);
}

void UILayer::CloseAllOtherUI(const std::vector<std::string>& uiIDs, const OnCloseAfter& onCloseAfter) {
  std::erase_if(creating_, [&](const auto& request) { return std::ranges::count(uiIDs, request.first) == 0; });
  std::vector<Ref<BaseWidget>> present;
  for (const LayerScreen& screen : open_) present.push_back(screen.widget);
  for (auto widget = present.rbegin(); widget != present.rend(); ++widget)
    if (*widget && std::find(uiIDs.begin(), uiIDs.end(), (*widget)->TargetUIID()) == uiIDs.end())
      Close(*widget, UIAnimationType::None, onCloseAfter);
}

const MemberTable<UILayer> kUILayer = Members<&UILayer::GetUI, &UILayer::CloseAll, &UILayer::CloseAllOtherUI,
    &UILayer::UICount, &UILayer::getCurMaxOrder, &UILayer::LayerGameObject>{};

}  // namespace Ostra::KvLib
