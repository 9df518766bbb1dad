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
  ItemBox()->SetData(data, {.numShow = ItemBoxNumShowType::ShowHasNumAndNeedNum, .isShowLineOrLuck = true});
}

void DonateChooseItem::OnClick(Ref<ItemBoxScript>) {
  if (myData_) EventHelper::Do(OnClickItem, myData_->ListID, myData_->NameID);
}

const MemberTable<DonateChooseItem> kDonateChooseItem = {
    Members<&DonateChooseItem::ItemPos, &DonateChooseItem::OnClickItem, &DonateChooseItem::ItemBox,
        taking<const ReqBaseData&>(&DonateChooseItem::InitInfo)>{},
    {"InitInfo",  // `num`: how many the player has, `need`: how many are needed
        +[](DonateChooseItem& item, std::string group, std::string codename, int32_t num, int32_t need) {
          ReqBaseData data(group, codename, num);
          data.NeedNum = need;
          item.InitInfo(data);
        }},
};

}  // namespace Ostra
