#include "town/BuildingBuffCtrl.h"

#include "account/PlayerInfo.h"
#include "buildings/BuildGroups.h"
#include "buildings/ProducedResource.h"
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
#include "viewmodels/Offer.h"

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

// Returns the id of the text that says why the player can't buy this buff now; null: they can. The service refuses a
// buff that would gain nothing.
const char* obstacleTo(const item_buffTableItem& row, BuildingData& record, WallTime now) {
  const BuildingBuffData* const bought = record.GetBuffDataByType(std::string(row.ListType));
  if (bought && bought->IsStillWork()) return (isSpeedUp(row) ? kSpeedUp : kAttribute).active;
  const bool isProducer = !producedResource(record).empty();
  // A producer keeps its last speed-up until the next collection.
  if (bought || (isProducer && record.GetOutPutResource(now) >= record.ResourceMax))
    return "info_BuildingBuffCtrl_CollectFirst";
  return record.tid == BuildTID::Work && !WorkShopModel::canShorten(now) ? "info_BuildingBuffCtrl_NoJobs" : nullptr;
}

// Returns the text that says what the offered buffs do for this building. `row`: the first of them.
std::string contextOf(const item_buffTableItem& row, const BuildingData& record, WallTime now) {
  if (!isSpeedUp(row)) return textOf(kAttribute.context, {record.Name});
  if (record.tid == BuildTID::Altar) return textOf("info_BuildingBuffCtrl_09");
  if (record.tid == BuildTID::Work) return textOf("info_BuildingBuffCtrl_10", {DisplayItems::duration(row.Time)});
  const int32_t hourly = rules::hourlyOutput(record.ResourcePerHour, row.BuffRate, productionBonus());
  const int32_t seconds = rules::secondsToFull({hourly, record.ResourceMax}, record.GetOutPutResource(now));
  constexpr int32_t kMinute = 60;
  return textOf(kSpeedUp.context, {DisplayItems::duration((seconds + kMinute - 1) / kMinute * kMinute)});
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
  const item_buffTableItem* const row = ExcelData::Getitem_buffTableItem(listID);
  if (!row) return;
  // While the dialog was open, the mine may have filled up, or the workshop may have finished its last job.
  if (const char* const obstacle = obstacleTo(*row, record, now)) return screens().DriftAlertName(obstacle);
  if (!GameConfigManager::IsGameEditor()) send(C2S_Building_Add_Buff{listID}, record.Group, record.Guid, now);
  const BuildingBuffData buff(listID, now);
  record.AddNewBuff(buff);
  if (buff.BuffType == BuildingBuffType::Work_speedup) WorkShopModel::RefreshTimeByBuff(buff);
  if (buff.BuffType == BuildingBuffType::Altar_speedup && HotScriptClassMapping::PlayerSpoilData)
    HotScriptClassMapping::PlayerSpoilData->RefreshTimeByBuff(std::make_shared<BuildingBuffData>(buff));
}

void choose(const BuffItemKind& kind, Ref<BuildingInfo> building) {
  BuildingData& record = *building->data;
  const WallTime now = session().serverNow();
  const std::string rateFormat = textOf(kind.rate, {"#82CB85", "{0:P0}"});
  Dialog_ChooseItemParam param;
  for (const item_buffTableItem& row : ExcelData::Getitem_buffDic()) {
    if (row.Group != record.Group || isSpeedUp(row) != kind.isSpeedUp) continue;
    if (const char* const obstacle = obstacleTo(row, record, now)) return screens().DriftAlertName(obstacle);
    if (param.ItemList.empty()) param.Context = contextOf(row, record, now);
    param.ItemList.push_back(itemOf(row, rateFormat));
  }
  if (param.ItemList.empty()) return;
  param.Title = textOf(kind.title);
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
