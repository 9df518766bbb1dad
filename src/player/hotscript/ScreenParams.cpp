#include "hotscript/ScreenParams.h"

#include "reflection/Type.h"

namespace Ostra::HotScript::UI::Param {

const EnumTable<ShopType> kShopType = Members<ShopType::Item, ShopType::Mystety, ShopType::Honor, ShopType::Resource>{};

const MemberTable<Dialog_MasteryUpgradeParam> kDialog_MasteryUpgradeParam =
    Members<&Dialog_MasteryUpgradeParam::TargetParamClassName, &Dialog_MasteryUpgradeParam::HeroID,
        &Dialog_MasteryUpgradeParam::MasteryListID>{};

const MemberTable<Dialog_MessageUseParam> kDialog_MessageUseParam =
    Members<&Dialog_MessageUseParam::TargetParamClassName, &Dialog_MessageUseParam::tipsLanguage,
        &Dialog_MessageUseParam::tokListId>{};

const MemberTable<Dialog_NoticeParam> kDialog_NoticeParam =
    Members<&Dialog_NoticeParam::TargetParamClassName, &Dialog_NoticeParam::Json>{};

const MemberTable<Panel_AltarParam> kPanel_AltarParam =
    Members<&Panel_AltarParam::TargetParamClassName, &Panel_AltarParam::Page, &Panel_AltarParam::ListID>{};

const MemberTable<Panel_ConversationParam> kPanel_ConversationParam =
    Members<&Panel_ConversationParam::TargetParamClassName, &Panel_ConversationParam::GroupID,
        &Panel_ConversationParam::OnFinished>{};

const MemberTable<Panel_FeatParam> kPanel_FeatParam =
    Members<&Panel_FeatParam::TargetParamClassName, &Panel_FeatParam::Page>{};

const MemberTable<Panel_NormalShopParam> kPanel_NormalShopParam = Members<&Panel_NormalShopParam::TargetParamClassName,
    &Panel_NormalShopParam::ShopType, &Panel_NormalShopParam::OpenStyle>{};

const MemberTable<Panel_PreludeScriptParam> kPanel_PreludeScriptParam =
    Members<&Panel_PreludeScriptParam::TargetParamClassName, &Panel_PreludeScriptParam::ShowType,
        &Panel_PreludeScriptParam::BgName, &Panel_PreludeScriptParam::PreludeText,
        &Panel_PreludeScriptParam::Mp4Name>{};

const MemberTable<Panel_ShopParam> kPanel_ShopParam = Members<&Panel_ShopParam::TargetParamClassName,
    &Panel_ShopParam::Page, &Panel_ShopParam::ListID, &Panel_ShopParam::ContinueType>{};

const EnumTable<Panel_WorldMapParam::WorldMapShowType> kWorldMapShowType =
    Members<Panel_WorldMapParam::WorldMapShowType::PVE>{};
const MemberTable<Panel_WorldMapParam> kPanel_WorldMapParam = Members<&Panel_WorldMapParam::TargetParamClassName,
    &Panel_WorldMapParam::ShowType, &Panel_WorldMapParam::UnlockMissionListID,
    &Panel_WorldMapParam::MoveToMissionListID, &Panel_WorldMapParam::IsClick>{};

}  // namespace Ostra::HotScript::UI::Param
