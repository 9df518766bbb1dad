#include "guide/GotoRuns.h"

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "core/CoolTimeManager.h"
#include "ground/BuildingLookup.h"
#include "guide/Panel_SpotlightScript.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "hotscript/HotScriptManager.h"
#include "hotscript/ScreenParams.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ExcelData.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/buildingsTableItem.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingMenu.h"
#include "town/BuildingObjects.h"
#include "town/BuildingRemoval.h"
#include "ui/Screens.h"
#include "viewmodels/HeroViewModel.h"

namespace Ostra {

namespace {

using enum UILayerType;
constexpr UILayerType kOverTheScene[] = {WindowLayer, PopLayer, TipLayer};

// Closes the screens over the scene, except for those in `than`.
void closeOthers(const std::vector<std::string>& than = {}) {
  for (const UILayerType layer : kOverTheScene) screens().CloseByUILayerTypeOtherUI(layer, than);
}

// --- Screens. If the item names an object on a screen, the object is highlighted as soon as the screen is open.

class GotoRunOpenUI : public GotoRunBase<GotoItem_OpenUI> {
protected:
  void start() override {
    if (gotoItem->UIID.empty() || std::ranges::count(gotoItem->UIID, "") > 0) return fail();
    gotoItem->OpenUIParam.resize(gotoItem->UIID.size());  // a script may have left out these lists
    gotoItem->FindParam.resize(gotoItem->UIID.size());
    if (!gotoItem->NotCloseOtherUIs) closeOthers(gotoItem->UIID);
    showGotoUI();
  }

private:
  std::string getPanelLockInfo(const std::string& id) const {
    if (id == "Panel_SpecialShop") {
      constexpr int32_t kMystery = 1;
      const Value& param = gotoItem->OpenUIParam.front();
      const bool isMystery =
          !param || HotScriptManager::Instance().Invoke<int32_t>("HotScript.GameModule.Shop.UI.Panel_NormalShop.Param",
                        "GetShopType", param.held<HotObject>()) == kMystery;
      return isMystery ? "Build_shenmishangdian" : "Build_rongyushangdian";
    }
    for (const Function_unlockTableItem& row : ExcelData::GetFunction_unlockDic())
      if (row.JumpTarget == id) return row.ListID;
    return {};
  }

  void showGotoUI() {
    const std::string& id = gotoItem->UIID[index_];
    const std::string lock = getPanelLockInfo(id);
    if (!lock.empty() && !UnlockFunctionHelper::IsUnlock(lock, true)) return fail();
    if (!UIIDAttributeManager::Instance().IsDeclared(id)) {
      screens().DriftAlertName("UI_Screen_Fault");
      return fail();
    }
    const Callback<std::string> onShown(this, &GotoRunOpenUI::handleOnShowUIFinished);
    opened = screens().OnShowUIFinished.add(onShown);
    closed = screens().OnCloseUIAfter.add([this](const std::string& screen) {
      if (gotoItem && screen == gotoItem->UIID[index_]) fail();
    });
    if (const Ref<KvLib::BaseWidget> open = screens().Get(id))
      return open->SetParam(gotoItem->OpenUIParam[index_], onShown);
    const bool hasParams = std::ranges::any_of(gotoItem->OpenUIParam, [](const Value& param) { return bool(param); });
    if (!screens().Show(id, hasParams ? gotoItem->OpenUIParam : ValueList()) && !screens().IsAsync(id)) fail();
  }

  void handleOnShowUIFinished(std::string id) {
    if (!gotoItem || id != gotoItem->UIID[index_]) return;
    const Subscription last = std::move(opened), lastToo = std::move(closed);
    if (const Ref<Object> found = FindGameObjectHelper::FindGameObject(gotoItem->FindParam[index_]))
      Panel_SpotlightScript::Show({.GameTrans = found});
    ++index_;
    if (index_ < gotoItem->UIID.size())
      showGotoUI();
    else
      finished();
  }

  size_t index_ = 0;
};

// --- Buildings, or the shop that sells them.

class GotoRunSelectBuild : public GotoRunBase<GotoItem_SelectBuild> {
public:
  void Dispose() override {
    GotoRunBase::Dispose();
    if (gotoOpenUI_) gotoOpenUI_->Dispose();
    if (waiting_) CoolTimeManager::Instance().RemoveCoolTimeEvent(waiting_);
  }

protected:
  using Status = GotoItem_SelectBuild::BuildStatus;

