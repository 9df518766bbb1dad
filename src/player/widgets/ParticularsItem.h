#pragma once

#include <string>

#include "tables/TableHelper.h"

namespace Ostra {

// On something that opens the details of one thing. Its template binds the tap to ShowInfo.
class ParticularsItem : public Component {
public:
  ShowItemType item_type{};
  std::string item_id;

  void SetItemInfo(ShowItemType type, std::string id);
  void ShowInfo();
};

}  // namespace Ostra
