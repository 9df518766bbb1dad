#include "buildings/CityScreenParams.h"

#include "values/Type.h"

namespace Ostra::HotScript::UI::Param {

const Described<Dialog_GateRepairParam> kDialog_GateRepairParam = {
    {"TargetParamClassName", &Dialog_GateRepairParam::TargetParamClassName},
    {"BuildData", &Dialog_GateRepairParam::BuildData},
    {"ItemIndex", &Dialog_GateRepairParam::ItemIndex},
};

const Described<Dialog_ObstaclesRemoveParam> kDialog_ObstaclesRemoveParam = {
    {"TargetParamClassName", &Dialog_ObstaclesRemoveParam::TargetParamClassName},
    {"Title", &Dialog_ObstaclesRemoveParam::Title},
    {"Context", &Dialog_ObstaclesRemoveParam::Context},
    {"CostList", &Dialog_ObstaclesRemoveParam::CostList},
    {"HarvestList", &Dialog_ObstaclesRemoveParam::HarvestList},
    {"OnClickOK", &Dialog_ObstaclesRemoveParam::OnClickOK},
    {"ForceState", &Dialog_ObstaclesRemoveParam::ForceState},
};

const Described<Dialog_IconMessageUIParam> kDialog_IconMessageUIParam = {
    {"TargetParamClassName", &Dialog_IconMessageUIParam::TargetParamClassName},
    {"DialogType", &Dialog_IconMessageUIParam::DialogType},
    {"Title", &Dialog_IconMessageUIParam::Title},
    {"Context", &Dialog_IconMessageUIParam::Context},
    {"ContextEX", &Dialog_IconMessageUIParam::ContextEX},
    {"IconInfoList", &Dialog_IconMessageUIParam::IconInfoList},
    {"CostInfoList", &Dialog_IconMessageUIParam::CostInfoList},
    {"ButtonTextOK", &Dialog_IconMessageUIParam::ButtonTextOK},
    {"OnClickOK", &Dialog_IconMessageUIParam::OnClickOK},
    {"OnRefreshCallBack", &Dialog_IconMessageUIParam::OnRefreshCallBack},
    {"ForceState", &Dialog_IconMessageUIParam::ForceState},
};

const Described<Dialog_HeroDetailInfoUIParam> kDialog_HeroDetailInfoUIParam = {
    {"TargetParamClassName", &Dialog_HeroDetailInfoUIParam::TargetParamClassName},
    {"HeroGUID", &Dialog_HeroDetailInfoUIParam::HeroGUID},
    {"HeroData", &Dialog_HeroDetailInfoUIParam::HeroData},
    {"LineType", &Dialog_HeroDetailInfoUIParam::LineType},
    {"sortedList", &Dialog_HeroDetailInfoUIParam::sortedList},
    {"CurIndex", &Dialog_HeroDetailInfoUIParam::CurIndex},
    {"ShowChangeBtn", &Dialog_HeroDetailInfoUIParam::ShowChangeBtn},
    {"isNotMyData", &Dialog_HeroDetailInfoUIParam::isNotMyData},
    {"ShowLinedownBtn", &Dialog_HeroDetailInfoUIParam::ShowLinedownBtn},
    {"RightBottomIndex", &Dialog_HeroDetailInfoUIParam::RightBottomIndex},
};

}  // namespace Ostra::HotScript::UI::Param
