#pragma once

#include <vector>

#include "canvas/ScrollView.h"
#include "core/OstraUtil.h"
#include "ui/BaseWidget.h"
#include "ui/EventTriggerListener.h"

namespace Ostra {

// A widget with a list whose items can be tapped, or dragged out of it. A drag that begins elsewhere scrolls the list.
//
//   class SoldierBar : public UIDragPanelItems<SoldierCard, SoldierBar> { ... fills m_items, overrides the hooks ... };
template <class TItem, class TSelf>
class UIDragPanelItems : public KvLib::BaseWidgetSingleton<TSelf> {
public:
  Ref<ScrollView> m_scrollRect;

  void onCreated() override {
    KvLib::BaseWidgetSingleton<TSelf>::onCreated();
    m_uiCamera = GetUICamera();
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(m_scrollRect->object());
    listener->onPress = {this, &UIDragPanelItems::handlePress};
    listener->onDrag = {this, &UIDragPanelItems::handleDrag};
    listener->onDragEnd = {this, &UIDragPanelItems::handleDragEnd};
    listener->onDragBegin = nullptr;  // only the first movement shows where it goes
    SetIsInteractive(true);
  }

  virtual bool IsInteractive() const { return isInteractive_; }
  virtual void SetIsInteractive(bool isInteractive) { isInteractive_ = isInteractive; }

protected:
  virtual Ref<Camera> GetUICamera() = 0;  // that sees the list

  // The item under the finger.
  virtual Ref<TItem> GetPressItem() {
    for (const Ref<TItem>& item : m_items)
      if (item && item->object().activeInTree() &&
          RectTransform::of(item->object()).contains(OstraUtil::GetInputPos(), m_uiCamera.get()))
        return item;
    return {};
  }

  virtual void OnPress(bool press) {}  // false isn't told for a tap on an item
  virtual void OnClickItem(Ref<TItem> item) {}
  virtual bool IsItemDraggable(Ref<TItem> item, vec2 delta) { return true; }
  virtual void BeginDragItem(Ref<TItem> item) {}
  virtual void OnDragItem(Ref<TItem> item) {  // follows the finger
    const Ref<Object> parent = item->object().parent();
    const auto place = RectTransform::of(*parent).localPoint(OstraUtil::GetInputPos(), m_uiCamera.get());
    if (place) item->transform().setLocalPosition({*place, 0});
  }
  virtual void EndDragItem(Ref<TItem> item) {}

  Ref<Camera> m_uiCamera;
  std::vector<Ref<TItem>> m_items;
  Ref<TItem> m_pressItem;

private:
  void handlePress(Ref<Object>, bool press) {
    if (press) {
      m_pressItem = GetPressItem();
      m_isDragItem = m_isDragPanel = false;
      return OnPress(true);
    }
    if (m_isDragItem || m_isDragPanel || !m_pressItem) return OnPress(false);
    OnClickItem(std::exchange(m_pressItem, {}));
  }

  void handleDrag(Ref<Object>, vec2 delta) {
    if (!m_isDragItem && !m_isDragPanel) {
      m_isDragItem = m_pressItem && IsItemDraggable(m_pressItem, delta);
      m_isDragPanel = !m_isDragItem;
      if (m_isDragItem) {
        m_scrollRect->setEnabled(false);
        BeginDragItem(m_pressItem);
      }
    }
    if (m_isDragItem && m_pressItem) OnDragItem(m_pressItem);
  }

  void handleDragEnd(Ref<Object>) {
    if (!IsInteractive()) return;
    if (m_isDragItem && m_pressItem) EndDragItem(std::exchange(m_pressItem, {}));
    m_isDragItem = m_isDragPanel = false;
    m_scrollRect->setEnabled(true);
  }

  bool isInteractive_ = false;
  bool m_isDragItem = false, m_isDragPanel = false;
};

}  // namespace Ostra
