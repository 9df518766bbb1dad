#include "buildings/CityScreenParams.h"

#include "reflection/Type.h"

namespace Ostra::HotScript::UI::Param {

const MemberTable<Dialog_GateRepairParam> kDialog_GateRepairParam =
    Members<&Dialog_GateRepairParam::TargetParamClassName, &Dialog_GateRepairParam::BuildData,
        &Dialog_GateRepairParam::ItemIndex>{};

const MemberTable<Dialog_ObstaclesRemoveParam> kDialog_ObstaclesRemoveParam =
    Members<&Dialog_ObstaclesRemoveParam::TargetParamClassName, &Dialog_ObstaclesRemoveParam::Title,
        &Dialog_ObstaclesRemoveParam::Context, &Dialog_ObstaclesRemoveParam::CostList,
        &Dialog_ObstaclesRemoveParam::HarvestList, &Dialog_ObstaclesRemoveParam::OnClickOK,
        &Dialog_ObstaclesRemoveParam::ForceState, &Dialog_ObstaclesRemoveParam::Missing>{};

const MemberTable<Dialog_IconMessageUIParam> kDialog_IconMessageUIParam =
    Members<&Dialog_IconMessageUIParam::TargetParamClassName, &Dialog_IconMessageUIParam::DialogType,
        &Dialog_IconMessageUIParam::Title, &Dialog_IconMessageUIParam::Context, &Dialog_IconMessageUIParam::ContextEX,
        &Dialog_IconMessageUIParam::IconInfoList, &Dialog_IconMessageUIParam::CostInfoList,
        &Dialog_IconMessageUIParam::ButtonTextOK, &Dialog_IconMessageUIParam::OnClickOK,
        &Dialog_IconMessageUIParam::OnRefreshCallBack, &Dialog_IconMessageUIParam::ForceState>{};

const MemberTable<Dialog_HeroFateInfoParam> kDialog_HeroFateInfoParam =
    Members<&Dialog_HeroFateInfoParam::TargetParamClassName, &Dialog_HeroFateInfoParam::HeroData,
        &Dialog_HeroFateInfoParam::NoMyData, &Dialog_HeroFateInfoParam::LineType>{};

const MemberTable<Dialog_HeroDetailInfoUIParam> kDialog_HeroDetailInfoUIParam =
    Members<&Dialog_HeroDetailInfoUIParam::TargetParamClassName, &Dialog_HeroDetailInfoUIParam::HeroGUID,
        &Dialog_HeroDetailInfoUIParam::HeroData, &Dialog_HeroDetailInfoUIParam::LineType,
        &Dialog_HeroDetailInfoUIParam::sortedList, &Dialog_HeroDetailInfoUIParam::CurIndex,
        &Dialog_HeroDetailInfoUIParam::ShowChangeBtn, &Dialog_HeroDetailInfoUIParam::isNotMyData,
        &Dialog_HeroDetailInfoUIParam::ShowLinedownBtn, &Dialog_HeroDetailInfoUIParam::RightBottomIndex>{};

}  // namespace Ostra::HotScript::UI::Param
