#include "heroes/SoldierFragmentModel.h"

#include "tables/FragmentTableItem.h"
#include "tables/TableHelper.h"
#include "tables/unitTableItem.h"

namespace Ostra {

SoldierFragmentModel::SoldierFragmentModel(std::string listID, int32_t amount)
    : FragmentModel(std::move(listID), amount) {
  if (const FragmentTableItem* row = FragmentTable())
    TargetSoldierInfoTable = TableHelper::GetSoldierByCodeName(row->TargetID);
}

const GameData::PlayerFragmentDataRegistration<GameData::PlayerSoldierFragmentData> kSoldierFragments;

const MemberTable<SoldierFragmentModel, FragmentModel> kSoldierFragmentModel = {
    Members<&SoldierFragmentModel::TargetSoldierInfoTable>{},
    {"Of", &made<SoldierFragmentModel, std::string, int32_t>},
};

}  // namespace Ostra
