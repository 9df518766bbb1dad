#include "state/ReqsData.h"

#include <algorithm>

#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "state/PlayerFragmentData.h"
#include "state/PlayerItemData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/UserPreciousStoneTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/title_iconTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

// --- Holdings.

int32_t Holdings::HasNum(std::string_view group, const std::string& listID) {
  return HasNum(TableHelper::ToShowItemType(group), listID);
}

int32_t Holdings::HasNum(ShowItemType type, const std::string& listID) {
  switch (type) {
    case ShowItemType::Item: return GameData::PlayerItemData::Instance().GetNum(listID);
    case ShowItemType::Fragment: return GameData::PlayerAllFragmentData::Instance().GetNum(listID);
    case ShowItemType::Token: return GameData::PlayerData::Instance().GetTok(listID);
    default: return 0;
  }
}

bool Holdings::IsHaveCostReq(std::string_view reqListID, int32_t times) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(reqListID);
  for (int32_t i = 0; row && i < row->ResTypeNum; ++i)
    if (HasNum(row->GetResCatalogByIndex(i), row->GetResTypeByIndex(i)) < int64_t{row->GetResNumByIndex(i)} * times)
      return false;
  return row != nullptr;
}

// --- CostModel.

bool CostModel::IsEnough() { return isEnough = Holdings::HasNum(CostGroup, CostCodeName) >= CostNum; }
int32_t CostModel::SpanNum() { return IsEnough() ? 0 : CostNum - Holdings::HasNum(CostGroup, CostCodeName); }

std::vector<CostModel> CostModel::GetCostModelListFormReq(const reqTableItem& row) {
  std::vector<CostModel> costs;
  for (int32_t i = 0; i < row.ResTypeNum; ++i)
    costs.emplace_back(row.GetResCatalogByIndex(i), row.GetResTypeByIndex(i), row.GetResNumByIndex(i));
  return costs;
}
std::vector<CostModel> CostModel::GetCostModelListFromFra(const FragmentTableItem& row, int32_t num) {
  return {CostModel("Fra", row.ListID, num)};
}

// --- ReqBaseData.

namespace {

// Copies the columns that most tables have in common.
template <class Row>
void fill(ReqBaseData& data, const Row* row, IconType iconType, ShowItemType kind) {
  if (!row) return;
  data.ListID = row->ListID;
  data.IconType = iconType;
  data.ParticularsType = kind;
  data.Quality = row->Quality;
  if constexpr (requires { row->TIDName; }) {
    data.NameID = row->TIDName;
    data.InfoItexID = row->TIDInfo;
  } else {
    data.NameID = row->NameTextID;
    if constexpr (requires { row->InfoTextID; }) data.InfoItexID = row->InfoTextID;
  }
  if constexpr (requires { row->GetWay; }) data.GetWay = row->GetWay;
  if constexpr (requires { row->TokenIcon; })
    data.Icon = row->TokenIcon;
  else
    data.Icon = row->Icon;
}

struct ItemDisplayDataFiller {
  std::string_view name;
  void (*fill)(ReqBaseData& data);
};

void fillToken(ReqBaseData& data) {
  fill(data, ExcelData::GettokenTableItem(data.ResType), IconType::TokenIcon, ShowItemType::Token);
}

constexpr ItemDisplayDataFiller kItemDisplayDataFillers[] = {
    {"Ite",
        [](ReqBaseData& data) {
          fill(data, ExcelData::GetItemTableItem(data.ResType), IconType::ItemIcon, ShowItemType::Item);
        }},
    {"Fra",
        [](ReqBaseData& data) {
          const auto row = ExcelData::GetFragmentTableItem(data.ResType);
          if (!row) return;
          fill(data, row, GameUtility::GetFragmentIconType(row->Icon), ShowItemType::Fragment);
          data.NeedNum = row->Num;
        }},
    {"Her",
        [](ReqBaseData& data) {
          const auto row = ExcelData::GetheroTableItem(data.ResType);
          fill(data, row, IconType::HeroIcon, ShowItemType::Hero);
          if (row) data.Career = row->HeroCareer;
        }},
    {"Equ",
        [](ReqBaseData& data) {
          fill(data, ExcelData::GetEquipmentTableItem(data.ResType), IconType::EquipmentIcon, ShowItemType::Equipment);
        }},
    {"Uni",
        [](ReqBaseData& data) {
          const auto row = ExcelData::GetunitTableItem(data.ResType + "1");
          fill(data, row, IconType::SoldierIcon, ShowItemType::Soldier);
          if (row) data.Career = row->Career;
        }},
    {"Tit",
        [](ReqBaseData& data) {
          const auto row = ExcelData::Gettitle_iconTableItem(data.ResType);
          if (!row) return;
          data.ListID = row->ListID;
          data.NameID = row->HeadIconName;
          data.InfoItexID = row->TitleWord;
          data.IconType = IconType::TitleIcon;
          data.Icon = row->HeadIcon;
          data.Quality = 5;
          data.ParticularsType = ShowItemType::Title;
        }},
    {"Spo",
        [](ReqBaseData& data) {
          const auto row = ExcelData::GetSpoilTableItem(data.ResType);
          if (!row) return;
          data.ListID = row->ListID;
          data.NameID = row->NameID;
          data.InfoItexID = row->InfoID;
          data.IconType = IconType::SpellIcon;
          data.Icon = row->Icon;
          data.Quality = row->Quality;
          data.ParticularsType = ShowItemType::Spoll;
        }},
    {"Pst",
        [](ReqBaseData& data) {
          fill(data, ExcelData::GetUserPreciousStoneTableItem(data.ResType), IconType::Stone, ShowItemType::Pst);
        }},
    {"Arm",
        [](ReqBaseData& data) {
          fill(data, ExcelData::GetUserArmorTableItem(data.ResType), IconType::UserArmor, ShowItemType::Arm);
        }},
    {"Gem", &fillToken},
    {"Tok", &fillToken},
    {"Res", &fillToken},
    {"Gold", &fillToken},
    {"Elixir", &fillToken},
    {"Honor", &fillToken},
    {"Exp_City", &fillToken},
    {"Pnt", &fillToken},
    {"Exp", &fillToken},
    {"Exp_Vip", &fillToken},
};

}  // namespace

