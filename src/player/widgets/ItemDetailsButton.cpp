#include "widgets/ItemDetailsButton.h"

#include "state/ReqsData.h"
#include "ui/widgets/GameButton.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

void ItemDetailsButton::onCreated() {
  object().component<GameButton>()->onEnableClick += {this, &ItemDetailsButton::handleOnEnableClick};
}

void ItemDetailsButton::SetData(const std::string& listID, const std::string& group) {
  const ReqBaseData thing(group, listID, 0);
  kind_ = thing.ParticularsType;
  listID_ = thing.ListID;
  object().setActive(kind_ != ShowItemType::None);
}

void ItemDetailsButton::handleOnEnableClick() { ItemBoxScript::ShowDetails(kind_, listID_, -1); }

const MemberTable<ItemDetailsButton> kItemDetailsButton = Members<&ItemDetailsButton::SetData>{};

}  // namespace Ostra
