#pragma once

#include <optional>

#include "widgets/ItemBoxScript.h"

namespace Ostra {

// An item that the player can donate. It shows the number that the player has and the number that is needed.
class DonateChooseItem : public Component {
public:
  Ref<Object> ItemPos;
  Callback<std::string, std::string> OnClickItem;  // receives the id of the item, and the id of its name

  void InitInfo(const ReqBaseData& data);
  const std::optional<ReqBaseData>& myData() const { return myData_; }
  Ref<ItemBoxScript> ItemBox();
  void OnClick(Ref<ItemBoxScript> box);

private:
  std::optional<ReqBaseData> myData_;
  Ref<ItemBoxScript> itemBox_;
};

}  // namespace Ostra
