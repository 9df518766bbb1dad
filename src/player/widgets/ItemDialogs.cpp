#include "widgets/ItemDialogs.h"

#include "buildings/CityScreenParams.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"
#include "widgets/Dialog_BoxAward.h"

namespace Ostra {

void ItemDialogs::BoxAward(
    const std::string& title, bool isCanGet, const reqTableItem& reward, Callback<> onTake, const std::string& tips) {
  BoxAward(title, isCanGet, QDNWDef::DefInstance::createDefReqs(reward), std::move(onTake), tips);
}

void ItemDialogs::BoxAward(const std::string& title, bool isCanGet, const std::vector<QDNWDef::DefReq>& reward,
    Callback<> onTake, const std::string& tips) {
  using Param = Dialog_BoxAwardScript::BoxAwardParam;
  screens().ShowOrSetParam(
      UIID::Dialog_BoxAward, std::make_shared<Param>(Param{title, isCanGet, reward, std::move(onTake), tips}));
}

void ItemDialogs::ItemSupply(const std::string& title, const std::string& context, std::vector<CostModel> icons,
    std::vector<CostModel> costs, const std::string& contextEX, Callback<> onOK, Callback<> onRefresh,
    const std::string& okText, int32_t forceState) {
  using Param = HotScript::UI::Param::Dialog_IconMessageUIParam;
  screens().ShowOrSetParam("Dialog_IconMessageUI", std::make_shared<Param>(Param{.DialogType = Param::Supply,
                                                       .Title = title,
                                                       .Context = context,
                                                       .ContextEX = contextEX,
                                                       .IconInfoList = std::move(icons),
                                                       .CostInfoList = std::move(costs),
                                                       .ButtonTextOK = okText,
                                                       .OnClickOK = std::move(onOK),
                                                       .OnRefreshCallBack = std::move(onRefresh),
                                                       .ForceState = forceState}));
}

const MemberTable<ItemDialogs> kItemDialogs =
    Members<taking<const std::string&, bool, const std::vector<QDNWDef::DefReq>&, Callback<>, const std::string&>(
                &ItemDialogs::BoxAward),
        taking<const std::string&, bool, const reqTableItem&, Callback<>, const std::string&>(&ItemDialogs::BoxAward),
        &ItemDialogs::ItemSupply>{};

}  // namespace Ostra