ReqBaseData::ReqBaseData(const std::string& resType) : ReqBaseData(getGroupType(resType), resType, 0) {}
ReqBaseData::ReqBaseData(const std::string& groupType, const std::string& resType, int32_t num) {
  setData(groupType, resType, num);
}
ReqBaseData::ReqBaseData(const reqTableItem& row, int32_t index) { setData(row, index); }
ReqBaseData::ReqBaseData(std::string_view reqListID, int32_t index) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(reqListID);
  if (!row) throw Error("The table req has no row '{}'", reqListID);
  setData(*row, index);
}

void ReqBaseData::setData(const std::string& groupType, const std::string& resType, int32_t num) {
  GroupType = groupType;
  ResType = resType;
  Num = num;
  Refresh();
}

void ReqBaseData::setData(const reqTableItem& row, int32_t index) {
  if (index < 0 || index >= row.ResTypeNum) throw Error("ReqTable数据不匹配{} 取下标为{}的数据", row.ListID, index);
  setData(row.GetResCatalogByIndex(index), row.GetResTypeByIndex(index), row.GetResNumByIndex(index));
}

void ReqBaseData::Refresh() {
  const auto group = std::ranges::find(kItemDisplayDataFillers, GroupType, &ItemDisplayDataFiller::name);
  if (group != std::end(kItemDisplayDataFillers)) group->fill(*this);
}

std::string ReqBaseData::getGroupType(std::string_view resType) {
  for (const char* const group : {"Tit", "Ite", "Fra", "Her", "Equ", "Uni", "Pst", "Arm"})
    if (resType.find(group) != std::string_view::npos) return group;
  return "Tok";
}

// --- ReqsData.

void ReqsData::add(std::string_view reqListID) {
  if (const auto row = ExcelData::GetreqTableItem(reqListID)) add(*row);
}
void ReqsData::minus(std::string_view reqListID) {
  if (const auto row = ExcelData::GetreqTableItem(reqListID)) minus(*row);
}

void ReqsData::change(const reqTableItem& row, int32_t sign) {
  for (int32_t i = 0; i < row.ResTypeNum; ++i) {
    const std::string group = row.GetResCatalogByIndex(i), type = row.GetResTypeByIndex(i);
    const int32_t num = sign * row.GetResNumByIndex(i);
    const auto held = std::ranges::find_if(
        items_, [&](const ReqBaseData& item) { return item.GroupType == group && item.ResType == type; });
    if (held == items_.end())
      items_.emplace_back(group, type, num);
    else
      held->Num += num;
  }
}

bool ReqsData::checkCostReqs() const {
  return std::ranges::all_of(
      items_, [](const ReqBaseData& item) { return Holdings::HasNum(item.GroupType, item.ResType) >= item.Num; });
}

int32_t ReqsData::getResNumByType(std::string_view resType) const {
  const auto held = std::ranges::find(items_, resType, &ReqBaseData::ResType);
  return held == items_.end() ? 0 : held->Num;
}

const MemberTable<CostModel> kCostModel = Members<&CostModel::CostGroup, &CostModel::CostCodeName, &CostModel::CostNum,
    &CostModel::isEnough, &CostModel::IsEnough, &CostModel::SpanNum, &CostModel::GetCostModelListFormReq,
    &CostModel::GetCostModelListFromFra>{};

const MemberTable<Holdings> kHoldings = Members<taking<ShowItemType, const std::string&>(&Holdings::HasNum),
    taking<std::string_view, const std::string&>(&Holdings::HasNum), &Holdings::IsHaveCostReq>{};

const MemberTable<ReqOneInfo> kReqOneInfo = Members<&ReqOneInfo::sGroupType, &ReqOneInfo::sType, &ReqOneInfo::nNum>{};

const MemberTable<ReqBaseData> kReqBaseData = {
    Members<&ReqBaseData::GroupType, &ReqBaseData::ResType, &ReqBaseData::Num, &ReqBaseData::ListID,
        &ReqBaseData::NameID, &ReqBaseData::InfoItexID, &ReqBaseData::GetWay, &ReqBaseData::IconType,
        &ReqBaseData::Icon, &ReqBaseData::Career, &ReqBaseData::Quality, &ReqBaseData::NeedNum,
        &ReqBaseData::ParticularsType, taking<const std::string&, const std::string&, int32_t>(&ReqBaseData::setData),
        taking<const reqTableItem&, int32_t>(&ReqBaseData::setData), &ReqBaseData::Refresh,
        &ReqBaseData::getGroupType>{},
    // Parameters: a row of the table req or its id, and the index of an entry in this row.
    {"Of", &made<ReqBaseData, std::string_view, int32_t>},
    {"Of", &made<ReqBaseData, const reqTableItem&, int32_t>},
};

const MemberTable<ReqsData> kReqsData = Members<&ReqsData::Items, taking<std::string_view>(&ReqsData::add),
    taking<std::string_view>(&ReqsData::minus), &ReqsData::checkCostReqs, &ReqsData::getResNumByType>{};

}  // namespace Ostra
