#include "hotscript/ScreenParams.h"

#include "values/Type.h"

namespace Ostra::HotScript::UI::Param {

const DescribedEnum<ShopType> kShopType = {
    {"Item", ShopType::Item},
    {"Mystety", ShopType::Mystety},
    {"Honor", ShopType::Honor},
    {"Resource", ShopType::Resource},
};

const Described<Dialog_MasteryUpgradeParam> kDialog_MasteryUpgradeParam = {
    {"TargetParamClassName", &Dialog_MasteryUpgradeParam::TargetParamClassName},
    {"HeroID", &Dialog_MasteryUpgradeParam::HeroID},
    {"MasteryListID", &Dialog_MasteryUpgradeParam::MasteryListID},
};

const Described<Dialog_MessageUseParam> kDialog_MessageUseParam = {
    {"TargetParamClassName", &Dialog_MessageUseParam::TargetParamClassName},
    {"tipsLanguage", &Dialog_MessageUseParam::tipsLanguage},
    {"tokListId", &Dialog_MessageUseParam::tokListId},
};

const Described<Dialog_NoticeParam> kDialog_NoticeParam = {
    {"TargetParamClassName", &Dialog_NoticeParam::TargetParamClassName},
    {"Json", &Dialog_NoticeParam::Json},
};

const Described<Panel_AltarParam> kPanel_AltarParam = {
    {"TargetParamClassName", &Panel_AltarParam::TargetParamClassName},
    {"Page", &Panel_AltarParam::Page},
    {"ListID", &Panel_AltarParam::ListID},
};

const Described<Panel_ConversationParam> kPanel_ConversationParam = {
    {"TargetParamClassName", &Panel_ConversationParam::TargetParamClassName},
    {"GroupID", &Panel_ConversationParam::GroupID},
    {"OnFinished", &Panel_ConversationParam::OnFinished},
};

const Described<Panel_FeatParam> kPanel_FeatParam = {
    {"TargetParamClassName", &Panel_FeatParam::TargetParamClassName},
    {"Page", &Panel_FeatParam::Page},
};

const Described<Panel_NormalShopParam> kPanel_NormalShopParam = {
    {"TargetParamClassName", &Panel_NormalShopParam::TargetParamClassName},
    {"ShopType", &Panel_NormalShopParam::ShopType},
    {"OpenStyle", &Panel_NormalShopParam::OpenStyle},
};

const Described<Panel_PreludeScriptParam> kPanel_PreludeScriptParam = {
    {"TargetParamClassName", &Panel_PreludeScriptParam::TargetParamClassName},
    {"ShowType", &Panel_PreludeScriptParam::ShowType},
    {"BgName", &Panel_PreludeScriptParam::BgName},
    {"PreludeText", &Panel_PreludeScriptParam::PreludeText},
    {"Mp4Name", &Panel_PreludeScriptParam::Mp4Name},
};

const Described<Panel_ShopParam> kPanel_ShopParam = {
    {"TargetParamClassName", &Panel_ShopParam::TargetParamClassName},
    {"Page", &Panel_ShopParam::Page},
    {"ListID", &Panel_ShopParam::ListID},
    {"ContinueType", &Panel_ShopParam::ContinueType},
};

const Described<Panel_WorldMapParam> kPanel_WorldMapParam = {
    {"TargetParamClassName", &Panel_WorldMapParam::TargetParamClassName},
    {"ShowType", &Panel_WorldMapParam::ShowType},
    {"UnlockMissionListID", &Panel_WorldMapParam::UnlockMissionListID},
    {"MoveToMissionListID", &Panel_WorldMapParam::MoveToMissionListID},
    {"IsClick", &Panel_WorldMapParam::IsClick},
};

}  // namespace Ostra::HotScript::UI::Param
