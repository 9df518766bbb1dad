#include "town/BuilderItem.h"

#include "heroes/HeroData.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

const buildingsTableItem* BuilderItem::GetBuildingTable() const { return TableHelper::GetBuildByTID(TID); }

int64_t BuilderItem::GetKey() const { return heroData ? heroData->GUID : BuildGUID; }

const MemberTable<BuilderItem> kBuilderItem = Members<&BuilderItem::heroData, &BuilderItem::TID,
    &BuilderItem::BuildGUID, &BuilderItem::IsBuilding, &BuilderItem::GetBuildingTable, &BuilderItem::GetKey>{};

}  // namespace Ostra
