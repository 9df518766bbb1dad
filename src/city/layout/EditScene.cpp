#include "layout/EditScene.h"

#include "core/OstraUtil.h"
#include "ground/GameMapRoot.h"
#include "layout/Layouts.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingMenu.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/UIManager.h"

namespace Ostra {

void EditScene::init(const Value&) {
  sceneLoader = std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::OfCity());
}

void EditScene::load() {
  const Ref<GameMapRoot> map = GameMapRoot::Instance();
  if (!map || !map->BuildRoot) return;
  OstraUtil::TouchComponent<BuildingBuilder>(map->BuildRoot)->EnableAction(true);
  Layouts::SetInUse(Layouts::OfCity());
  KvLib::UIManager::Instance().Show(UIID::Panel_BuildMessage);
  if (const Ref<BuildingMenu> menu = BuildingMenu::Instance()) menu->SetActive(false);
  KvLib::UIManager::Instance().Show(UIID::Panel_EditModel);
}

void EditScene::exit() {
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const Described<EditScene, KvLib::GameSceneBase> kEditScene = {};

}  // namespace Ostra
