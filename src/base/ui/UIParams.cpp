#include "ui/UIParams.h"

#include "reflection/Type.h"

namespace Ostra::HotScript::UI::Param {

const EnumTable<Dialog_MessageUIParam::DialogTypeEnum> kDialogTypes =
    Members<Dialog_MessageUIParam::DialogTypeEnum::Alert, Dialog_MessageUIParam::DialogTypeEnum::Confirm>{};

const MemberTable<Dialog_MessageUIParam> kDialog_MessageUIParam = Members<&Dialog_MessageUIParam::TargetParamClassName,
    &Dialog_MessageUIParam::DialogType, &Dialog_MessageUIParam::Title, &Dialog_MessageUIParam::Context,
    &Dialog_MessageUIParam::ContentTextAnchor, &Dialog_MessageUIParam::ButtonTextOK,
    &Dialog_MessageUIParam::ButtonTextCancel, &Dialog_MessageUIParam::IsCloseOnClickConfirm,
    &Dialog_MessageUIParam::IsBeAgainst, &Dialog_MessageUIParam::SpaceSecond, &Dialog_MessageUIParam::OnRefreshByTime,
    &Dialog_MessageUIParam::OnClickOK, &Dialog_MessageUIParam::OnClickConfirm>{};

const MemberTable<Dialog_MessageUI_01Param> kDialog_MessageUI_01Param =
    Members<&Dialog_MessageUI_01Param::TargetParamClassName, &Dialog_MessageUI_01Param::Title,
        &Dialog_MessageUI_01Param::Context, &Dialog_MessageUI_01Param::ContentTextAnchor,
        &Dialog_MessageUI_01Param::ButtonTextOK, &Dialog_MessageUI_01Param::ButtonTextCancel,
        &Dialog_MessageUI_01Param::OnClickOK, &Dialog_MessageUI_01Param::OnClickConfirm>{};

const MemberTable<Panel_DriftMessageParam> kPanel_DriftMessageParam =
    Members<&Panel_DriftMessageParam::TargetParamClassName, &Panel_DriftMessageParam::Context>{};

const MemberTable<Dialog_CombatPowerChangeParam> kDialog_CombatPowerChangeParam =
    Members<&Dialog_CombatPowerChangeParam::TargetParamClassName, &Dialog_CombatPowerChangeParam::ShowType,
        &Dialog_CombatPowerChangeParam::OldCombatPower, &Dialog_CombatPowerChangeParam::NewCombatPower>{};

}  // namespace Ostra::HotScript::UI::Param
