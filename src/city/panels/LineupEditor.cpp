#include "panels/LineupEditor.h"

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

void LineupEditor::onStart() {
  LineupData::Instance().OnUpdateByKey += {this, &LineupEditor::handleOnUpdate_LineupData};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag += {this, &LineupEditor::handleOnDrag};
    surface->onPress += {this, &LineupEditor::handleOnPress};
  }
  initPosState();
  loadHeroes();
}

void LineupEditor::onDestroyed() {
  LineupData::Instance().OnUpdateByKey -= {this, &LineupEditor::handleOnUpdate_LineupData};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag -= {this, &LineupEditor::handleOnDrag};
    surface->onPress -= {this, &LineupEditor::handleOnPress};
  }
}

void LineupEditor::handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&) {
  if (key == targetLineupType) refreshHeros();
}

// --- Heroes in their slots.

LineupEditor::Hero LineupEditor::heroAt(int32_t place) const {
  return LineupHelper::GetHeroDataByAttackIndex(targetLineupType, place + 1);
}

void LineupEditor::initPosState() {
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

void LineupEditor::loadHeroes() {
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

void LineupEditor::refreshHeros() {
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
    place.OnClick = {this, &LineupEditor::clickHeroPos};
  }
}

// --- Touches.

// Returns the index of the slot below the finger; -1: there is no slot.
int32_t LineupEditor::placeBelowFinger() const {
  const Ray ray = CameraMove::Instance()->GetCamera()->screenRay(CameraMove::GetInputPos());
  for (size_t i = 0; i < HeroPos.size(); ++i)
    if (HeroPos[i] && HeroPos[i]->IsBelow(ray)) return static_cast<int32_t>(i);
  return -1;
}

void LineupEditor::handleOnPress(bool isDown) {
  constexpr double kPause = 0.5;
  if (!acceptsTouches()) return;
  const double now = World::current().clock.time();
  double& next = isDown ? nextPress_ : nextRelease_;
  if (now < next) return endDrag();
  next = now + kPause;
  if (isDown)
    handleOnPressDown();
  else
    handleOnPressUp();
}

void LineupEditor::handleOnPressDown() {
  endDrag();
  const int32_t place = placeBelowFinger();
  if (place >= 0 && HeroPos[place]->hero) dragIndex = place;
}

void LineupEditor::handleOnDrag(vec2) {
  if (!acceptsTouches() || dragIndex < 0 || !HeroPos[dragIndex]->hero) return;
  const auto point = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), false);
  if (!point) return;
  HeroPos[dragIndex]->DragTo(*point);
  ifDrag = true;
}

void LineupEditor::handleOnPressUp() {
  if (const Ref<TouchEvent> surface = TouchEvent::Instance(); surface && !surface->IsTap()) return endDrag();
  const int32_t place = placeBelowFinger();
  if (place >= 0 && !isOpen(place))
    tapLocked(place);
  else if (place >= 0 && ifDrag && dragIndex >= 0 && place != dragIndex)
    dropOn(place);
  else if (place >= 0 && !ifDrag)
    HeroPos[place]->OnClick(place);
  endDrag();
}

void LineupEditor::endDrag() {
  if (dragIndex >= 0 && ifDrag) HeroPos[dragIndex]->HeroPosReset();
  dragIndex = -1;
  ifDrag = false;
}

void LineupEditor::dropOn(int32_t place) {
  clickHeroIndex = place;
  const Hero dragged = heroAt(dragIndex), other = heroAt(place);
  if (!dragged) return;
  HeroPos[dragIndex]->Exchange(*HeroPos[place]);
  dragIndex = -1;
  if (!GameConfigManager::IsGameEditor()) exchange(*dragged, other.get(), place);
}

void LineupEditor::exchange(const HeroData& hero, const HeroData* other, int32_t place) {
  LineupServerMessage::Instance().SendC2S_Hanger_Replace_Lineup(
      targetLineupType, hero.GUID, other ? other->GUID : -1, 0, 0, other ? 0 : place + 1);
}

void LineupEditor::clickHeroPos(int32_t index) {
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

const MemberTable<LineupEditor> kLineupEditor = Members<&LineupEditor::HeroPos, &LineupEditor::PosState>{};

}  // namespace Ostra
