#pragma once

#include <vector>

#include "canvas/ScrollView.h"
#include "core/OstraUtil.h"
#include "ui/BaseWidget.h"
#include "ui/EventTriggerListener.h"

namespace Ostra {

// Base of widgets with a list of items that can be tapped or dragged out. Other drags scroll the list.
//
//   class SoldierBar : public UIDragPanelItems<SoldierCard, SoldierBar> { ... fills items_, overrides the hooks ... };
template <class TItem, class TSelf>
class UIDragPanelItems : public KvLib::BaseWidgetSingleton<TSelf> {
public:
  Ref<ScrollView> m_scrollRect;

  void onCreated() override {
    KvLib::BaseWidgetSingleton<TSelf>::onCreated();
    uiCamera_ = GetUICamera();
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(m_scrollRect->object());
    listener->onPress = {this, &UIDragPanelItems::handlePress};
    listener->onDrag = {this, &UIDragPanelItems::handleDrag};
    listener->onDragEnd = {this, &UIDragPanelItems::handleDragEnd};
    // Not needed: handleDrag() starts the drag, because it knows the direction of the movement.
    listener->onDragBegin = nullptr;
    SetIsInteractive(true);
  }

  virtual bool IsInteractive() const { return isInteractive_; }
  virtual void SetIsInteractive(bool isInteractive) { isInteractive_ = isInteractive; }

protected:
  virtual Ref<Camera> GetUICamera() = 0;  // the camera that shows the list

  // Returns the item under the pointer.
  virtual Ref<TItem> GetPressItem() {
    for (const Ref<TItem>& item : items_)
      if (item && item->object().activeInTree() &&
          RectTransform::of(item->object()).contains(OstraUtil::GetInputPos(), uiCamera_.get()))
        return item;
    return {};
  }

  // True: the list is pressed. False: it is released; a release that ends a tap on an item isn't reported.
  virtual void OnPress(bool press) {}
  virtual void OnClickItem(Ref<TItem> item) {}
  virtual bool IsItemDraggable(Ref<TItem> item, vec2 delta) { return true; }
  virtual void BeginDragItem(Ref<TItem> item) {}
  virtual void OnDragItem(Ref<TItem> item) {  // moves the item with the pointer
    const Ref<Object> parent = item->object().parent();
    const auto place = RectTransform::of(*parent).localPoint(OstraUtil::GetInputPos(), uiCamera_.get());
    if (place) item->transform().setLocalPosition({*place, 0});
  }
  virtual void EndDragItem(Ref<TItem> item) {}

  // For EndDragItem. True: the drag was interrupted, for example because the window has lost the focus. The item must
  // return to its place.
  bool isInterrupted() const { return lastEvent().isInterrupted; }

  Ref<Camera> uiCamera_;
  std::vector<Ref<TItem>> items_;
  Ref<TItem> pressItem_;

private:
  const PointerEvent& lastEvent() const { return EventTriggerListener::Get(m_scrollRect->object())->lastEvent; }

  void handlePress(Ref<Object>, bool press) {
    if (press) {
      pressItem_ = GetPressItem();
      isDragItem_ = isDragPanel_ = false;
      return OnPress(true);
    }
    if (isDragItem_ || isDragPanel_ || !pressItem_ || !lastEvent().canClick) return OnPress(false);
    OnClickItem(std::exchange(pressItem_, {}));
  }

  void handleDrag(Ref<Object>, vec2 delta) {
    if (!isDragItem_ && !isDragPanel_) {
      isDragItem_ = pressItem_ && IsItemDraggable(pressItem_, delta);
      isDragPanel_ = !isDragItem_;
      if (isDragItem_) {
        m_scrollRect->setEnabled(false);
        BeginDragItem(pressItem_);
      }
    }
    if (isDragItem_ && pressItem_) OnDragItem(pressItem_);
  }

  void handleDragEnd(Ref<Object>) {
    if (!IsInteractive()) return;
    if (isDragItem_ && pressItem_) EndDragItem(std::exchange(pressItem_, {}));
    isDragItem_ = isDragPanel_ = false;
    m_scrollRect->setEnabled(true);
  }

  bool isInteractive_ = false;
  bool isDragItem_ = false, isDragPanel_ = false;
};

}  // namespace Ostra
