#pragma once

#include <memory>
#include <string>

#include "interpreter/ScriptDomain.h"
#include "world/Global.h"

namespace Ostra {

class IHotScriptClanData;
class IHotScriptExploreMessageHandle;
class IHotScriptGameDataManager;
class IHotScriptGiftData;
class IHotScriptHeroDrinkData;
class IHotScriptMilestoneData;
class IHotScriptMonthCardModel;
class IHotScriptNoticeData;
class IHotScriptPanel_SetNameCtrl;
class IHotScriptPanel_Shop;
class IHotScriptPlayerArmorData;
class IHotScriptPlayerExploreData;
class IHotScriptPlayerFeatData;
class IHotScriptPlayerGuideManager;
class IHotScriptPlayerScepterGemData;
class IHotScriptPlayerSpoilData;
class IHotScriptPlayerTitleData;
class IHotScriptPlayerUserData;
class IHotScriptServerMessageManager;
class IHotScriptShenqiData;
class IHotScriptTotalPayRechargeData;
class IHotScriptUICtrlManager;
class IHotScriptUIManager;
class IHotScriptZivozideThreeArmyData;
class ScriptModuleTables;
struct vipPrivilegeTableItem;

// The part of HotSingleton that doesn't depend on the proxy's type.
class ScriptSingletonProxyBase {
public:
  virtual void fill(ScriptDomain& domain) const = 0;
  virtual void clear() const = 0;

protected:
  explicit ScriptSingletonProxyBase(const char* className);
  HotObject instance(ScriptDomain& domain) const;  // reads the field `Instance` of the class

private:
  const char* const className_;
};

// Holds the single object of a class of the script module. The object is null before the module is loaded, and if the
// module doesn't have the class. T is the proxy class.
template <class T>
class HotSingleton : public ScriptSingletonProxyBase {
public:
  explicit HotSingleton(const char* className) : ScriptSingletonProxyBase(className) {}

  T* operator->() const {
    if (!*proxy_) throw Error("The script module has no {}", readableTypeName(typeid(T)));
    return proxy_->get();
  }
  explicit operator bool() const { return *proxy_ != nullptr; }
  const std::shared_ptr<T>& get() const { return *proxy_; }
  // Replaces the object. Scripts can do this for PlayerSpoilData.
  void operator=(std::shared_ptr<T> instance) const { *proxy_ = std::move(instance); }

  void fill(ScriptDomain& domain) const override {
    const HotObject found = instance(domain);
    *proxy_ = found ? std::make_shared<T>(found) : nullptr;
  }
  void clear() const override { *proxy_ = nullptr; }

private:
  Global<std::shared_ptr<T>> proxy_;
};

// The objects and functions of the script module that the client uses. The members of the objects are declared in
// proxies/, those of ConfigManager in ManagerProxies.h. Example:
//
//   if (HotScriptClassMapping::ClanData->IsHaveClan()) ...
//
// The objects of a module that was unloaded stay until the next module is loaded.
class HotScriptClassMapping {
public:
  static const HotSingleton<IHotScriptServerMessageManager> ServerMessageManager;
  static const HotSingleton<IHotScriptUIManager> UIManager;
  static const HotSingleton<IHotScriptUICtrlManager> UICtrlManager;
  static const HotSingleton<ScriptModuleTables> ConfigManager;
  static const HotSingleton<IHotScriptPlayerGuideManager> PlayerGuideManager;
  static const HotSingleton<IHotScriptGameDataManager> GameDataManager;
  static const HotSingleton<IHotScriptNoticeData> NoticeData;
  static const HotSingleton<IHotScriptMonthCardModel> MonthCardModel;
  static const HotSingleton<IHotScriptTotalPayRechargeData> TotalPayRecharge;
  static const HotSingleton<IHotScriptPanel_SetNameCtrl> Panel_SetNameCtrl;
  static const HotSingleton<IHotScriptZivozideThreeArmyData> ZivozideThreeArmyData;
  static const HotSingleton<IHotScriptPlayerUserData> PlayerUserData;
  static const HotSingleton<IHotScriptGiftData> GiftData;
  static const HotSingleton<IHotScriptClanData> ClanData;
  static const HotSingleton<IHotScriptPlayerFeatData> PlayerFeatData;
  static const HotSingleton<IHotScriptExploreMessageHandle> ExploreMessageHandle;
  static const HotSingleton<IHotScriptPlayerExploreData> PlayerExploreData;
  static const HotSingleton<IHotScriptPanel_Shop> Panel_ShopScript;
  static const HotSingleton<IHotScriptPlayerSpoilData> PlayerSpoilData;
  static const HotSingleton<IHotScriptShenqiData> ShenqiData;
  static const HotSingleton<IHotScriptPlayerScepterGemData> PlayerScepterGemData;
  static const HotSingleton<IHotScriptPlayerArmorData> PlayerArmorData;
  static const HotSingleton<IHotScriptHeroDrinkData> HeroDrinkData;
  static const HotSingleton<IHotScriptPlayerTitleData> PlayerTitleData;
  static const HotSingleton<IHotScriptMilestoneData> MilestoneData;

  static void Init(ScriptDomain& domain);
  static void clear();  // forgets the objects of a module that couldn't be started

  // These functions call the script module. If no module is loaded, they return 0, false or null.

  // Returns true if the module reports the status Pass for this stage, but not for PassAndNotAgain.
  static bool HotScript_GameModule_Mission_Helper_GetStageStatusType(
      const std::string& missionListID, const std::string& stageListID);
  static bool HotScript_GameModule_Mission_Helper_IsOccupied(const std::string& listID);
  static int32_t HotScript_GameModule_Expedition_UI_Dialog_Expedition_Dialog_ExpeditionCtrl_GetNowPass();
  static void HotScript_Helper_ConfigDictionaryHelper_Clear();
  static int32_t HotScript_GameModule_UserHaojiao_Data_UserHaojiaoData_get_Star();
  static bool HotScript_Helper_ConfigDictionaryHelper_IsMustHave(const std::string& heroListID);
  // Returns the module's own row for a privilege at a VIP level; null: the module has no such row.
  static std::shared_ptr<vipPrivilegeTableItem> HotScript_Helper_ConfigDictionaryHelper_GetVipJurisdictionListID(
      const std::string& type, int32_t level);
};

}  // namespace Ostra
