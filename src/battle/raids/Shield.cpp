#include "raids/Shield.h"

#include "core/EventHelper.h"
#include "core/Session.h"
#include "state/BuffContainer.h"
#include "state/UserBuffManager.h"
#include "tables/TimeHelper.h"
#include "ui/Screens.h"
#include "viewmodels/Offer.h"

namespace Ostra {

WallTime Shield::end() {
  const BuffContainer::Buff shield =
      GameData::ServerBuffData::Instance().GetBuffByAction(UserBuff::BuffAction::BUFF_TYPE_SHIELD);
  return shield ? TimeHelper::JavaLongTimeToDateTime(shield->endTime) : WallTime();
}

void Shield::confirmAttack(const Callback<>& attack, WallTime end) {
  const auto left = std::chrono::floor<std::chrono::seconds>(end - session().serverNow());
  if (left.count() <= 0) return attack();
  const std::string remaining = DisplayItems::duration(static_cast<int32_t>(left.count()));
  screens().Confirm(textOf("UI_GrowActivity_00"), textOf("UI_Shield_Ask", {remaining}), [attack](bool yes) {
    if (yes) EventHelper::Do(attack);
  });
}

}  // namespace Ostra
