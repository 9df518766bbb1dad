#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"
#include "world/Event.h"

namespace Ostra {

namespace GameBattle {
struct BattleAttackerSoldierItem;
}
class ItemBoxScript;

// The card of a type of soldier that a stage lends, with the number of soldiers that are left.
class BattleUISoldierItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_IconGroup, Image_NextUpHeroAnim;  // Image_NextUpHeroAnim: frame of the chosen card
  Ref<Text> Text_RemainingNumber;
  Ref<Image> Image_Dark;  // visible when no soldiers are left

  Callback<Ref<BattleUISoldierItem>> OnSelectItem, OnSelectNext;
  std::shared_ptr<GameBattle::BattleAttackerSoldierItem> SoldierItem;

  void Init(std::shared_ptr<GameBattle::BattleAttackerSoldierItem> soldiers);
  void SelectItem();
  void FlashIcon(bool isFlashing) { Image_NextUpHeroAnim->setActive(isFlashing); }
  bool hasSoldiersLeft() const;

private:
  void showText_RemainingNumber();

  Ref<ItemBoxScript> box_;
  Subscription counting_;
};

// The list of all soldiers that a stage lends. If no soldiers of the chosen type are left, the next type is chosen.
class SoldierList : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_SoldierGrid;
  Ref<BattleUISoldierItem> Rect_SoldierItem;  // template from which the items of the list are created

  void Init(bool isShow);

private:
  void select(Ref<BattleUISoldierItem> item);
  void selectNext(Ref<BattleUISoldierItem> item);

  std::vector<Ref<BattleUISoldierItem>> items_;
};

}  // namespace Ostra
