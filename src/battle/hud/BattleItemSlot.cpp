#include "hud/BattleItemSlot.h"

#include "field/BattleManager.h"
#include "tables/Globals.h"
#include "tables/ItemTableItem.h"
#include "tables/TableHelper.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

void BattleItemSlot::Init() {
  const BattleItem& thing = item_.emplace(key.c_str());
  object().setActive(thing.item != nullptr);
  if (!thing.item) return;
  Image_Icon->sprite = iconOf(IconType::ItemIcon, std::string(thing.item->Icon));
  Image_Bottom->sprite = iconOf(IconType::Quality, TableHelper::GetQualityBottomSpriteNameById(thing.item->Quality));
  Image_Top->sprite = iconOf(IconType::Quality, TableHelper::GetPropItemFrameSpriteNameByQuality(thing.item->Quality));
  Text_Name->text = textOf(thing.item->NameTextID);
  Button->onEnableClick = {this, &BattleItemSlot::use};
  ownedCount_ = thing.ownedCount();
  cooldown_ = static_cast<float>(Globals::number("PVE_REVIVE_COUNTDOWN"));
  cooldownLeft_ = 0;
  isUsedUp_ = false;
  show();
}

void BattleItemSlot::use() {
  GameBattle::BattleManager& battle = GameBattle::BattleManager::Instance();
  if (battle.isDecided()) return;
  if (GameBattle::battleUnits().Players.empty()) return screens().DriftAlertName("UI_ExploreMainView_20");
  if (!battleState().IsInBattle) return;
  item_->use();
  battle.UseItemRecovery(item_->share);
  --ownedCount_;
  isUsedUp_ = isOnce;
  cooldownLeft_ = cooldown_;
  show();
}

void BattleItemSlot::show() {
  const bool isThere = !isUsedUp_ && ownedCount_ >= item_->price->ResNum1, isWaiting = isThere && cooldownLeft_ > 0;
  Text_Num->text = textOf("Panel_UIBattleItemScript_Item_Num", {ownedCount_});
  Image_Null->setActive(!isThere);
  Button->IsButtonEnable = isThere && !isWaiting;
  Image_CdMask->fillAmount = isWaiting ? cooldownLeft_ / cooldown_ : 0;
  Tween_cdMaskAnim->object().setActive(isWaiting);
  if (isWaiting) Tween_cdMaskAnim->Sample(1 - cooldownLeft_ / cooldown_);
  Text_CdTime->object().setActive(isWaiting);
  Text_CdTime->text = textOf("UI_Panel_BattleSkillUIScript_37", {toInt(std::min(cooldownLeft_ + 1, cooldown_))});
}

void BattleItemSlot::onFrame() {
  if (cooldownLeft_ <= 0) return;
  cooldownLeft_ -= World::current().clock.delta();
  show();
}

const MemberTable<BattleItemSlot> kBattleItemSlot = Members<&BattleItemSlot::Button, &BattleItemSlot::Image_Bottom,
    &BattleItemSlot::Image_Icon, &BattleItemSlot::Image_Top, &BattleItemSlot::Image_CdMask,
    &BattleItemSlot::Tween_cdMaskAnim, &BattleItemSlot::Text_Name, &BattleItemSlot::Text_Num,
    &BattleItemSlot::Text_CdTime, &BattleItemSlot::Image_Null, &BattleItemSlot::key, &BattleItemSlot::isOnce>{};

}  // namespace Ostra
