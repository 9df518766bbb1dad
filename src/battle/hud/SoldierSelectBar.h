#pragma once

#include "core/KvEventManager.h"
#include "hud/BattleUIUnitItem.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/UIDragPanelItems.h"

namespace Ostra {

class BattleScene;
class UIAutoButton;

// A row of cards with the player's heroes. A tap on the field deploys the chosen hero; its card can also be dragged
// there. The card of a hero on the field casts the hero's skill.
class SoldierSelectBar : public UIDragPanelItems<BattleUIUnitItem, SoldierSelectBar> {
public:
  Ref<Object> ItemGridT, ItemTamplateG;  // ItemGridT: parent of the cards; ItemTamplateG: their template
  Ref<Object> Image_SelectHeroNumber;
  Ref<Text> Text_SelectHeroNumber;  // heroes on the field and their maximum
  Ref<Object> Rect_SkillTips;       // explains how to aim the current skill
  Ref<Text> Text_SkillTips;
  Ref<GameButton> Button_Back;     // cancels the skill
  Ref<Object> Canvas_AddHeroesIn;  // presents helping heroes before they join
  Ref<GameButton> Button_SetAuto;  // while it is on, a tap on a card switches automatic casting for that hero
  Ref<UIAutoButton> Rect_UIAutoBtn;
  Ref<Object> Rect_Relive_Group;  // the item that revives a hero, with its price and the player's stock
  Ref<Image> Image_Relive_Icon;
  Ref<Text> Text_Relive_Num;

  void Init(bool isShowList, bool isShowItem);
  void ChangeActive(bool isShown);  // shows or hides the cards
  void OnExit();
  void Stop();         // call it at the end of the battle
  void ReCallHeros();  // after a stage is won, its living heroes can be deployed again
  const std::vector<Ref<BattleUIUnitItem>>& UnitItems() const { return items_; }
  Ref<BattleUIUnitItem> GetUnitItem(int64_t heroGuid) const;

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
  void SelectNextUnit();
  void ShowHelpHero();
  void OnDropUnit(const ValueList& args);
  void updateCastleHeroNumber(const ValueList&);

  // --- Skills: SoldierSelectBar_Skills.cpp.
  void CastSkill(Ref<BattleUIUnitItem> item);
  void SetSkilTips(Ref<BattleUIUnitItem> item);  // null: no skill is being aimed
  void OnSelectEnd(const ValueList&);
  void OnSelectStop(const ValueList&) { breakSkill(); }
  void OnSkillTargetHint(const ValueList&);
  void breakSkill();
  void OnClickSetAutoBtn();
  void offerRelive(Ref<BattleUIUnitItem> item);
  void RefreshReliveUI();

  Ref<BattleUIUnitItem> chosen_;  // card of the hero that will be deployed next
  Ref<BattleUIUnitItem> aiming_;  // card of the hero whose skill is being aimed
  Ref<Object> dragItem_;          // copy of the card that follows the finger
  bool isSetAutoBattle = false, isShowList_ = false;
  Subscription news_;
};

}  // namespace Ostra
