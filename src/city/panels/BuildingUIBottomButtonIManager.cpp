#include "panels/BuildingUIBottomButtonIManager.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "core/Reflection.h"
#include "heroes/HeroData.h"
#include "heroes/LineupServerMessage.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "scenes/GameSceneManager.h"
#include "state/UnlockFunctionHelper.h"
#include "town/BuildingBuffCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/BuildingRemoval.h"
#include "town/BuildingWorkManager.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "world/Global.h"

namespace Ostra {

using namespace HotScript::UI::Param;

namespace {

using Building = Ref<BuildingInfo>;

BuildingBuilder& builder() { return *BuildingBuilder::Instance(); }

template <class Param>
Value boxed(Param param = {}) {
  return TypeConverter<std::shared_ptr<Param>>::toValue(std::make_shared<Param>(std::move(param)));
}

// Parameters for the screens that the buttons of a building's menu open.
ValueList noParameters(const Building&) { return {}; }
ValueList buildingRecord(const Building& info) {
  return {TypeConverter<std::shared_ptr<BuildingData>>::toValue(info->data)};
}
ValueList firstPage(const Building&) { return {0}; }
ValueList altarParameters(const Building&) { return {boxed<Panel_AltarParam>()}; }
ValueList shopParameters(const Building&) { return {boxed<Panel_NormalShopParam>()}; }
ValueList replacementParameters(const Building& info) { return {boxed<Panel_ShopParam>(), 3, info}; }
ValueList repairParameters(const Building& info) { return {boxed(Dialog_GateRepairParam{.BuildData = info->data})}; }

void showDetails(const Building& info) {
  if (!info->data->AssocHeroData) return void(screens().Show("Dialog_BuildingInfoUI", buildingRecord(info)));
  screens().Show("Dialog_HeroDetailInfoUI",
      boxed(Dialog_HeroDetailInfoUIParam{.HeroData = info->data->AssocHeroData, .LineType = BattleLineupType::Defend}));
}

Global<Subscription> nextOpening;  // waits until a screen is open

// Opens the shop. As soon as any screen is open, which normally is the shop itself, reports the shop's category.
template <ShopType kKind>
void showSpecialShop(const Building&) {
  constexpr const char* kShop = "Panel_SpecialShop";
  screens().Show(kShop, boxed(Panel_NormalShopParam{.ShopType = kKind}));
  *nextOpening = screens().OnShowUIFinished.add([](const std::string&) {
    const Subscription last = std::move(*nextOpening);
    if (const Ref<KvLib::BaseWidget> shop = screens().Get(kShop)) shop->SetUIStatus(EnumHelper::GetName(kKind));
  });
}

void enterClan(const Building&) {
  const auto& clan = HotScriptClassMapping::ClanData;
  if (clan && clan->IsHaveClan())
    KvLib::GameSceneManager::Instance().LoadHotScene("HotScript.GameScene.Clan.ClanScene");
  else
    screens().Show("Dialog_Kingdom");
}

void removeDefender(const Building& info) {
  const std::shared_ptr<HeroData> hero = info->data->AssocHeroData;
  if (!hero) return;
  if (!GameConfigManager::IsGameEditor())
    LineupServerMessage::Instance().SendC2S_Hanger_Remove_Lineup(BattleLineupType::Defend, hero->GUID);
  city().RemoveHero(hero->GUID);
  BuildingObjects::RemoveBuilding(info->GUID);
  destroy(&info->object());
}

struct Action {
  const char* name;
  // Opened if `run` isn't set. If the client doesn't have this screen, the button is hidden.
  const char* screen = nullptr;
  ValueList (*params)(const Building&) = &noParameters;
  void (*run)(const Building&) = nullptr;  // if set, called instead of opening the screen
  const char* function = nullptr;  // function that must be unlocked; otherwise the player is told how to unlock it
};

const Action kActions[] = {
    {.name = "xiangqing", .run = &showDetails},
    {"shengji", "Dialog_BuildingUpgrade", &buildingRecord},
    {"zhaomu", "Panel_RecruitUI"},
    {.name = "xianji", .screen = "Panel_Altar", .params = &altarParameters, .function = "Build_xianji"},
    {"wujiangliebiao", "Dialog_HeroListUI", &firstPage},
    {"zhanlipin", "Panel_Spoil"},
    {"zhengbing", "Panel_Draft"},
    {.name = "jinhua", .screen = "Panel_SoldierEvolution", .function = "Build_unit_jinhua"},
    {.name = "jinru",
        .screen = "Panel_Arena",
        .run = [](const Building&) { PlayerScene::ChangeToBattleScene(BattleModeType::Arena); }},
    {"zhanfa", "Dialog_BattleSkillUI", &firstPage},
    {"zhizao", "Panel_WorkShop"},
    {.name = "juntuanjiemian", .screen = "Dialog_Kingdom", .run = &enterClan, .function = "Button_clan"},
    {.name = "tansuo", .screen = "Dialog_SearchEnemy", .function = "Button_lueduo"},
    {.name = "shouqujinbi", .run = [](const Building& info) { info->CollectResource(); }},
    {.name = "shouquxiaomai", .run = [](const Building& info) { info->CollectResource(); }},
    {.name = "jiasushengchan", .run = &BuildingBuffCtrl::AddSpeedUpBuff},
    {.name = "fangyutisheng", .run = &BuildingBuffCtrl::AddAttriBuff},
    {"gaizao", "Dialog_BuildingTransform", &buildingRecord},
    {"shangdian", "Panel_NormalShop", &shopParameters},
    {.name = "shenmishangdian",
        .screen = "Panel_SpecialShop",
        .run = &showSpecialShop<ShopType::Mystety>,
        .function = "Build_shenmishangdian"},
    {.name = "rongyushangdian",
        .screen = "Panel_SpecialShop",
        .run = &showSpecialShop<ShopType::Honor>,
        .function = "Build_rongyushangdian"},
    {.name = "xiuxi", .run = &removeDefender},
    {.name = "xiufu", .run = [](const Building& info) { BuildingRemoval::StartRepairGateRuin(info); }},
    {.name = "yichu", .run = [](const Building& info) { BuildingRemoval::StartRemoveBuild(info); }},
    {.name = "chushou", .run = [](const Building& info) { BuildingRemoval::StartSellDecorate(info); }},
    {.name = "jiasujianzao", .run = [](const Building& info) { BuildingWorkManager::OnClickQuickFinishButton(info); }},
    {.name = "freejiasujianzao",
        .run = [](const Building& info) { BuildingWorkManager::OnClickQuickFinishButton(info); }},
    {.name = "quxiao", .run = [](const Building& info) { BuildingWorkManager::OnClickStopBuildButton(info); }},
    {"shibingliebiao", "Dialog_SoldierListUI"},
    {"huanjiang", "Panel_Shop", &replacementParameters},
    {"jiasuxiufu", "Dialog_GateRepair", &repairParameters},
    {.name = "shouhui", .run = [](const Building& info) { builder().StartPullBackBuilding(info); }},
    {.name = "ronglu", .screen = "Dialog_Smelter", .function = "Build_Ronglu"},
    {"shenqi", "Dialog_ShenqiInfo"},
    {"legion", "Panel_LegionList", &firstPage},
};

}  // namespace

bool BuildingUIBottomButtonIManager::IsThere(const std::string& name) {
  const auto action = std::ranges::find(kActions, name, &Action::name);
  return action != std::end(kActions) &&
         (!action->screen || UIIDAttributeManager::Instance().IsDeclared(action->screen));
}

void BuildingUIBottomButtonIManager::OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info) {
  if (!BuildingBuilder::Instance()) return;
  builder().ShowBuildUI(false);
  if (!info || info->GUID == 0) return;
  builder().DoBuilding(false);
  const auto action = std::ranges::find(kActions, name, &Action::name);
  if (action == std::end(kActions)) return;
  if (action->function && !UnlockFunctionHelper::IsUnlock(action->function, true)) return;
  if (action->run) return action->run(info);
  screens().Show(action->screen, action->params(info));
}

}  // namespace Ostra
