#pragma once

#include <functional>
#include <map>

#include "animation/Tween.h"
#include "ui/BaseWidget.h"
#include "ui/UICanvasScript.h"

namespace Ostra {
class Template;
class WaitMaskRequest;
}  // namespace Ostra

namespace Ostra::KvLib {

// One request to open a screen.
struct OpenUIItem {
  std::string UIID;
  UIStyleType ViewStyle = UIStyleType::Dialog;
  bool IsMask = false;
  bool IsClickMaskClose = false;
  UIAnimationType AnimType = UIAnimationType::None;
  Callback<> OnShowUIBefore;    // it is built and initialised
  Callback<> OnShowUIFinished;  // it is open
  Callback<> OnShowUIFailed;    // an asynchronous one couldn't be built
  ValueList UIParams;
};

// The screens that are open on one of the layers, each on a canvas of its own in front of the one before.
//
// From the moment on at which a screen is built it can be found. A frame later it is laid out and opens, after another
// one it comes into view, a dialog growing. Then a tap on the mask may close it.
class UILayer : public Bindable {
public:
  static constexpr float playAnimTime = 0.3f;
  static constexpr int32_t AddZ = -1000;

  UILayer(const std::string& layerName, int32_t layerId, float z, Ref<Object> parent,
      std::shared_ptr<Template> canvasTemplate);
  UILayer(const UILayer&) = delete;

  Ref<BaseWidget> Show(const OpenUIItem& item);  // one that is open already stays as it is
  void ShowAsync(const OpenUIItem& item);        // over several frames, under the wait mask
  Ref<BaseWidget> GetUI(const std::string& name) const;

  using OnCloseAfter = std::function<void(const std::string& uiID)>;
  void Close(Ref<BaseWidget> widget, UIAnimationType animType, const OnCloseAfter& onCloseAfter = {});
  void CloseAll(const OnCloseAfter& onCloseAfter = {}) { CloseAllOtherUI({}, onCloseAfter); }
  void CloseAllOtherUI(const std::vector<std::string>& uiIDs, const OnCloseAfter& onCloseAfter = {});

  size_t UICount() const { return open_.size(); }
  bool hidesMost() const;          // of the scene behind it
  int32_t getCurMaxOrder() const;  // the sorting order of the front canvas
  Ref<Object> LayerGameObject() const { return layerGameObject_; }

private:
  struct OpenScreen {
    Ref<BaseWidget> widget;
    Ref<Ostra::UICanvasScript> canvas;
    UIStyleType style;
    int32_t z;
    std::shared_ptr<WaitMaskRequest> waiting;  // until an asynchronous screen says that it is ready
    Subscription ready;
    Tween growing;
  };

  Ref<UICanvasScript> addCanvas(const OpenUIItem& item);
  Ref<BaseWidget> build(const OpenUIItem& item, const Template& original, Ref<UICanvasScript> canvas);
  Routine buildLater(OpenUIItem item, int request, std::shared_ptr<WaitMaskRequest> waiting);
  void stack(OpenScreen& screen, int32_t z);
  void numberAnew();
  bool init(Ref<BaseWidget> widget, const OpenUIItem& item, Ref<UICanvasScript> canvas);
  void begin(Ref<BaseWidget> widget, const OpenUIItem& item);
  Routine open(Ref<BaseWidget> widget, OpenUIItem item);
  void finish(Ref<BaseWidget> widget, const OpenUIItem& item);
  void layOutAll();
  OpenScreen* find(Ref<BaseWidget> widget);

  int32_t startSortingOrder_;
  float canvasStartPlaneDistance_;
  std::shared_ptr<Template> canvasTemplate_;
  Ref<Object> layerGameObject_;
  std::vector<OpenScreen> open_;         // from back to front
  std::map<std::string, int> building_;  // asynchronous ones that can't be found yet, each with its request
  int requests_ = 0;
};

}  // namespace Ostra::KvLib
