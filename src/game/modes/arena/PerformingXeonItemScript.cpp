#include "modes/arena/PerformingXeonItemScript.h"

#include "reflection/Type.h"
#include "widgets/PlayerHeadItem.h"

namespace Ostra {

void PerformingXeonItemScript::Init(const PerformingXeonItemModel& player) {
  object().setActive(true);
  if (!head_) head_ = PlayerHeadItem::GetPlayerIcon(HeadTransform);
  head_->InitHeadIcon(player.Titleid, player.Headid, false, 1)->SetScale(ScaleValue);
  Text_Name->text = player.Name;
}

const MemberTable<PerformingXeonItemModel> kPerformingXeonItemModel = Members<&PerformingXeonItemModel::Titleid,
    &PerformingXeonItemModel::Headid, &PerformingXeonItemModel::Name, &PerformingXeonItemModel::Level>{};
const MemberTable<PerformingXeonItemScript> kPerformingXeonItemScript = Members<&PerformingXeonItemScript::ScaleValue,
    &PerformingXeonItemScript::HeadTransform, &PerformingXeonItemScript::Text_Name, &PerformingXeonItemScript::Init>{};

}  // namespace Ostra
