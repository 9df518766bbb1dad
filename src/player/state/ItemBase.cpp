#include "state/ItemBase.h"

#include "rules/Purse.h"
#include "state/GameRules.h"
#include "state/LocalGameData.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"

namespace Ostra {

namespace {

template <class Row>
void fillFromRow(ItemBase& item, const Row& row) {
  item.GUID = item.ListID = row.ListID;
  item.NameTextID = row.NameTextID;
  item.InfoTextID = row.InfoTextID;
  item.Icon = row.Icon;
  item.Order = row.Order;
  item.Quality = row.Quality;
  item.GetWay = row.GetWay;
}

}  // namespace

void ItemBase::SetNum(int32_t num) {
  if (num_ < num) newChange_ = true;
  num_ = num;
}
void ItemBase::AddNum(int32_t num) {
  if (num != 0) newChange_ = true;
  num_ = rules::changed(num_, num);
}
void ItemBase::DeleteNum(int32_t num) { num_ = std::max(0, num_ - num); }

void ItemBase::SetNewChange(bool isNew) {
  newChange_ = isNew;
  GameData::NewStatusData::Instance().SetNewStatus(GameData::NewStatusType::BagItem, ListID, isNew);
}

void ItemBase::SetSelectState(bool state) {
  if (state) SetNewChange(false);
  selectState_ = state;
}

PropItemData::PropItemData(const std::string& listID, int32_t num) : ItemBase(num) {
  StaticTable = ExcelData::GetItemTableItem(listID);
  if (!StaticTable) return;
  fillFromRow(*this, *StaticTable);
  IconType = IconType::ItemIcon;
  Flag = StaticTable->Flag;
}

BlueprintFragmentData::BlueprintFragmentData(const std::string& listID, int32_t num) : ItemBase(num) {
  BaseType = BaseType::Fragment;
  StaticTable = ExcelData::GetFragmentTableItem(listID);
  if (!StaticTable) return;
  fillFromRow(*this, *StaticTable);
  IconType = GameUtility::GetFragmentIconType(Icon);
  Flag = 4;
}

const EnumTable<BaseType> kBaseType = Members<BaseType::Item, BaseType::Fragment>{};

const MemberTable<ItemBase> kItemBase = Members<&ItemBase::BaseType, &ItemBase::GUID, &ItemBase::ListID,
    &ItemBase::NameTextID, &ItemBase::InfoTextID, &ItemBase::IconPath, &ItemBase::IconType, &ItemBase::Icon,
    &ItemBase::Order, &ItemBase::Quality, &ItemBase::Flag, &ItemBase::GetWay, &ItemBase::Num, &ItemBase::NewChange,
    &ItemBase::SelectState, &ItemBase::SetNum, &ItemBase::AddNum, &ItemBase::DeleteNum, &ItemBase::SetNewChange,
    &ItemBase::clearNewChange, &ItemBase::SetSelectState>{};

const MemberTable<PropItemData, ItemBase> kPropItemData = {Members<&PropItemData::StaticTable>{},
    {"Of", +[](const std::string& listID, int32_t num) { return std::make_shared<PropItemData>(listID, num); }}};

const MemberTable<BlueprintFragmentData, ItemBase> kBlueprintFragmentData = {
    Members<&BlueprintFragmentData::StaticTable>{},
    {"Of", &made<BlueprintFragmentData, const std::string&, int32_t>},
};

}  // namespace Ostra
