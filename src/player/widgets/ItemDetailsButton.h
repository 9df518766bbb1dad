#pragma once

#include <string>

#include "objects/Component.h"
#include "tables/TableHelper.h"

namespace Ostra {

// Opens the details of an item, like a tap on an ItemBoxScript. It is for prices that show only an icon and a number.
class ItemDetailsButton : public Component {
public:
  // `group` is the kind in costs and rewards, such as "Ite" or "Tok". If the item has no details, the button is hidden.
  void SetData(const std::string& listID, const std::string& group);

  void onCreated() override;

private:
  void handleOnEnableClick();

  ShowItemType kind_ = ShowItemType::None;
  std::string listID_;
};

}  // namespace Ostra
