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

// A request to open a screen.
struct OpenUIItem {
  std::string UIID;
  UIStyleType ViewStyle = UIStyleType::Dialog;
  bool IsMask = false;
  bool IsClickMaskClose = false;
  UIAnimationType AnimType = UIAnimationType::None;
  Callback<> OnShowUIBefore;    // called when the screen is created and initialised
  Callback<> OnShowUIFinished;  // called when the screen is open
  Callback<> OnShowUIFailed;    // called when an asynchronous screen couldn't be created, or was closed meanwhile
  ValueList UIParams;
};

// The open screens of one layer. Each screen has its own canvas in front of the previous screen's canvas.
//
// GetUI() finds a screen as soon as it is created. One frame after its initialisation, the screen is laid out and
// opened. Another frame later it becomes visible; a dialog then scales up. After that, a tap on the mask can close it.
class UILayer : public CallbackReceiver {
public:
  static constexpr float playAnimTime = 0.3f;
  static constexpr int32_t AddZ = -1000;  // each canvas is this much closer to the camera than the previous one

  UILayer(const std::string& layerName, int32_t layerId, float z, Ref<Object> parent,
      std::shared_ptr<Template> canvasTemplate);
  UILayer(const UILayer&) = delete;

  Ref<BaseWidget> Show(const OpenUIItem& item);  // if the screen is already open, only returns it
  // Creates the screen over several frames, while the wait mask is shown. Does nothing if the screen is already open or
  // being created.
  void ShowAsync(const OpenUIItem& item);
  Ref<BaseWidget> GetUI(const std::string& name) const;

  using OnCloseAfter = std::function<void(const std::string& uiID)>;
  void Close(Ref<BaseWidget> widget, UIAnimationType animType, const OnCloseAfter& onCloseAfter = {});
  void CloseAll(const OnCloseAfter& onCloseAfter = {}) { CloseAllOtherUI({}, onCloseAfter); }
  void CloseAllOtherUI(const std::vector<std::string>& uiIDs, const OnCloseAfter& onCloseAfter = {});

  size_t UICount() const { return open_.size(); }
  bool coversMostOfTheScreen() const;  // true: a window covers about half of the screen or more
  int32_t getCurMaxOrder() const;      // sorting order of the front canvas
  Ref<Object> LayerGameObject() const { return layerGameObject_; }

private:
  struct LayerScreen {
    Ref<BaseWidget> widget;
    Ref<Ostra::UICanvasScript> canvas;
    UIStyleType style;
    int32_t z;
    std::shared_ptr<WaitMaskRequest> waiting;  // shows the wait mask until an asynchronous screen is ready
    Subscription ready;
    Tween growing;
  };

  Ref<UICanvasScript> addCanvas(const OpenUIItem& item);
  Ref<BaseWidget> build(const OpenUIItem& item, const Template& original, Ref<UICanvasScript> canvas);
  Routine buildLater(OpenUIItem item, int request, std::shared_ptr<WaitMaskRequest> waiting);
  void stack(LayerScreen& screen, int32_t z);
  void restackScreens();
  bool init(Ref<BaseWidget> widget, const OpenUIItem& item, Ref<UICanvasScript> canvas);
  void begin(Ref<BaseWidget> widget, const OpenUIItem& item);
  Routine open(Ref<BaseWidget> widget, OpenUIItem item);
  void finish(Ref<BaseWidget> widget, const OpenUIItem& item);
  void layOutAll();
  LayerScreen* find(Ref<BaseWidget> widget);

  int32_t startSortingOrder_;
  float canvasStartPlaneDistance_;
  std::shared_ptr<Template> canvasTemplate_;
  Ref<Object> layerGameObject_;
  std::vector<LayerScreen> open_;  // from back to front
  // Ids of the asynchronous screens that are being created, each with the number of its request.
  std::map<std::string, int> creating_;
  int lastRequest_ = 0;
};

}  // namespace Ostra::KvLib
