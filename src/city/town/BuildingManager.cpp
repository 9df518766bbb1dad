#include "town/BuildingManager.h"

#include <algorithm>

#include "animation/Animation.h"
#include "assets/AssetItemManagers.h"
#include "assets/PoolManager.h"
#include "core/OstraUtil.h"
#include "core/RunTimer.h"
#include "core/WEFTHelper.h"
#include "town/BuildingChangeColor.h"

namespace Ostra {

using BattleFramework::PoolManager;

namespace {

Ref<Object> showRuin(const std::string& name, vec3 place) {
  if (const Ref<Object> ready = PoolManager::Instance().Spawn(name, place, quat(1, 0, 0, 0))) {
    ready->setActive(true);
    return ready;
  }
  const auto ruin = AssetItemManager_ScenePrefab::Instance().GetAssetItem(name);
  if (!ruin) return {};
  const Ref<Object> shown = WEFTHelper::AddChild(nullptr, ruin, false);
  shown->transform.setPosition(place);
  return shown;
}

Routine removeAfterFall(Ref<Object> ruin) {
  const Ref<Animation> fall = ruin->component<Animation>();
  const auto clip = fall ? fall->clip() : nullptr;
  co_await seconds((clip ? clip->length : 0) + 1);
  PoolManager::Instance().UnSpawn(ruin);
}

}  // namespace

void BuildingManager::BuildingBomb(const BuildingInfo& info, float turn) {
  const int32_t size = std::max(info.gridW, info.gridH);
  const vec3 place = transform().position();
  const std::string falling = fmt::format("BuildRuin/feixu_{}_donghua", size == 1 || size == 2 ? size : 3);
  if (const Ref<Object> ruin = showRuin(falling, place)) RunTimer::Instance().start(removeAfterFall(ruin));
  if (size == 1) {
    if (!roObj) return;
    roObj->transform.setLocalPosition(roObj->transform.localPosition() + transform().localPosition());
    return roObj->setActive(true);
  }
  const Ref<Object> ruin = info.data->BuildingRuin.empty() ? nullptr : showRuin(info.data->BuildingRuin, place);
  if (!ruin) return;
  if (const Ref<Object> turned = ruin->child("xuanzhuan"))
    turned->transform.setRotation(
        ruin->transform.rotation() * glm::angleAxis(glm::radians(std::trunc(turn * 90)), vec3(0, 1, 0)));
}

void BuildingManager::ColorTo(int32_t type, bool) {
  constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kWhite{1, 1, 1, 1};
  ColorTo(type == 1 ? kRed : type == 2 ? kGreen : kWhite, type == 1 || type == 2);
}

void BuildingManager::ColorTo(Color color, bool isTrue) {
  for (const Ref<BuildingChangeColor>& part : object().componentsBelow<BuildingChangeColor>(Search::All))
    if (part->m_type == BuildingChangeColor::Type::Normal) part->ChangeColor(color, isTrue);
}

const MemberTable<BuildingManager> kBuildingManager = Members<&BuildingManager::roObj,
    taking<int32_t, bool>(&BuildingManager::ColorTo), taking<Color, bool>(&BuildingManager::ColorTo)>{};

}  // namespace Ostra
