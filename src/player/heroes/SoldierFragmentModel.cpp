#include "heroes/SoldierFragmentModel.h"

#include "tables/FragmentTableItem.h"
#include "tables/TableHelper.h"

namespace Ostra {

SoldierFragmentModel::SoldierFragmentModel(std::string listID, int32_t amount)
    : FragmentModel(std::move(listID), amount) {
  if (const FragmentTableItem* row = FragmentTable())
    TargetSoldierInfoTable = TableHelper::GetSoldierByCodeName(row->TargetID);
}

const GameData::FragmentStore<GameData::PlayerSoldierFragmentData> kSoldierFragments;

}  // namespace Ostra
