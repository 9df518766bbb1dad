#pragma once

#include <optional>

#include "widgets/ItemBoxScript.h"

namespace Ostra {

// One of the things that the player may donate: how many he has of how many it takes.
class DonateChooseItem : public Component {
public:
  Ref<Object> ItemPos;
  Callback<std::string, std::string> OnClickItem;  // its id, and that of its name

  void InitInfo(const ReqBaseData& data);
  const std::optional<ReqBaseData>& myData() const { return myData_; }
  Ref<ItemBoxScript> ItemBox();
  void OnClick(Ref<ItemBoxScript> box);

private:
  std::optional<ReqBaseData> myData_;
  Ref<ItemBoxScript> itemBox_;
};

}  // namespace Ostra
