#include "widgets/DonateChooseItem.h"

namespace Ostra {

Ref<ItemBoxScript> DonateChooseItem::ItemBox() {
  if (itemBox_) return itemBox_;
  itemBox_ = ItemBoxScript::GetItemBox(ItemPos);
  itemBox_->object().setActive(true);
  itemBox_->SetSelect(false);
  itemBox_->OnClickItem = {this, &DonateChooseItem::OnClick};
  return itemBox_;
}

void DonateChooseItem::InitInfo(const ReqBaseData& data) {
  myData_ = data;
  ItemBox()->SetData(
      data.ListID, data.GroupType, data.Num, true, ItemBoxNumShowType::ShowHasNumAndNeedNum, 0, data.NeedNum, true);
}

void DonateChooseItem::OnClick(Ref<ItemBoxScript>) {
  if (myData_) EventHelper::Do(OnClickItem, myData_->ListID, myData_->NameID);
}

const Described<DonateChooseItem> kDonateChooseItem = Members<&DonateChooseItem::ItemPos,
    &DonateChooseItem::OnClickItem,
    taking<const std::string&, const std::string&, int32_t>(&DonateChooseItem::InitInfo), &DonateChooseItem::ItemBox>{};

}  // namespace Ostra
