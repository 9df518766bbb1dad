#pragma once

#include <deque>
#include <vector>

#include "canvas/Text.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"
#include "values/OrderedMap.h"

namespace Ostra {

class Panel_FloatTextItem;

// Shows numbers that rise from units, such as damage and healing. If all texts of the pool are in use, further numbers
// aren't shown.
class Panel_FloatTextScript : public KvLib::BaseWidgetSingleton<Panel_FloatTextScript> {
public:
  enum class ShowType : int32_t { Normal, Skill, Heal };

  Ref<Panel_FloatTextItem> Group_Item;  // first text of the pool; the others are copies
  Ref<RectTransform> Group_Rect;
  Ref<Object> Group_Normal, Group_Crit;
  float m_textDelay = 0;  // seconds between two texts of one target; 0: one text per frame
  Color Font_Normal, Font_Red, Font_Heal;

  void ShowHp(ShowType showType, int32_t hp, bool isCrit, Ref<Object> target, vec3 offset);
  // Adds a text to the queue of its target. A critical hit is shown before the waiting texts.
  void ShowText(const std::string& text, ShowType showType, Ref<Object> target, vec3 offset, bool isCrit);
  void Clear(Ref<Object> target = {});  // removes the texts of `target`; null: the texts of all targets
  vec3 GetItemPos(const Object& target, vec3 offset) const;
  void OnItemHide(Panel_FloatTextItem& item);

  void onCreated() override;
  void onFrame() override;

private:
  struct ItemQueue {
    Ref<Object> target;
    float lastTime = 0;  // time when the last text was shown
    std::deque<Ref<Panel_FloatTextItem>> items;
  };

  Routine fillPool();
  void ShowItem(Panel_FloatTextItem& item);
  void recycle(ItemQueue& queue);

  std::vector<Ref<Panel_FloatTextItem>> activeItems_;
  std::deque<Ref<Panel_FloatTextItem>> cacheItems_;
  OrderedMap<uint64_t, ItemQueue> waitingItems_;  // waiting texts, by the id of their target
  mutable Ref<Camera> sceneCamera_;
};

class Panel_FloatTextItem : public Component {
public:
  Ref<Text> Text_Item;
  UTweener::Tweeners UTweener_CommAnims, UTweener_CritAnims;

  void SetOwner(Ref<Panel_FloatTextScript> owner) { owner_ = owner; }
  void SetData(
      const std::string& text, Panel_FloatTextScript::ShowType showType, Ref<Object> target, vec3 offset, bool isCrit);
  void Play();
  void UpdatePos();
  void Stop() { object().setActive(false); }
  Ref<Object> GetTarget() const { return m_target; }

  void onCreated() override;
  void onFrame() override { UpdatePos(); }
  void onDisabled() override;

private:
  Ref<Panel_FloatTextScript> owner_;
  Ref<Object> m_target;
  vec3 offset_{0};
  Panel_FloatTextScript::ShowType showType_ = {};
  bool isCrit_ = false;
};

}  // namespace Ostra
