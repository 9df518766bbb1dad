#include "overlays/Panel_BloodControllerScript.h"

#include "core/SceneComponents.h"
#include "ground/CurrentScene.h"
#include "heroes/HeroData.h"
#include "overlays/AddNum.h"
#include "overlays/FollowObjectManager.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "state/BattleHooks.h"
#include "tables/heroTableItem.h"
#include "town/BuildingBottomUnit.h"
#include "town/BuildingInfo.h"

namespace Ostra {

namespace {

Ref<BuildingInfo> buildingOf(const Object& body) {
  const Ref<Object> whole = body.parent();
  return whole ? whole->component<BuildingInfo>() : nullptr;
}

// Returns the position of an overlay, relative to its target.
vec3 overlayOffsetOf(const Object& target, GameLib::KvUnit::ObjType type) {
  if (type == GameLib::KvUnit::ObjType::Hero) return {0, 2.3f, 0};
  if (type == GameLib::KvUnit::ObjType::Zabing) return {0, 3, 0};
  const Ref<Object> above = target.child("Blood");
  return above ? above->transform.localPosition() : vec3(0);
}

// Returns whether the hero is senior. Only senior heroes have a tag with their name.
bool isSenior(const Object& hero) {
  const Ref<GameBattle::BaseObject> unit = hero.component<GameBattle::BaseObject>();
  return unit && unit->HeroData && unit->HeroData->heroTableItem && unit->HeroData->heroTableItem->UniorHer == 1;
}

}  // namespace

// --- Buildings.

bool Panel_BuildingFollowObject::IsShow() const {
  return BuildTopInfo->IsShow() || NumAdd->IsShow() || BloodFllow->IsShow() || BuildBottomInfo->GetCurState();
}

void Panel_BuildingFollowObject::OnInitInfo(UnitCamp camp) {
  Panel_FollowObjectBase::OnInitInfo(camp);
  if (const Ref<BuildingInfo> building = buildingOf(*FollowTransform)) {
    building->BuildTopPanel = BuildTopInfo;
    building->BuildBottomPanel = BuildBottomInfo;
  }
  if (camp == UnitCamp::Enemy) SetBuildTopInfoState(false);
}

void Panel_BuildingFollowObject::RefreshBottomPos(vec2 pos) {
  if (BuildBottomInfo->GetCurState()) BottomPos->transform().setLocalPosition(vec3(pos, 0));
}

void Panel_BuildingFollowObject::SetBuildTopInfoState(bool state) { BuildTopInfo->object().setActive(state); }

void Panel_BuildingFollowObject::OnPlayerAddExp(int32_t num) {
  NumAdd->PlayAni(IconType::TokenIcon, "icon_Exp_City", num);
}

// --- The screen.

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

Ref<Panel_FollowObjectBase> Panel_BloodControllerScript::make(const Panel_FollowObjectBase& original) {
  return instantiate(original.object(), &Group_Root->object())->component<Panel_FollowObjectBase>();
}

void Panel_BloodControllerScript::AddFollowObject(Ref<Object> target, ObjType type, UnitCamp group) {
  if (!target || FollowObjectList_.contains(target.id())) return;
  const bool isHero = type == ObjType::Hero && isSenior(*target);
  Ref<Panel_FollowObjectBase> item;
  if (type == ObjType::Building) {
    item = make(*BuildingFollowObject);
  } else if (isHero) {
    item = make(*HeroFollowObject);
  } else {
    if (freeBars_.empty()) InitObjList();
    item = freeBars_.back();
    freeBars_.pop_back();
  }
  item->object().setActive(true);
  if (!isHero) item->object().setPlaceAmongSiblings(0);  // names are drawn over all other overlays
  FollowObjectList_.append(target.id(), {target, item});
  item->InitPosInfo(Group_Root, target, overlayOffsetOf(*target, type),
      type == ObjType::Hero && !isHero ? ObjType::Zabing : type, group);

  Ref<GameObjectEventListener> listener = target->component<GameObjectEventListener>();
  if (!listener) listener = target->add<GameObjectEventListener>();
  listener->OnGameObjectDestroy += {this, &Panel_BloodControllerScript::RemoveFollowObjectByObj};
}

Ref<UnitBar> Panel_BloodControllerScript::AddBar(GameBattle::BaseObject& unit, ObjType type, UnitCamp group) {
  const Ref<Panel_BloodControllerScript> panel = Instance();
  if (!panel || (type != ObjType::Hero && type != ObjType::Zabing && type != ObjType::Building)) return {};
  panel->AddFollowObject(unit.object(), type, group);
  const Ref<Panel_BloodControllerFollowObject> bar = panel->GetBloodUIByObj(unit.object());
  bar->SetBloodFollowState(Panel_BloodControllerFollowObject::HeroBloodState::Battle, type, group);
  return bar;
}

void Panel_BloodControllerScript::InitObjList() { keepForReuse(*make(*SodierFollowObject)); }

void Panel_BloodControllerScript::keepForReuse(Panel_FollowObjectBase& item) {
  item.object().setActive(false);
  item.FollowTransform = nullptr;
  freeBars_.push_back(item);
}

void Panel_BloodControllerScript::RemoveFollowObjectByObj(Ref<Object> target) {
  const OverlayEntry* const found = FollowObjectList_.find(target.id());
  if (!found) return;
  const OverlayEntry followed = *found;
  FollowObjectList_.erase(target.id());
  stopListening(followed);
  if (followed.item && followed.item->GetType() == ObjType::Zabing)
    keepForReuse(*followed.item);
  else if (followed.item)
    destroy(&followed.item->object());
}

void Panel_BloodControllerScript::stopListening(const OverlayEntry& followed) {
  if (const Ref<GameObjectEventListener> listener =
          followed.target ? followed.target->component<GameObjectEventListener>() : nullptr)
    listener->OnGameObjectDestroy -= {this, &Panel_BloodControllerScript::RemoveFollowObjectByObj};
}

void Panel_BloodControllerScript::RemoveAllObject() {
  for (const auto& [id, followed] : FollowObjectList_) {
    stopListening(followed);
    if (followed.item) destroy(&followed.item->object());
  }
  FollowObjectList_.clear();
}

Ref<Panel_FollowObjectBase> Panel_BloodControllerScript::GetFollowObjectByObj(Ref<Object> target) const {
  const OverlayEntry* const found = FollowObjectList_.find(target.id());
  return found ? found->item : nullptr;
}

Ref<Panel_BloodControllerFollowObject> Panel_BloodControllerScript::GetBloodUIByObj(Ref<Object> target) const {
  const Ref<Panel_FollowObjectBase> item = GetFollowObjectByObj(target);
  return item ? item->BloodFllow : nullptr;
}

// Hides all health bars when the battle ends.
void Panel_BloodControllerScript::onFrame() {
  const bool isFighting = CurrentScene::IsBattleScene() && battleHooks().battle().running;
  if (!std::exchange(isFighting_, isFighting) || isFighting) return;
  for (const auto& [id, followed] : FollowObjectList_) followed.item->BloodFllow->ShowBloodUI(false);
}

void Panel_BloodControllerScript::onGain(Ref<BuildingInfo> building, const std::string& icon, int32_t num) {
  if (!building->Build) return;
  // A building that was just completed has no overlay yet.
  AddFollowObject(building->Build, ObjType::Building, UnitCamp::Self);
  const Ref<Panel_FollowObjectBase> item = GetFollowObjectByObj(building->Build);
  static_cast<Panel_BuildingFollowObject&>(*item).NumAdd->PlayAni(IconType::TokenIcon, icon, num);
  FollowObjectManager::Instance().UpdateAllPos();
}

const MemberTable<Panel_BuildingFollowObject, Panel_FollowObjectBase> kPanel_BuildingFollowObject =
    Members<&Panel_BuildingFollowObject::BuildTopInfo, &Panel_BuildingFollowObject::NumAdd,
        &Panel_BuildingFollowObject::BottomPos, &Panel_BuildingFollowObject::BuildBottomInfo,
        &Panel_BuildingFollowObject::RefreshBottomPos, &Panel_BuildingFollowObject::SetBuildTopInfoState,
        &Panel_BuildingFollowObject::OnPlayerAddExp>{};

const MemberTable<Panel_BloodControllerScript, KvLib::BaseWidget> kPanel_BloodControllerScript =
    Members<&Panel_BloodControllerScript::Group_Root, &Panel_BloodControllerScript::HeroFollowObject,
        &Panel_BloodControllerScript::SodierFollowObject, &Panel_BloodControllerScript::BuildingFollowObject,
        &Panel_BloodControllerScript::AddFollowObject, &Panel_BloodControllerScript::RemoveFollowObjectByObj,
        &Panel_BloodControllerScript::GetFollowObjectByObj, &Panel_BloodControllerScript::ShowFollowObject>{};

}  // namespace Ostra
