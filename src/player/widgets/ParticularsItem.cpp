#include "widgets/ParticularsItem.h"

#include "ui/Screens.h"

namespace Ostra {

void ParticularsItem::SetItemInfo(ShowItemType type, std::string id) {
  item_type = type;
  item_id = std::move(id);
}
void ParticularsItem::ShowInfo() { screens().ShowParticulars(item_type, item_id, -1); }

const MemberTable<ParticularsItem> kParticularsItem = Members<&ParticularsItem::item_type, &ParticularsItem::item_id,
    &ParticularsItem::SetItemInfo, &ParticularsItem::ShowInfo>{};

}  // namespace Ostra
