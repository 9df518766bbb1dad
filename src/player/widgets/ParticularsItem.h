#pragma once

#include <string>

#include "tables/TableHelper.h"

namespace Ostra {

// Opens the details of an item. A template can bind a tap to ShowInfo.
class ParticularsItem : public Component {
public:
  ShowItemType item_type{};
  std::string item_id;

  void SetItemInfo(ShowItemType type, std::string id);
  void ShowInfo();
};

}  // namespace Ostra
