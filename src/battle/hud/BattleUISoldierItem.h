#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"
#include "values/Event.h"

namespace Ostra {

namespace GameBattle {
struct BattleAttackerSoldierItem;
}
class ItemBoxScript;

// A kind of soldier that a stage lends, and how many are left of it.
class BattleUISoldierItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_IconGroup, Image_NextUpHeroAnim;  // around the chosen one
  Ref<Text> Text_RemainingNumber;
  Ref<Image> Image_Dark;  // none are left

  Callback<Ref<BattleUISoldierItem>> OnSelectItem, OnSelectNext;
  std::shared_ptr<GameBattle::BattleAttackerSoldierItem> SoldierItem;

  void Init(std::shared_ptr<GameBattle::BattleAttackerSoldierItem> soldiers);
  void SelectItem();
  void FlashIcon(bool isFlashing) { Image_NextUpHeroAnim->setActive(isFlashing); }
  bool isLeft() const;

private:
  void showText_RemainingNumber();

  Ref<ItemBoxScript> box_;
  Subscription counting_;
};

// All of them: the next kind is chosen when one runs out.
class SoldierList : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_SoldierGrid;
  Ref<BattleUISoldierItem> Rect_SoldierItem;  // what rows are made from

  void Init(bool isShow);

private:
  void select(Ref<BattleUISoldierItem> item);
  void selectNext(Ref<BattleUISoldierItem> item);

  std::vector<Ref<BattleUISoldierItem>> items_;
};

}  // namespace Ostra