  void start() override {
    closeOthers();
    const bool isToBuy = gotoItem->_BuildStatus == Status::Short;
    const MapRawData::Building building = isToBuy ? nullptr : choose();
    if (building) return select(BuildingObjects::Get(building->Guid));
    if (isToBuy || gotoItem->_BuildStatus == Status::All)
      openShop();
    else
      fail();
  }

private:
  MapRawData::Building choose() const {
    if (gotoItem->_BuildStatus == Status::All)
      return city().GetBuildingDatasByBuildTIDAndBuildLevel(
          gotoItem->BuildTID, gotoItem->BuildLevel, gotoItem->ComparisonOperators);
    // Prefers the lowest building below ConditionLevel that isn't under construction. If there is none, takes the
    // lowest of all.
    std::vector<MapRawData::Building> all = city().GetBuildingDatasByBuildTID(gotoItem->BuildTID);
    std::ranges::stable_sort(all, {}, [](const auto& building) { return building->level; });
    const auto mayRise = std::ranges::find_if(all, [this](const auto& building) {
      return building->level < gotoItem->ConditionLevel && building->is_Creating == 0;
    });
    if (mayRise != all.end()) return *mayRise;
    return all.empty() ? nullptr : all.front();
  }

  void select(Ref<BuildingInfo> building) {
    if (!building) return fail();
    if (!building->IsCanClick()) {
      screens().DriftAlertName("Goto_error_01");
      return fail();
    }
    CameraMove::Instance()->CenterTarget(building->object());
    if (building->BuildCtrl && (building->BuildCtrl->IsAnimationPlay() || building->BuildCtrl->IsLoopAnimationPlay()))
      return finished();
    const auto isCityOpen = [] { return BuildingBuilder::Instance() && BuildingMenu::Instance(); };
    if (isCityOpen()) return selectNow(building);
    // Waits until buildings can be selected, but not longer than kLongestWait: the city may have only just been loaded.
    waiting_ = std::make_shared<CoolTimeInfo>();
    waiting_->CoolTime = kLongestWait;
    waiting_->OnTime = [this, building, isCityOpen](float) {
      if (isCityOpen()) selectNow(building);
    };
    // If OnTime has just ended this run, OnComplete is still called.
    waiting_->OnComplete = [this, building, run = life()] {
      if (!run.expired()) selectNow(building);
    };
    CoolTimeManager::Instance().AddCoolTimeEvent(waiting_);
  }

  void selectNow(Ref<BuildingInfo> building) {
    if (waiting_) CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(waiting_, nullptr));
    if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance(); builder && building)
      builder->SelectBuilding(building);
    finished();
  }

  // Opens the shop on the page that sells the wanted building.
  void openShop() {
    const buildingsTableItem* const row = TableHelper::GetBuildByTID(gotoItem->BuildTID);
    const std::string_view category = row ? row->ShopCategory.view() : std::string_view();
    const int32_t page = category == "Resource" ? 0 : category == "Defense" ? 2 : 1;
    const std::string param = fmt::format(
        "HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopParam#{{'Page':{},'ListID':'','ContinueType':0}}", page);
    gotoOpenUI_ = std::make_unique<GotoRunOpenUI>();
    gotoOpenUI_->SetData(
        std::make_shared<GotoItem_OpenUI>(KvLib::GameSceneType::PlayerScene, "Panel_Shop", param), onFinished, onError);
    gotoOpenUI_->Start();
  }

  static constexpr float kLongestWait = 5;  // seconds
  std::unique_ptr<GotoRunOpenUI> gotoOpenUI_;
  std::shared_ptr<CoolTimeInfo> waiting_;
};

class GotoRunSelectObstacles : public GotoRunBase<GotoItem_SelectObstacles> {
protected:
  void start() override {
    closeOthers();
    auto obstacle = BuildingLookup::GetBuildingByTid(gotoItem->ObstaclesTID);
    if (!obstacle) obstacle = BuildingRemoval::GetCouldUseObstacles();
    if (const Ref<BuildingInfo> found = obstacle ? BuildingObjects::Get(obstacle->Guid) : nullptr) {
      CameraMove::Instance()->CenterTarget(found->object());
      BuildingBuilder::Instance()->SelectBuilding(found);
    }
    finished();
  }
};

class GotoRunSelectPVETrialLevel : public GotoRunBase<GotoItem_SelectPVETrialLevel> {
protected:
  void start() override {
    Log::info("没有试练关卡!!!");
    fail();
  }
};

