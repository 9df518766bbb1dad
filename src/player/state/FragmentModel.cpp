#include "state/FragmentModel.h"

#include "core/EventHelper.h"
#include "state/LocalGameData.h"
#include "state/PlayerFragmentData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/TableHelper.h"
#include "tables/UserArmorTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra {

const FragmentTableItem* FragmentModel::FragmentTable() const { return ExcelData::GetFragmentTableItem(listID_); }

FragmentModelState FragmentModel::getFragmentState() const {
  const FragmentTableItem* const row = FragmentTable();
  return row && amount_ >= row->Num ? FragmentModelState::FullFragments : FragmentModelState::NotCanCompose;
}

bool FragmentModel::IsNewGet() const { return GameData::NewStatusData::Instance().IsNew(NewStatusType(), listID_); }
void FragmentModel::IsNewGet(bool isNew) {
  if (isNew == IsNewGet()) return;
  GameData::NewStatusData::Instance().SetNewStatus(NewStatusType(), listID_, isNew);
}

HeroFragmentModel::HeroFragmentModel(std::string listID, int32_t amount) : FragmentModel(std::move(listID), amount) {
  const FragmentTableItem* const row = FragmentTable();
  if (!row || row->TargetID.empty()) return;
  TargetHeroInfoTable = TableHelper::GetHeroInfoByStrId(row->TargetID);
  if (!TargetHeroInfoTable) EventHelper::DoException("未找到对应ID:{}", row->TargetID);
}
const char* HeroFragmentModel::NewStatusType() const { return GameData::NewStatusType::HeroFragmentItem; }

FragmentModelState HeroFragmentModel::getFragmentState() const {
  const FragmentTableItem* const row = FragmentTable();
  if (!row) return FragmentModelState::NotCanCompose;
  if (Amount() >= row->Num) return FragmentModelState::FullFragments;
  if (Amount() < row->Num - row->AlmightyMaxNum) return FragmentModelState::NotCanCompose;
  const int32_t universal = GameData::PlayerHeroFragmentData::Instance().GetNum(row->AlmightyName);
  return universal < row->Num - Amount() ? FragmentModelState::CommonFragmentsNotEnough
                                         : FragmentModelState::CanUseCommonFragments;
}

EquipmentFragmentModel::EquipmentFragmentModel(std::string listID, int32_t amount)
    : FragmentModel(std::move(listID), amount) {
  if (const auto row = FragmentTable()) TargetEquipmentInfoTable = ExcelData::GetEquipmentTableItem(row->TargetID);
}
const char* EquipmentFragmentModel::NewStatusType() const { return GameData::NewStatusType::EquipmentFragmentItem; }

ArmorFragmentModel::ArmorFragmentModel(std::string listID, int32_t amount) : FragmentModel(std::move(listID), amount) {
  if (const auto row = FragmentTable()) TargetUserArmorInfoTable = ExcelData::GetUserArmorTableItem(row->TargetID);
}
const char* ArmorFragmentModel::NewStatusType() const { return GameData::NewStatusType::ArmorFragmentItem; }

ItemFragmentModel::ItemFragmentModel(std::string listID, int32_t amount) : FragmentModel(std::move(listID), amount) {
  if (const auto row = FragmentTable()) TargetItemTable = ExcelData::GetItemTableItem(row->TargetID);
}
const char* ItemFragmentModel::NewStatusType() const { return GameData::NewStatusType::BagItem; }

const EnumTable<FragmentType> kFragmentType = Members<FragmentType::None, FragmentType::Hero, FragmentType::Soldier,
    FragmentType::Equipment, FragmentType::Item, FragmentType::Armor>{};

const EnumTable<FragmentModelState> kFragmentModelState =
    Members<FragmentModelState::FullFragments, FragmentModelState::CanUseCommonFragments,
        FragmentModelState::CommonFragmentsNotEnough, FragmentModelState::NotCanCompose>{};

const MemberTable<FragmentModel> kFragmentModel = Members<&FragmentModel::ListID, &FragmentModel::Amount,
    &FragmentModel::ChangeNum, &FragmentModel::FragmentTable, &FragmentModel::FragmentState,
    taking<>(&FragmentModel::IsNewGet), taking<bool>(&FragmentModel::IsNewGet), &FragmentModel::NewStatusType>{};

const MemberTable<HeroFragmentModel, FragmentModel> kHeroFragmentModel = {
    Members<&HeroFragmentModel::TargetHeroInfoTable>{},
    {"Of", &made<HeroFragmentModel, std::string, int32_t>},
};

const MemberTable<EquipmentFragmentModel, FragmentModel> kEquipmentFragmentModel = {
    Members<&EquipmentFragmentModel::TargetEquipmentInfoTable>{},
    {"Of", &made<EquipmentFragmentModel, std::string, int32_t>},
};

const MemberTable<ArmorFragmentModel, FragmentModel> kArmorFragmentModel = {
    Members<&ArmorFragmentModel::TargetUserArmorInfoTable>{},
    {"Of", &made<ArmorFragmentModel, std::string, int32_t>},
};

const MemberTable<ItemFragmentModel, FragmentModel> kItemFragmentModel = {
    Members<&ItemFragmentModel::TargetItemTable>{},
    {"Of", &made<ItemFragmentModel, std::string, int32_t>},
};

}  // namespace Ostra
