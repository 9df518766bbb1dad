#pragma once

#include <optional>

#include "widgets/ItemBoxScript.h"

namespace Ostra {

// An item that the player can donate. It shows how many the player has and how many are needed.
class DonateChooseItem : public Component {
public:
  Ref<Object> ItemPos;
  Callback<std::string, std::string> OnClickItem;  // the item's id, and the id of its name

  void InitInfo(const ReqBaseData& data);
  const std::optional<ReqBaseData>& myData() const { return myData_; }
  Ref<ItemBoxScript> ItemBox();
  void OnClick(Ref<ItemBoxScript> box);

private:
  std::optional<ReqBaseData> myData_;
  Ref<ItemBoxScript> itemBox_;
};

}  // namespace Ostra