// --- Heroes, on the screen where their level or stars are increased.

using Hero = std::shared_ptr<HeroData>;

template <class Order, class Fits>
Hero firstOf(std::vector<Hero> heroes, const Order& order, const Fits& fits) {
  std::ranges::stable_sort(heroes, std::ranges::greater(), order);
  const auto found = std::ranges::find_if(heroes, fits);
  return found == heroes.end() ? nullptr : *found;
}

std::vector<Hero> allHeroes() {
  const auto all = GameData::PlayerHeroData::Instance().GetAllValues();
  return {all.begin(), all.end()};
}

// Returns a hero below this level. Prefers heroes of the attack lineup.
Hero heroToLevelUp(int32_t below) {
  const auto byLevel = [](const Hero& hero) { return std::tuple(hero->Level, hero->Quality, hero->ListID); };
  const auto mayRise = [below](const Hero& hero) { return hero->Level < below; };
  std::vector<Hero> attacking = LineupHelper::GetHeroDataList(BattleLineupType::Attack);
  std::erase(attacking, nullptr);
  const Hero found = firstOf(attacking, byLevel, mayRise);
  return found ? found : firstOf(allHeroes(), byLevel, mayRise);
}

Hero heroToStarUp(int32_t most) {
  const auto byStars = [](const Hero& hero) {
    return std::tuple(hero->Star, hero->IsAttackStatus(), hero->Level, hero->Quality, hero->ListID);
  };
  return firstOf(allHeroes(), byStars, [most](const Hero& hero) { return hero->Star <= most; });
}

constexpr struct SpecialRule {
  const char *name, *screen, *noHeroTextId;
  Hero (*find)(int32_t most);
} kSpecialRules[] = {
    {"herolevelup", "Dialog_HeroLevelupInfo", "Goto_error_02", &heroToLevelUp},
    {"herostarup", "Dialog_HeroAdvance", "Goto_error_03", &heroToStarUp},
};

const SpecialRule* ruleOf(const GotoItem_SpecialRules& item) {
  const auto* const rule = std::ranges::find(kSpecialRules, item.SpecialType, &SpecialRule::name);
  return rule == std::end(kSpecialRules) ? nullptr : rule;
}

class GotoRunSpecialRules : public GotoRunBase<GotoItem_SpecialRules> {
protected:
  void start() override {
    const SpecialRule* const rule = ruleOf(*gotoItem);
    if (!rule) return fail();
    const Hero hero = heroOf(*gotoItem);
    if (!hero) {
      screens().DriftAlertName(rule->noHeroTextId);
      return fail();
    }
    opened = screens().OnShowUIFinished.add([this, rule, id = hero->GUID](const std::string& screen) {
      if (screen == kDetails) return void(screens().Show(rule->screen, id));
      if (screen == rule->screen) finished();
    });
    closed = screens().OnCloseUIAfter.add([this, rule](const std::string& screen) {
      if (screen == kDetails || screen == rule->screen) fail();
    });
    const auto param = std::make_shared<HotScript::UI::Param::Dialog_HeroDetailInfoUIParam>();
    param->HeroData = hero;
    screens().Show(kDetails, param);
  }

private:
  static constexpr const char* kDetails = "Dialog_HeroDetailInfoUI";
};

template <class Run>
std::shared_ptr<IGotoRun> make() {
  return std::make_shared<Run>();
}

constexpr std::pair<GotoType, std::shared_ptr<IGotoRun> (*)()> kRuns[] = {
    {GotoType::SelectBuild, &make<GotoRunSelectBuild>},
    {GotoType::OpenUI, &make<GotoRunOpenUI>},
    {GotoType::SelectPVETrialLevel, &make<GotoRunSelectPVETrialLevel>},
    {GotoType::SelectObstacles, &make<GotoRunSelectObstacles>},
    {GotoType::SpecialRules, &make<GotoRunSpecialRules>},
};

}  // namespace

std::shared_ptr<HeroData> heroOf(const GotoItem_SpecialRules& item) {
  const SpecialRule* const rule = ruleOf(item);
  return rule ? rule->find(static_cast<int32_t>(std::strtol(item.Param2.c_str(), nullptr, 10))) : nullptr;
}

std::shared_ptr<IGotoRun> makeGotoRun(GotoType kind) {
  for (const auto& [each, make] : kRuns)
    if (each == kind) return make();
  return {};
}

}  // namespace Ostra
