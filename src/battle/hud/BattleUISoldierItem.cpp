#include "hud/BattleUISoldierItem.h"

#include "core/KvEventManager.h"
#include "core/OstraUtil.h"
#include "match/BattleData.h"
#include "tables/Texts.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

using GameBattle::BattleData;

void BattleUISoldierItem::Init(std::shared_ptr<GameBattle::BattleAttackerSoldierItem> soldiers) {
  constexpr float kBoxSize = 0.84f;
  SoldierItem = std::move(soldiers);
  counting_ = SoldierItem->ChangeRemainingNum.add({this, &BattleUISoldierItem::showText_RemainingNumber});
  if (!box_) box_ = ItemBoxScript::GetItemBox(Rect_IconGroup);
  box_->SetData(SoldierItem->SoldierModel, {.isShowName = false});
  box_->SetScale(kBoxSize);
  box_->OnClickItem = [this](const Ref<ItemBoxScript>&) { OnSelectItem(Ref<BattleUISoldierItem>(this)); };
  showText_RemainingNumber();
}

bool BattleUISoldierItem::hasSoldiersLeft() const { return SoldierItem->RemainingNum() > 0; }

void BattleUISoldierItem::showText_RemainingNumber() {
  Text_RemainingNumber->text = textOf("UI_BattleMainView_35") + std::to_string(SoldierItem->RemainingNum());
  const bool ranOut = !hasSoldiersLeft() && !Image_Dark->object().active();
  Image_Dark->object().setActive(!hasSoldiersLeft());
  if (ranOut) OnSelectNext(Ref<BattleUISoldierItem>(this));
}

void BattleUISoldierItem::SelectItem() {
  KvEventManager::Inst().CallEvent("BattleScene.SelectHeroGUID", {SoldierItem->SoldierListID});
  FlashIcon(true);
}

const MemberTable<BattleUISoldierItem> kBattleUISoldierItem =
    Members<&BattleUISoldierItem::Rect_IconGroup, &BattleUISoldierItem::Image_NextUpHeroAnim,
        &BattleUISoldierItem::Text_RemainingNumber, &BattleUISoldierItem::Image_Dark>{};

// --- The list.

void SoldierList::Init(bool isShow) {
  object().setActive(isShow);
  OstraUtil::ClearChildrenImmediate(Rect_SoldierGrid);
  items_.clear();
  if (!isShow) return;
  for (const auto& soldiers : BattleData::Instance().Attacker->BattleSolderDatas) {
    const Ref<BattleUISoldierItem> item =
        OstraUtil::CreateItemByIndex<BattleUISoldierItem>(Rect_SoldierGrid, items_.size(), Rect_SoldierItem->object());
    item->object().name = fmt::format("Soldier_{}", items_.size());
    item->OnSelectItem = {this, &SoldierList::select};
    item->OnSelectNext = {this, &SoldierList::selectNext};
    items_.push_back(item);
    item->Init(soldiers);
  }
  if (!items_.empty()) select(items_.front());
}

void SoldierList::select(Ref<BattleUISoldierItem> item) {
  if (!item->hasSoldiersLeft()) return;
  for (const Ref<BattleUISoldierItem>& each : items_) each->FlashIcon(false);
  item->SelectItem();
}

// Called when all soldiers of `item` are deployed. Selects the next item that has soldiers left. After the last item,
// continues with the first one.
void SoldierList::selectNext(Ref<BattleUISoldierItem> item) {
  item->FlashIcon(false);
  const auto hasSoldiersLeft = [](const auto& each) { return each->SoldierItem && each->hasSoldiersLeft(); };
  const auto from = std::ranges::find(items_, item);
  auto next = std::find_if(from, items_.end(), hasSoldiersLeft);
  if (next == items_.end()) next = std::ranges::find_if(items_, hasSoldiersLeft);
  if (next != items_.end()) select(*next);
}

const MemberTable<SoldierList> kSoldierList = Members<&SoldierList::Rect_SoldierGrid, &SoldierList::Rect_SoldierItem>{};

}  // namespace Ostra
