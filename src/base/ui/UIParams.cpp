#include "ui/UIParams.h"

#include "values/Type.h"

namespace Ostra::HotScript::UI::Param {

const DescribedEnum<Dialog_MessageUIParam::DialogTypeEnum> kDialogTypes = {
    {"Alert", Dialog_MessageUIParam::DialogTypeEnum::Alert},
    {"Confirm", Dialog_MessageUIParam::DialogTypeEnum::Confirm},
};

const Described<Dialog_MessageUIParam> kDialog_MessageUIParam = {
    {"TargetParamClassName", &Dialog_MessageUIParam::TargetParamClassName},
    {"DialogType", &Dialog_MessageUIParam::DialogType},
    {"Title", &Dialog_MessageUIParam::Title},
    {"Context", &Dialog_MessageUIParam::Context},
    {"ContentTextAnchor", &Dialog_MessageUIParam::ContentTextAnchor},
    {"ButtonTextOK", &Dialog_MessageUIParam::ButtonTextOK},
    {"ButtonTextCancel", &Dialog_MessageUIParam::ButtonTextCancel},
    {"IsCloseOnClickConfirm", &Dialog_MessageUIParam::IsCloseOnClickConfirm},
    {"IsBeAgainst", &Dialog_MessageUIParam::IsBeAgainst},
    {"SpaceSecond", &Dialog_MessageUIParam::SpaceSecond},
    {"OnRefreshByTime", &Dialog_MessageUIParam::OnRefreshByTime},
    {"OnClickOK", &Dialog_MessageUIParam::OnClickOK},
    {"OnClickConfirm", &Dialog_MessageUIParam::OnClickConfirm},
};

const Described<Dialog_MessageUI_01Param> kDialog_MessageUI_01Param = {
    {"TargetParamClassName", &Dialog_MessageUI_01Param::TargetParamClassName},
    {"Title", &Dialog_MessageUI_01Param::Title},
    {"Context", &Dialog_MessageUI_01Param::Context},
    {"ContentTextAnchor", &Dialog_MessageUI_01Param::ContentTextAnchor},
    {"ButtonTextOK", &Dialog_MessageUI_01Param::ButtonTextOK},
    {"ButtonTextCancel", &Dialog_MessageUI_01Param::ButtonTextCancel},
    {"OnClickOK", &Dialog_MessageUI_01Param::OnClickOK},
    {"OnClickConfirm", &Dialog_MessageUI_01Param::OnClickConfirm},
};

const Described<Panel_DriftMessageParam> kPanel_DriftMessageParam = {
    {"TargetParamClassName", &Panel_DriftMessageParam::TargetParamClassName},
    {"Context", &Panel_DriftMessageParam::Context}};

const Described<Dialog_CombatPowerChangeParam> kDialog_CombatPowerChangeParam = {
    {"TargetParamClassName", &Dialog_CombatPowerChangeParam::TargetParamClassName},
    {"ShowType", &Dialog_CombatPowerChangeParam::ShowType},
    {"OldCombatPower", &Dialog_CombatPowerChangeParam::OldCombatPower},
    {"NewCombatPower", &Dialog_CombatPowerChangeParam::NewCombatPower},
};

}  // namespace Ostra::HotScript::UI::Param
