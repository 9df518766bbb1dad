#include "hotscript/HotScriptClassMapping.h"

#include "hotscript/HotScriptManager.h"
#include "hotscript/ManagerProxies.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "hotscript/proxies/IHotScriptExploreMessageHandle.h"
#include "hotscript/proxies/IHotScriptGameDataManager.h"
#include "hotscript/proxies/IHotScriptGiftData.h"
#include "hotscript/proxies/IHotScriptHeroDrinkData.h"
#include "hotscript/proxies/IHotScriptMilestoneData.h"
#include "hotscript/proxies/IHotScriptMonthCardModel.h"
#include "hotscript/proxies/IHotScriptNoticeData.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"
#include "hotscript/proxies/IHotScriptPanel_Shop.h"
#include "hotscript/proxies/IHotScriptPlayerArmorData.h"
#include "hotscript/proxies/IHotScriptPlayerExploreData.h"
#include "hotscript/proxies/IHotScriptPlayerFeatData.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "hotscript/proxies/IHotScriptPlayerScepterGemData.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "hotscript/proxies/IHotScriptPlayerTitleData.h"
#include "hotscript/proxies/IHotScriptPlayerUserData.h"
#include "hotscript/proxies/IHotScriptServerMessageManager.h"
#include "hotscript/proxies/IHotScriptShenqiData.h"
#include "hotscript/proxies/IHotScriptTotalPayRechargeData.h"
#include "hotscript/proxies/IHotScriptUICtrlManager.h"
#include "hotscript/proxies/IHotScriptUIManager.h"
#include "hotscript/proxies/IHotScriptZivozideThreeArmyData.h"
#include "tables/vipPrivilegeTableItem.h"

