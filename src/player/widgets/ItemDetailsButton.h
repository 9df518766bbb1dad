#pragma once

#include <string>

#include "objects/Component.h"
#include "tables/TableHelper.h"

namespace Ostra {

// Opens the details of a thing, as a tap on an ItemBoxScript does. Prices that show only an icon and a number have one.
class ItemDetailsButton : public Component {
public:
  // `group` is the kind of the thing in costs and rewards: "Ite", "Tok". A thing without details can't be tapped.
  void SetData(const std::string& listID, const std::string& group);

  void onCreated() override;

private:
  void handleOnEnableClick();

  ShowItemType kind_ = ShowItemType::None;
  std::string listID_;
};

}  // namespace Ostra
