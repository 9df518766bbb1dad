#include "hud/HudServices.h"

#include "core/OstraUtil.h"
#include "ground/GameSceneHelper.h"
#include "hud/BattleTouch.h"
#include "hud/Panel_BattleMainViewScript.h"
#include "match/BattleView.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

void showMainView(BattleView::State state) {
  if (const auto panel = screens().Get<Panel_BattleMainViewScript>(UIID::Panel_BattleMainView))
    return panel->UpdateViewState(state);
  screens().Show(UIID::Panel_BattleMainView, static_cast<int32_t>(state));
}

// They end with the ground that they are for.
void openControls(BattleScene&) {
  makeObject("BattleControls", GameSceneHelper::Instance()->object())->add<BattleTouch>();
}

}  // namespace

void startHudServices() {
  BattleView& view = battleView();
  view.UpdateViewState = showMainView;
  view.OpenControls = openControls;
}

}  // namespace Ostra
