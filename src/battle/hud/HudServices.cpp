#include "hud/HudServices.h"

#include "assets/AssetItemManagers.h"
#include "core/OstraUtil.h"
#include "field/BattleScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "hud/BattleSkillManager.h"
#include "hud/BattleTouch.h"
#include "hud/Panel_BattleMainViewScript.h"
#include "hud/Panel_BattleTipScript.h"
#include "hud/SceneSelector.h"
#include "match/BattleScreenHooks.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

void showMainView(BattleScreenHooks::State state) {
  if (const auto panel = screens().Get<Panel_BattleMainViewScript>(UIID::Panel_BattleMainView))
    return panel->UpdateViewState(state);
  screens().Show(UIID::Panel_BattleMainView, static_cast<int32_t>(state));
}

// The controls become children of the ground, so that they are destroyed together with it.
void openControls(BattleScene& scene) {
  const Ref<Object> controls = makeObject("BattleControls", GameSceneHelper::Instance()->object());
  // BattleTouch must get each touch before the selector. Otherwise the release that casts a skill would also deploy a
  // hero.
  controls->add<BattleTouch>();
  if (const auto look = AssetItemManager_ScenePrefab::Instance().GetAssetItem("SceneSelector")) {
    const Ref<SceneSelector> selector = instantiate(*look, controls)->component<SceneSelector>();
    const Ref<ICityGate> gate = Gates::ChengmenGroup();
    const auto gatePlace = gate ? gate->GetGatePos() : std::nullopt;
    selector->transform().setPosition(gatePlace.value_or(GridQueries::GetSceneCenter()));
    selector->Init(scene);
    battleScreen().GetShootPos = [selector] { return selector ? selector->GetShootPos() : vec3(0); };
  }
  BattleSkillManager::Instance().Begin();
  screens().Show(UIID::Panel_BattleTip);
}

}  // namespace

void startHudServices() {
  BattleScreenHooks& view = battleScreen();
  view.UpdateViewState = showMainView;
  view.OpenControls = openControls;
  view.ShowTips = [](const BattleTip& tip) {
    if (const auto tips = Panel_BattleTipScript::Instance()) tips->ShowTips(tip);
  };
  view.CloseTips = [] {
    if (const auto tips = Panel_BattleTipScript::Instance()) tips->CloseTips();
  };
  view.ShowSkipButton = [](bool show) {
    if (const auto tips = Panel_BattleTipScript::Instance()) tips->ShowSkipButton(show);
  };
  view.DestroyedMore = [](int32_t percent) {
    BattleSkillManager::Instance().GetStrategyPointBuildingDestoryPercent(percent);
  };
}

}  // namespace Ostra
