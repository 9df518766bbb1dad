#include "account/GameHelper.h"

#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "core/LocalDataManager.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/faces/IHotScriptPlayerGuideManager.h"
#include "net/SendJsonDataToServerHelper.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHandOvers.h"
#include "ui/Screens.h"

namespace Ostra::GameHelper {

namespace {

using LocalData::LocalDataManager;

// In this order: who hears of the logout may still change records.
constexpr void (*kLeaving[])() = {
    [] { SendJsonDataToServerHelper::Instance().clearWaitResponse(); },
    [] { PlayerInfo::Instance().Logout(); },
    [] {
      if (const auto& guide = HotScriptClassMapping::PlayerGuideManager) guide->Dispose();
    },
    [] { LocalDataManager::Instance().SaveNow(); },
    [] { LocalDataManager::Instance().ClearAllLocalDataItem(); },
};

}  // namespace

void LogoutAndReloadLoginScene(bool isReturnGameStartScenen) {
  const auto& channelLogout = sceneHandOvers().channelLogout;
  channelLogout ? channelLogout(isReturnGameStartScenen) : GanmeLogoutAndReloadLoginScene(isReturnGameStartScenen);
}

void GanmeLogoutAndReloadLoginScene(bool isReturnGameStartScenen) {
  World::current().clock.setTimeScale(1);
  for (const auto leave : kLeaving) EventHelper::Do(Callback<>(leave));  // whatever fails, the login comes

  auto& scenes = KvLib::GameSceneManager::Instance();
  if (isReturnGameStartScenen)
    scenes.LoadScene<GameStartScene>();
  else if (const auto first = sceneHandOvers().firstScene())
    scenes.LoadScene2(first, scenes.kClouds);
}

bool CheckAP(int32_t num) {
  constexpr const char* kPoints = "Pnt_AP";
  if (PlayerInfo::Pd().GetTok(kPoints) >= num) return true;
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_MessageUseParam>();
  param->tipsLanguage = "Dialog_MessageUse_05";
  param->tokListId = kPoints;
  screens().Show("Dialog_MessageUse", param);
  return false;
}

std::string ToSocketError(int32_t socketError) {
  return "通信异常,请检查网络连接情况\r\n" + socketErrorName(socketError);
}

}  // namespace Ostra::GameHelper
