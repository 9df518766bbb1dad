#include "overlays/Panel_BloodControllerScript.h"

#include <algorithm>

#include "core/SceneComponents.h"
#include "overlays/AddNum.h"
#include "overlays/FollowObjectManager.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// ---- Buildings

bool Panel_BuildingFollowObject::IsShow() const { return BuildTopInfo->IsShow() || NumAdd->IsShow(); }

void Panel_BuildingFollowObject::OnInitInfo() {
  const Ref<Object> whole = FollowTransform->parent();
  if (const Ref<BuildingInfo> building = whole ? whole->component<BuildingInfo>() : nullptr)
    building->BuildTopPanel = BuildTopInfo;
}

void Panel_BuildingFollowObject::OnPlayerAddExp(int32_t num) {
  NumAdd->PlayAni(IconType::TokenIcon, "icon_Exp_City", num);
}

// ---- All of them

// Wide buildings are high ones.
static vec3 roofOf(const Object& body) {
  const Ref<Object> whole = body.parent();
  const Ref<BuildingInfo> building = whole ? whole->component<BuildingInfo>() : nullptr;
  return {0, building ? 1 + 0.6f * static_cast<float>(building->gridW) : 0, 0};
}

void Panel_BloodControllerScript::Open() {
  BaseWidgetSingleton::Open();
  FollowObjectManager::Instance().SetParentRectTransform(Group_Root);
  FollowObjectManager::Instance().InitEvent();
  *BuildingInfo::OnGain += {this, &Panel_BloodControllerScript::onGain};
}

void Panel_BloodControllerScript::Close() {
  *BuildingInfo::OnGain -= {this, &Panel_BloodControllerScript::onGain};
  RemoveAllObject();
  FollowObjectManager& manager = FollowObjectManager::Instance();
  manager.SetParentRectTransform({});
  manager.RemoveAllEvent();
  manager.ClearAllInfo();
  BaseWidgetSingleton::Close();
}

void Panel_BloodControllerScript::AddFollowObject(Ref<Object> target) {
  if (GetFollowObjectByObj(target)) return;
  const Ref<Object> made = instantiate(BuildingFollowObject->object(), &Group_Root->object());
  made->setActive(true);
  made->setPlaceAmongSiblings(0);
  const Ref<Object> above = target->child("Blood");
  const Ref<Panel_BuildingFollowObject> item = made->component<Panel_BuildingFollowObject>();
  item->InitPosInfo(Group_Root, target, above ? above->transform.localPosition() : roofOf(*target));

  Ref<GameObjectEventListener> listener = target->component<GameObjectEventListener>();
  if (!listener) listener = target->add<GameObjectEventListener>();
  listener->OnGameObjectDestroy += {this, &Panel_BloodControllerScript::RemoveFollowObjectByObj};
  followObjects_.push_back({target, item});
}

void Panel_BloodControllerScript::RemoveFollowObjectByObj(Ref<Object> target) {
  std::erase_if(followObjects_, [&](const auto& each) {
    if (each.first && each.first != target) return false;
    if (each.second) destroy(&each.second->object());
    return true;
  });
}

Ref<Panel_FollowObjectBase> Panel_BloodControllerScript::GetFollowObjectByObj(Ref<Object> target) const {
  const auto found = std::ranges::find(followObjects_, target, [](const auto& each) { return each.first; });
  return found == followObjects_.end() ? nullptr : found->second;
}

void Panel_BloodControllerScript::RemoveAllObject() {
  for (const auto& [target, item] : followObjects_)
    if (item) destroy(&item->object());
  followObjects_.clear();
}

void Panel_BloodControllerScript::onGain(Ref<BuildingInfo> building, const std::string& icon, int32_t num) {
  const Ref<Panel_FollowObjectBase> item = GetFollowObjectByObj(building->Build);
  if (!item) return;
  static_cast<Panel_BuildingFollowObject&>(*item).NumAdd->PlayAni(IconType::TokenIcon, icon, num);
  FollowObjectManager::Instance().UpdateAllPos();
}

const Described<Panel_BuildingFollowObject> kPanel_BuildingFollowObject = {
    {"BuildTopInfo", &Panel_BuildingFollowObject::BuildTopInfo},
    {"NumAdd", &Panel_BuildingFollowObject::NumAdd},
};

const Described<Panel_BloodControllerScript, KvLib::BaseWidget> kPanel_BloodControllerScript = {
    {"Group_Root", &Panel_BloodControllerScript::Group_Root},
    {"BuildingFollowObject", &Panel_BloodControllerScript::BuildingFollowObject},
};

}  // namespace Ostra
