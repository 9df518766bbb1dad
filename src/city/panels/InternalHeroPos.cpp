#include "panels/InternalHeroPos.h"

#include "core/OstraUtil.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/InternalHeroPosState.h"
#include "town/BuildingObjects.h"
#include "town/CityPeople.h"
#include "ui/UTweener.h"
#include "units/BaseObject.h"

namespace Ostra {

namespace {

constexpr vec3 kMiddle{0.5f, 0, 0.5f};  // centre of the altar's cell
constexpr float kReach = 2, kGlideSeconds = 0.2f;

}  // namespace

vec3 InternalHeroPos::Middle() const { return transform().toWorld(kMiddle); }

bool InternalHeroPos::IsBelow(const Ray& ray) const {
  if (ray.direction.y == 0) return false;
  const vec3 slot = transform().position();
  const vec3 offset = ray.at((slot.y - ray.origin.y) / ray.direction.y) - slot;
  return std::abs(offset.x) < kReach && std::abs(offset.z) < kReach;
}

// --- Display.

void InternalHeroPos::showMarker(int32_t marker) {
  if (PosState) PosState->SetPos(marker, index, true);
}

void InternalHeroPos::RefreshHeroInfo(int32_t place, const std::shared_ptr<BuildingData>& data) {
  constexpr int32_t kNone = -1;
  index = place;
  showMarker(data ? kNone : index + 1);
  if (data && heroBuildData && data->AssociateHeroKey == heroBuildData->AssociateHeroKey) return RefrshUIInfo();
  removeHero();
  heroBuildData = data;
  if (data) makeHero();
}

void InternalHeroPos::RefreshLockState(int32_t place) {
  constexpr int32_t kLocked = 0;
  index = place;
  showMarker(kLocked);
  removeHero();
}

void InternalHeroPos::removeHero() {
  if (hero) destroy(hero);
  hero = nullptr;
  heroModel = nullptr;
  heroBuildData = nullptr;
}

void InternalHeroPos::makeHero() {
  const Ref<BuildingInfo> altar = BuildingObjects::CreateBuilding(heroBuildData, false);
  if (!altar) return;
  hero = &altar->object();
  hero->setParent(&object());
  hero->transform.reset();
  heroModel = CityPeople::CreateBuildingHero(altar, heroBuildData->AssociateHeroKey, {.isOutCity = true});
  if (heroModel) heroModel->transform().setLocalAngles(heroModel->transform().localAngles() + Turn());
  RefrshUIInfo();
}

void InternalHeroPos::RefrshUIInfo() {
  if (!heroModel) return;
  if (!heroModel->HaveBloodUI()) heroModel->InitBloodUI(GameBattle::BaseObject::Kind::Hero, heroModel->groupType);
  const Ref<Panel_BloodControllerScript> overlays = Panel_BloodControllerScript::Instance();
  const auto tag = overlays ? overlays->GetFollowObjectByObj(heroModel->object()) : nullptr;
  if (tag) tag->SetScaleNum(1);
  heroModel->SetBattleLineupType(LineType);
  heroModel->ShowBloodUI(true);
  heroModel->RefreshUIInfo(heroBuildData->AssocHeroData, 0);
}

// --- Movement.

void InternalHeroPos::DragTo(vec3 ground) const {
  hero->transform.setPosition({ground.x - kMiddle.x, hero->transform.position().y, ground.z - kMiddle.z});
}

void InternalHeroPos::HeroPosReset() {
  if (!hero) return;
  const Ref<UTweenPosition> glide = OstraUtil::TouchComponent<UTweenPosition>(hero);
  glide->m_local = true;
  glide->from = hero->transform.localPosition();
  glide->to = vec3(0);
  glide->m_duration = kGlideSeconds;
  glide->Play();
}

void InternalHeroPos::Exchange(InternalHeroPos& other) {
  std::swap(hero, other.hero);
  std::swap(heroModel, other.heroModel);
  std::swap(heroBuildData, other.heroBuildData);
  for (InternalHeroPos* const place : {this, &other}) {
    if (place->hero) place->hero->setParent(&place->object());
    place->HeroPosReset();
  }
}

const MemberTable<InternalHeroPos> kInternalHeroPos =
    Members<&InternalHeroPos::PosState, &InternalHeroPos::index, &InternalHeroPos::hero>{};

}  // namespace Ostra
