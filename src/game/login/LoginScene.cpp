#include "login/LoginScene.h"

#include "assets/AssetItemManagers.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/EventHelper.h"
#include "scenes/GameScenes.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

void LoginScene::LoadLoginAsset(Callback<> onFinished) {
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(std::vector<NeedLoadAssetsItem>{
      {.AssetType = AssetType::GameUI, .FileNames = {UIID::Panel_LoginWindow, "Dialog_MessageUI"}}});
  loading->OnStatusChange += [onFinished = std::move(onFinished)](IProgressItemBase& item) {
    if (item.Status() == Progress::ProgressItemStatus::Finished) EventHelper::Do(onFinished);
  };
  loading->Start(true);
}

void LoginScene::init(const Value&) {
  LoadLoginAsset([] { screens().Show(UIID::Panel_LoginWindow); });
  sceneLoader = std::make_shared<KvLib::NormalSceneLoader>(OstraSceneNames::Login);
}

void LoginScene::exit() { AssetItemManager_GameUI::Instance().RemoveAssetItem(UIID::Panel_LoginWindow); }

const MemberTable<LoginScene, KvLib::GameSceneBase> kLoginScene = {};

}  // namespace Ostra
