#include "town/BuildingBuffCtrl.h"

#include "account/PlayerInfo.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildingData.h"
#include "buildings/WorkShopModel.h"
#include "core/FormatText.h"
#include "core/GameConfigManager.h"
#include "core/Session.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "tables/EffectTableItem.h"
#include "tables/ExcelData.h"
#include "tables/item_buffTableItem.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

using namespace HotScript::UI::Param;

namespace {

// The two kinds of buff items, with the ids of their texts.
struct BuffItemKind {
  bool isSpeedUp;
  const char *active, *title, *context, *rate;
};
constexpr BuffItemKind kSpeedUp{true, "info_BuildingBuffCtrl_00", "info_BuildingBuffCtrl_01",
    "info_BuildingBuffCtrl_02", "info_BuildingBuffCtrl_04"};
constexpr BuffItemKind kAttribute{false, "info_BuildingBuffCtrl_05", "info_BuildingBuffCtrl_06",
    "info_BuildingBuffCtrl_07", "info_BuildingBuffCtrl_08"};

bool isSpeedUp(const item_buffTableItem& row) { return row.ListType.view().find("speedup") != std::string_view::npos; }

// Returns the text that says what the offered buffs do for this building.
std::string contextOf(const BuffItemKind& kind, const BuildingData& record) {
  if (!kind.isSpeedUp) return textOf(kind.context, {record.Name});
  if (record.tid == BuildTID::Altar) return textOf("info_BuildingBuffCtrl_09");
  return textOf(record.tid == BuildTID::Work ? "info_BuildingBuffCtrl_10" : kind.context);
}

ShowItemInfo itemOf(const item_buffTableItem& row, const std::string& rateFormat) {
  ShowItemInfo item{.ListID = std::string(row.ListID), .Time = row.Time};
  if (const reqTableItem* const cost = ExcelData::GetreqTableItem(row.CostReq))
    item.ItemInfo = {
        std::string(cost->GetResCatalogByIndex(0)), std::string(cost->GetResTypeByIndex(0)), cost->GetResNumByIndex(0)};
  const EffectTableItem* const effect =
      row.Effect_Name.empty() ? nullptr : ExcelData::GetEffectTableItem(row.Effect_Name);
  item.Rate = formatText(rateFormat, {effect ? effect->Value1 : row.BuffRate});
  return item;
}

// Starts the effect of the chosen item immediately, without waiting for the server's answer.
void startAddBuff(const std::string& listID, Ref<BuildingInfo> building) {
  if (!building) return;
  BuildingData& record = *building->data;
  const WallTime now = session().serverNow();
  if (!GameConfigManager::IsGameEditor()) send(C2S_Building_Add_Buff{listID}, record.Group, record.Guid, now);
  const BuildingBuffData buff(listID, now);
  record.AddNewBuff(buff);
  if (buff.BuffType == BuildingBuffType::Work_speedup) WorkShopModel::RefreshTimeByBuff(buff);
  if (buff.BuffType == BuildingBuffType::Altar_speedup && HotScriptClassMapping::PlayerSpoilData)
    HotScriptClassMapping::PlayerSpoilData->RefreshTimeByBuff(std::make_shared<BuildingBuffData>(buff));
}

void choose(const BuffItemKind& kind, Ref<BuildingInfo> building) {
  BuildingData& record = *building->data;
  const std::string rateFormat = textOf(kind.rate, {"#82CB85", "{0:P0}"});
  Dialog_ChooseItemParam param;
  for (const item_buffTableItem& row : ExcelData::Getitem_buffDic()) {
    if (row.Group != record.Group || isSpeedUp(row) != kind.isSpeedUp) continue;
    // A producer keeps its last speed-up until the next collection.
    if (record.GetBuffDataByType(std::string(row.ListType))) return screens().DriftAlertName(kind.active);
    param.ItemList.push_back(itemOf(row, rateFormat));
  }
  if (param.ItemList.empty()) return;
  param.Title = textOf(kind.title);
  param.Context = contextOf(kind, record);
  param.ButtonTextOK = textOf("info_BuildingBuffCtrl_03");
  param.SelectBuildInfo = building;
  param.OnClickOK = &startAddBuff;
  screens().Show("Dialog_ChooseItem", std::make_shared<Dialog_ChooseItemParam>(std::move(param)));
}

}  // namespace

void BuildingBuffCtrl::AddSpeedUpBuff(const Ref<BuildingInfo>& building) { choose(kSpeedUp, building); }
void BuildingBuffCtrl::AddAttriBuff(const Ref<BuildingInfo>& building) { choose(kAttribute, building); }

const MemberTable<ShowItemInfo> kShowItemInfo =
    Members<&ShowItemInfo::ListID, &ShowItemInfo::ItemInfo, &ShowItemInfo::Time, &ShowItemInfo::Rate>{};

const MemberTable<Dialog_ChooseItemParam> kDialog_ChooseItemParam =
    Members<&Dialog_ChooseItemParam::TargetParamClassName, &Dialog_ChooseItemParam::Type,
        &Dialog_ChooseItemParam::Title, &Dialog_ChooseItemParam::Context, &Dialog_ChooseItemParam::ButtonTextOK,
        &Dialog_ChooseItemParam::ItemList, &Dialog_ChooseItemParam::SelectBuildInfo,
        &Dialog_ChooseItemParam::OnClickOK>{};

const MemberTable<BuildingBuffCtrl> kBuildingBuffCtrl =
    Members<&BuildingBuffCtrl::AddSpeedUpBuff, &BuildingBuffCtrl::AddAttriBuff>{};

}  // namespace Ostra
