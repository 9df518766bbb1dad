#include "widgets/ParticularsItem.h"

#include "ui/Screens.h"

namespace Ostra {

void ParticularsItem::SetItemInfo(ShowItemType type, std::string id) {
  item_type = type;
  item_id = std::move(id);
}
void ParticularsItem::ShowInfo() { screens().ShowParticulars(item_type, item_id, -1); }

const Described<ParticularsItem> kParticularsItem = {
    {"item_type", &ParticularsItem::item_type},
    {"item_id", &ParticularsItem::item_id},
    {"SetItemInfo", &ParticularsItem::SetItemInfo},
    {"ShowInfo", &ParticularsItem::ShowInfo},
};

}  // namespace Ostra
