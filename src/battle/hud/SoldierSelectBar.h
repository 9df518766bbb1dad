#pragma once

#include "core/KvEventManager.h"
#include "hud/BattleUIUnitItem.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/UIDragPanelItems.h"

namespace Ostra {

class BattleScene;
class UIAutoButton;

// The player's heroes, in a row of cards. One of them is chosen and comes where the player taps the field, or his card
// is dragged there. The card of one who fights casts his skill.
class SoldierSelectBar : public UIDragPanelItems<BattleUIUnitItem, SoldierSelectBar> {
public:
  Ref<Object> ItemGridT, ItemTamplateG;  // where cards stand, and what they are made from
  Ref<Object> Image_SelectHeroNumber;
  Ref<Text> Text_SelectHeroNumber;  // on the field, of those who may be
  Ref<Object> Rect_SkillTips;       // how the present skill is aimed
  Ref<Text> Text_SkillTips;
  Ref<GameButton> Button_Back;     // not now
  Ref<Object> Canvas_AddHeroesIn;  // guests are presented before they join
  Ref<GameButton> Button_SetAuto;  // then a tap on a card says whether that hero casts by himself
  Ref<UIAutoButton> Rect_UIAutoBtn;
  Ref<Object> Rect_Relive_Group;  // what it takes to call back a fallen hero, and how much of it he has
  Ref<Image> Image_Relive_Icon;
  Ref<Text> Text_Relive_Num;

  void Init(bool isShowList, bool isShowItem);
  void ChangeActive(bool isShown);  // the cards make room
  void OnExit();
  void Stop();         // the battle is over
  void ReCallHeros();  // after a stage that was won, whoever lives may come again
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
  // --- Who comes next: SoldierSelectBar.cpp.
  void makeCards();
  void showCards();
  void SelectItem(Ref<BattleUIUnitItem> item);
  void SelectNextUnit();
  void ShowHelpHero();
  void OnDropUnit(const ValueList& args);
  void updateCastleHeroNumber(const ValueList&);

  // --- What his card does then: SoldierSelectBar_Skills.cpp.
  void CastSkill(Ref<BattleUIUnitItem> item);
  void SetSkilTips(Ref<BattleUIUnitItem> item);  // none: nobody aims any more
  void OnSelectEnd(const ValueList&);
  void OnSelectStop(const ValueList&) { breakSkill(); }
  void OnSkillTargetHint(const ValueList&);
  void breakSkill();
  void OnClickSetAutoBtn();
  void offerRelive(Ref<BattleUIUnitItem> item);
  void RefreshReliveUI();

  Ref<BattleUIUnitItem> chosen_;  // who comes next
  Ref<BattleUIUnitItem> aiming_;  // whose skill is being aimed
  Ref<Object> dragItem_;          // what follows the finger
  bool isSetAutoBattle = false, isShowList_ = false;
  Subscription news_;
};

}  // namespace Ostra
