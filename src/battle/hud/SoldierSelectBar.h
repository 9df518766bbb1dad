#pragma once

#include "core/KvEventManager.h"
#include "hud/BattleUIUnitItem.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/UIDragPanelItems.h"

namespace Ostra {

class BattleScene;
class UIAutoButton;

// A row of cards with the player's heroes. If a card is chosen, a tap on the field deploys its hero. A card can also be
// dragged to the field. If the hero is already on the field, a tap on the card casts the hero's skill.
class SoldierSelectBar : public UIDragPanelItems<BattleUIUnitItem, SoldierSelectBar> {
public:
  // ItemGridT: parent of the cards; ItemTamplateG: template from which they are created.
  Ref<Object> ItemGridT, ItemTamplateG;
  Ref<Object> Image_SelectHeroNumber;
  Ref<Text> Text_SelectHeroNumber;  // the number of deployed heroes, and the maximum
  Ref<Object> Rect_SkillTips;       // explains how to aim the current skill
  Ref<Text> Text_SkillTips;
  Ref<GameButton> Button_Back;     // cancels the skill; hidden unless a script shows it
  Ref<Object> Canvas_AddHeroesIn;  // presents the helping heroes before they join the battle
  // After a tap on Button_SetAuto, a tap on a card switches automatic casting on or off for that hero. A tap on the
  // mask ends this.
  Ref<GameButton> Button_SetAuto, Button_SetAutoBattleMask;
  Ref<UIAutoButton> Rect_UIAutoBtn;
  // Shows the item that revives a hero, with its price and the number that the player has.
  Ref<Object> Rect_Relive_Group;
  Ref<Image> Image_Relive_Icon;
  Ref<Text> Text_Relive_Num;
  Ref<Object> Rect_RightList;  // items and automatic casting; the event "BattleRightList.ShowUI" shows or hides it

  void Init(bool isShowList, bool isShowItem);
  void ChangeActive(bool isShown);  // shows or hides the cards
  void OnExit();
  void Stop();         // call it at the end of the battle
  void ReCallHeros();  // call it after a victory: the living heroes can be deployed again
  const std::vector<Ref<BattleUIUnitItem>>& UnitItems() const { return items_; }
  Ref<BattleUIUnitItem> GetUnitItem(int64_t heroGuid) const;
  void SelectItem(size_t index);  // chooses the card of the next hero, unless the hero is already on the field

  void onCreated() override;
  void onFrame() override;

protected:
  Ref<Camera> GetUICamera() override { return OstraUtil::GetCamera(GameConstant::CameraUI_New); }
  void OnClickItem(Ref<BattleUIUnitItem> item) override;
  bool IsItemDraggable(Ref<BattleUIUnitItem> item, vec2 delta) override;
  void BeginDragItem(Ref<BattleUIUnitItem> item) override;
  void OnDragItem(Ref<BattleUIUnitItem> item) override;
  void EndDragItem(Ref<BattleUIUnitItem> item) override;

private:
  // --- Deploying: SoldierSelectBar.cpp.
  void makeCards();
  void showCards();
  void SelectItem(Ref<BattleUIUnitItem> item);
  void SelectNextUnit(Ref<BattleUIUnitItem> deployed);
  void ShowHelpHero();
  void OnDropUnit(const ValueList& args);
  void updateCastleHeroNumber(const ValueList&);
  void ShowUI(const ValueList& args);

  // --- Skills: SoldierSelectBar_Skills.cpp.
  void CastSkill(Ref<BattleUIUnitItem> item);
  void SetSkilTips(Ref<BattleUIUnitItem> item);  // null: the player isn't aiming a skill
  void OnSelectEnd(const ValueList&);
  void OnSelectStop(const ValueList&) { cancelAiming(); }
  void OnSkillTargetHint(const ValueList&);
  void cancelAiming();
  void setAutoMode(bool isOn);
  void OnClickSetAutoBtn();
  void OnClickAutoBattleMask();
  void offerRelive(Ref<BattleUIUnitItem> item);
  void RefreshReliveUI();

  Ref<BattleUIUnitItem> chosenCard_;  // card of the hero that will be deployed next
  Ref<BattleUIUnitItem> aimingCard_;  // card of the hero with the skill that the player is aiming
  Ref<Object> dragItem_;              // copy of the hero's icon on the dragged card; follows the finger
  bool isSetAutoBattle = false, isShowList_ = false;
  Subscription news_;
};

}  // namespace Ostra
