#include "rules/HeroAndGearCapacity.h"

#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra::rules {

bool HeroAndGearCapacity::hasRoom(std::string_view catalog, int32_t held, int32_t more) const {
  if (catalog == "Her") return held + more <= (tavern ? tavern->HousingSpace : 0);
  const auto isRoomIn = [&](int32_t townhall_levelsTableItem::* space) {
    return held + more <= (hall ? hall->*space : 0);
  };
  if (catalog == "Uni") return isRoomIn(&townhall_levelsTableItem::UnitHousingSpace);
  if (catalog == "Equ") return isRoomIn(&townhall_levelsTableItem::EquimentHousingSpace);
  if (catalog == "Arm") return isRoomIn(&townhall_levelsTableItem::ArmorHousingSpace);
  return true;
}

}  // namespace Ostra::rules