namespace Ostra {

namespace {

enum class StageStatusType : int32_t { Lock = 1, CanAttack, Pass, PassAndNotAgain };

// All HotSingleton objects, in the order in which they are defined below.
std::vector<const ScriptSingletonProxyBase*>& singletons() {
  static std::vector<const ScriptSingletonProxyBase*> all;
  return all;
}

// Calls a static method of the module. Without a module returns the default value of T.
template <class T = void, class... A>
T callStatic(std::string_view className, std::string_view method, const A&... arguments) {
  const std::shared_ptr<ScriptDomain>& domain = HotScriptManager::Instance().appdomain();
  if (!domain) return T();
  const std::array<Value, sizeof...(A)> values = {Value(arguments)...};
  const Value answer = domain->invoke(className, method, {}, values);
  if constexpr (!std::is_void_v<T>) {
    T result{};
    TypeConverter<T>::fromValue(answer, result);
    return result;
  }
}

// Reads a number from the single object of a class, either from a field or from a method without parameters.
int32_t readInstance(std::string_view className, bool isField, const char* member) {
  const std::shared_ptr<ScriptDomain>& domain = HotScriptManager::Instance().appdomain();
  if (!domain) return 0;
  HotObject instance;
  TypeConverter<HotObject>::fromValue(domain->type(className).get("Instance"), instance);
  const HotProxy proxy(instance);
  return isField ? ScriptObjectProperty<int32_t>(&proxy, member)() : ScriptObjectMethod<int32_t()>(&proxy, member)();
}

constexpr const char* kMission = "HotScript.GameModule.Mission.Helper";
constexpr const char* kConfiguration = "HotScript.Helper.ConfigDictionaryHelper";

}  // namespace

ScriptSingletonProxyBase::ScriptSingletonProxyBase(const char* className) : className_(className) {
  singletons().push_back(this);
}

HotObject ScriptSingletonProxyBase::instance(ScriptDomain& domain) const {
  const HotObject type = domain.type(className_);
  const Value instance = type ? type.get("Instance") : Value();
  if (instance && !instance.is<std::shared_ptr<HotObject>>()) throw Error("{}.Instance isn't an object", className_);
  return instance ? instance.held<HotObject>() : HotObject();
}

void HotScriptClassMapping::Init(ScriptDomain& domain) {
  for (const ScriptSingletonProxyBase* each : singletons()) each->fill(domain);
  *ExcelData::configManager = ConfigManager.get();
}

void HotScriptClassMapping::clear() {
  for (const ScriptSingletonProxyBase* each : singletons()) each->clear();
  *ExcelData::configManager = nullptr;
}

bool HotScriptClassMapping::HotScript_GameModule_Mission_Helper_GetStageStatusType(
    const std::string& missionListID, const std::string& stageListID) {
  return callStatic<StageStatusType>(kMission, "GetStageStatusType", missionListID, stageListID) ==
         StageStatusType::Pass;
}

bool HotScriptClassMapping::HotScript_GameModule_Mission_Helper_IsOccupied(const std::string& listID) {
  return callStatic<bool>(kMission, "IsOccupiedByListID", listID);
}

int32_t HotScriptClassMapping::HotScript_GameModule_Expedition_UI_Dialog_Expedition_Dialog_ExpeditionCtrl_GetNowPass() {
  return readInstance(
      "HotScript.GameModule.Expedition.UI.Dialog_Expedition.Dialog_ExpeditionCtrl", false, "GetNowPass");
}

void HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_Clear() { callStatic(kConfiguration, "Clear"); }

int32_t HotScriptClassMapping::HotScript_GameModule_UserHaojiao_Data_UserHaojiaoData_get_Star() {
  return readInstance("HotScript.GameModule.UserHaojiao.Data.UserHaojiaoData", true, "Star");
}

bool HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_IsMustHave(const std::string& heroListID) {
  return callStatic<bool>(kConfiguration, "IsMustHave", heroListID);
}

std::shared_ptr<vipPrivilegeTableItem>
HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_GetVipJurisdictionListID(
    const std::string& type, int32_t level) {
  return callStatic<std::shared_ptr<vipPrivilegeTableItem>>(kConfiguration, "GetVipJurisdictionListID", type, level);
}

template <class T>
using ModuleSingleton = const HotSingleton<T>;
using Mapping = HotScriptClassMapping;

ModuleSingleton<IHotScriptServerMessageManager> Mapping::ServerMessageManager(
    "HotScript.ServerMessage.ServerMessageManager");
ModuleSingleton<IHotScriptUIManager> Mapping::UIManager("HotScript.HotScriptUI.HotScriptUIManager");
ModuleSingleton<IHotScriptUICtrlManager> Mapping::UICtrlManager("HotScript.HotScriptUI.HotScriptUICtrlManager");
ModuleSingleton<ScriptModuleTables> Mapping::ConfigManager("HotScript.ConfigManager");
ModuleSingleton<IHotScriptPlayerGuideManager> Mapping::PlayerGuideManager(
    "HotScript.GameModule.PlayerGuide.PlayerGuideManager");
ModuleSingleton<IHotScriptGameDataManager> Mapping::GameDataManager("HotScript.GameData.GameDataManager");
ModuleSingleton<IHotScriptNoticeData> Mapping::NoticeData("HotScript.GameModule.Notice.Data.NoticeData");
ModuleSingleton<IHotScriptMonthCardModel> Mapping::MonthCardModel(
    "HotScript.GameModule.MonthCard.Data.HotMonthCardModel");
ModuleSingleton<IHotScriptTotalPayRechargeData> Mapping::TotalPayRecharge(
    "HotScript.GameModule.TotalRechargePay.Data.TempData");
ModuleSingleton<IHotScriptPanel_SetNameCtrl> Mapping::Panel_SetNameCtrl(
    "HotScript.GameModule.SetName.UI.Panel_SetNameCtrl");
ModuleSingleton<IHotScriptZivozideThreeArmyData> Mapping::ZivozideThreeArmyData(
    "HotScript.GameModule.ZivozideThreeArmy.Data.ZivozideThreeArmyData");
ModuleSingleton<IHotScriptPlayerUserData> Mapping::PlayerUserData("HotScript.GameModule.Login.Data.PlayerUserData");
ModuleSingleton<IHotScriptGiftData> Mapping::GiftData("HotScript.GameModule.Gift.Data.GiftData");
ModuleSingleton<IHotScriptClanData> Mapping::ClanData("HotScript.GameModule.Clan.Data.ClanData");
ModuleSingleton<IHotScriptPlayerFeatData> Mapping::PlayerFeatData("HotScript.GameModule.Feat.Data.PlayerFeatData");
ModuleSingleton<IHotScriptExploreMessageHandle> Mapping::ExploreMessageHandle(
    "HotScript.GameModule.Explorer.ServerMessage.ExploreMessageHandle");
ModuleSingleton<IHotScriptPlayerExploreData> Mapping::PlayerExploreData(
    "HotScript.GameModule.Explorer.Data.PlayerExploreData");
ModuleSingleton<IHotScriptPanel_Shop> Mapping::Panel_ShopScript(
    "HotScript.GameModule.Shop.UI.Panel_Shop.TempPanelShop");
ModuleSingleton<IHotScriptPlayerSpoilData> Mapping::PlayerSpoilData("HotScript.GameModule.Spoil.Data.TempSpoilData");
ModuleSingleton<IHotScriptShenqiData> Mapping::ShenqiData("HotScript.GameModule.Shenqi.Data.ShenqiData");
ModuleSingleton<IHotScriptPlayerScepterGemData> Mapping::PlayerScepterGemData(
    "HotScript.GameModule.Scepter.Data.PlayerScepterGemData");
ModuleSingleton<IHotScriptPlayerArmorData> Mapping::PlayerArmorData(
    "HotScript.GameModule.UserArmor.Data.PlayerArmorData");
ModuleSingleton<IHotScriptHeroDrinkData> Mapping::HeroDrinkData("HotScript.GameModule.Recruit.Data.HeroDrinkData");
ModuleSingleton<IHotScriptPlayerTitleData> Mapping::PlayerTitleData(
    "HotScript.GameModule.PlayerInfo.Data.PlayerTitleData");
ModuleSingleton<IHotScriptMilestoneData> Mapping::MilestoneData("HotScript.GameModule.Milestone.Data.MilestoneData");

// Functions that scripts can call. The module can also replace the object that stores the spoils.
const MemberTable<Mapping> kHotScriptClassMapping = {
    {"PlayerSpoilData", +[] { return Mapping::PlayerSpoilData ? Mapping::PlayerSpoilData->instance() : HotObject(); }},
    {"PlayerSpoilData",
        +[](HotObject spoils) {
          Mapping::PlayerSpoilData = spoils ? std::make_shared<IHotScriptPlayerSpoilData>(spoils) : nullptr;
        }},
    Members<&Mapping::HotScript_GameModule_Mission_Helper_GetStageStatusType,
        &Mapping::HotScript_GameModule_Mission_Helper_IsOccupied,
        &Mapping::HotScript_GameModule_Expedition_UI_Dialog_Expedition_Dialog_ExpeditionCtrl_GetNowPass>{},
};

}  // namespace Ostra
