#include "layout/EditScene.h"

#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/OstraUtil.h"
#include "ground/GameMapRoot.h"
#include "layout/Layouts.h"
#include "town/BuildingBuilder.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

void EditScene::init(const Value&) {
  const auto loader = std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::OfCity());
  const auto editor = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::GameUI, .FileNames = {UIID::Panel_EditModel}},
          {.AssetType = AssetType::IconObjectDictionary, .FileNames = {"TokenIcon", "BuildingIcon", "HeroIcon"}}});
  editor->OnStatusChange += [loader = std::weak_ptr(loader)](IProgressItemBase& item) {
    using enum Progress::ProgressItemStatus;
    const auto waiting = loader.lock();
    if (waiting && (item.Status() == Finished || item.Status() == Stop)) waiting->ExtraLoadDone();
  };
  loader->AddExtraLoad([editor] { editor->Start(true); });
  sceneLoader = loader;
}

void EditScene::load() {
  const Ref<GameMapRoot> map = GameMapRoot::Instance();
  if (!map || !map->BuildRoot) return;
  OstraUtil::TouchComponent<BuildingBuilder>(map->BuildRoot)->EnableAction(true);
  Layouts::SetInUse(Layouts::OfCity());
  screens().Show(UIID::Panel_BuildMessage);
  screens().Show(UIID::Panel_EditModel);
}

void EditScene::exit() {
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const MemberTable<EditScene, KvLib::GameSceneBase> kEditScene = {};

}  // namespace Ostra
