#include "panels/HeroFormation.h"

#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "camera/CameraMove.h"
#include "core/GameConfigManager.h"
#include "heroes/LineupHelper.h"
#include "heroes/LineupServerMessage.h"
#include "panels/InternalHeroPos.h"
#include "panels/InternalHeroPosState.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"

namespace Ostra {

using GameData::LineupData;

void HeroFormation::onStart() {
  LineupData::Instance().OnUpdateByKey += {this, &HeroFormation::handleOnUpdate_LineupData};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag += {this, &HeroFormation::handleOnDrag};
    surface->onPress += {this, &HeroFormation::handleOnPress};
  }
  initPosState();
  loadHeroes();
}

void HeroFormation::onDestroyed() {
  LineupData::Instance().OnUpdateByKey -= {this, &HeroFormation::handleOnUpdate_LineupData};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag -= {this, &HeroFormation::handleOnDrag};
    surface->onPress -= {this, &HeroFormation::handleOnPress};
  }
}

void HeroFormation::handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&) {
  if (key == targetLineupType) refreshHeros();
}

// --- Heroes in their slots.

HeroFormation::Hero HeroFormation::heroAt(int32_t place) const {
  return LineupHelper::GetHeroDataByAttackIndex(targetLineupType, place + 1);
}

void HeroFormation::initPosState() {
  if (!PosState) return;
  for (const Ref<InternalHeroPos>& place : HeroPos) {
    if (!place) continue;
    const Ref<Object> marker = instantiate(PosState->object(), &place->object());
    marker->transform.reset();
    marker->transform.setLocalPosition({0.5f, 0, 0.5f});
    marker->setActive(true);
    place->PosState = marker->component<InternalHeroPosState>();
  }
}

void HeroFormation::loadHeroes() {
  std::vector<std::string> models;
  for (const Hero& hero : LineupHelper::GetHeroDataList(targetLineupType))
    if (hero) models.push_back(hero->Model);
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::HeroModel, .FileNames = models}});
  loading->OnStatusChange += [self = Ref(this)](IProgressItemBase& item) {
    if (self && item.Status() == Progress::ProgressItemStatus::Finished) self->refreshHeros();
  };
  loading->Start(true);
}

void HeroFormation::refreshHeros() {
  for (size_t i = 0; i < HeroPos.size(); ++i) {
    if (!HeroPos[i]) continue;
    InternalHeroPos& place = *HeroPos[i];
    const int32_t index = static_cast<int32_t>(i);
    place.LineType = targetLineupType;
    if (!isOpen(index)) {
      place.RefreshLockState(index);
      continue;
    }
    const Hero hero = heroAt(index);
    const auto altar = hero ? std::make_shared<BuildingData>() : nullptr;
    if (altar) altar->FillFromHeroData(hero);
    place.RefreshHeroInfo(index, altar);
    place.OnClick = {this, &HeroFormation::clickHeroPos};
  }
}

// --- Touches.

// Returns the index of the slot below the finger; -1: there is no slot.
int32_t HeroFormation::placeBelowFinger() const {
  const Ray ray = CameraMove::Instance()->GetCamera()->screenRay(CameraMove::GetInputPos());
  for (size_t i = 0; i < HeroPos.size(); ++i)
    if (HeroPos[i] && HeroPos[i]->IsBelow(ray)) return static_cast<int32_t>(i);
  return -1;
}

void HeroFormation::handleOnPress(bool isDown) {
  constexpr double kPause = 0.5;
  if (!acceptsTouches()) return;
  const double now = World::current().clock.time();
  double& next = isDown ? nextPress_ : nextRelease_;
  if (now < next) return endDrag();
  next = now + kPause;
  isDown ? handleOnPressDown() : handleOnPressUp();
}

void HeroFormation::handleOnPressDown() {
  endDrag();
  const int32_t place = placeBelowFinger();
  if (place >= 0 && HeroPos[place]->hero) dragIndex = place;
}

void HeroFormation::handleOnDrag(vec2) {
  if (!acceptsTouches() || dragIndex < 0 || !HeroPos[dragIndex]->hero) return;
  const auto point = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), false);
  if (!point) return;
  HeroPos[dragIndex]->DragTo(*point);
  ifDrag = true;
}

void HeroFormation::handleOnPressUp() {
  const int32_t place = placeBelowFinger();
  if (place >= 0 && !isOpen(place))
    tapLocked(place);
  else if (place >= 0 && ifDrag && dragIndex >= 0 && place != dragIndex)
    dropOn(place);
  else if (place >= 0 && !ifDrag)
    HeroPos[place]->OnClick(place);
  endDrag();
}

void HeroFormation::endDrag() {
  if (dragIndex >= 0 && ifDrag) HeroPos[dragIndex]->HeroPosReset();
  dragIndex = -1;
  ifDrag = false;
}

void HeroFormation::dropOn(int32_t place) {
  clickHeroIndex = place;
  const Hero dragged = heroAt(dragIndex), other = heroAt(place);
  if (!dragged) return;
  HeroPos[dragIndex]->Exchange(*HeroPos[place]);
  dragIndex = -1;
  if (!GameConfigManager::IsGameEditor()) exchange(*dragged, other.get(), place);
}

void HeroFormation::exchange(const HeroData& hero, const HeroData* other, int32_t place) {
  LineupServerMessage::Instance().SendC2S_Hanger_Replace_Lineup(
      targetLineupType, hero.GUID, other ? other->GUID : -1, 0, 0, other ? 0 : place + 1);
}

void HeroFormation::clickHeroPos(int32_t index) {
  clickHeroIndex = index;
  const Hero hero = heroAt(index);
  if (!hero) return tapFree(index);
  const std::vector<Hero> all = LineupHelper::GetHeroDataList(targetLineupType);
  const auto place = std::ranges::find(all, hero);
  if (place == all.end()) return;
  Details details{.HeroData = hero,
      .LineType = targetLineupType,
      .sortedList = all,
      .CurIndex = static_cast<int32_t>(place - all.begin())};
  describe(details);
  screens().Show("Dialog_HeroDetailInfoUI", std::make_shared<Details>(std::move(details)));
}

const MemberTable<HeroFormation> kHeroFormation = Members<&HeroFormation::HeroPos, &HeroFormation::PosState>{};

}  // namespace Ostra
