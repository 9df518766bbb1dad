#include "panels/InternalHeroCtrl.h"

#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "buildings/CityScreenParams.h"
#include "camera/CameraMove.h"
#include "core/GameConfigManager.h"
#include "core/KvEventManager.h"
#include "ground/Ground.h"
#include "heroes/HeroPosHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/LineupServerMessage.h"
#include "heroes/PlayerHeroData.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/InternalHeroPos.h"
#include "panels/InternalHeroPosState.h"
#include "state/CityHandOvers.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Texts.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"

namespace Ostra {

using GameData::LineupData;

// ---- Whom it hears

template <class Act>
void InternalHeroCtrl::eachNews(const Act& act) {
  act("InternalHeroCtrl.OnLineDownBattleCard", &InternalHeroCtrl::handleOnLineDownBattleCard);
  act("InternalHeroCtrl.ShowFollowObject", &InternalHeroCtrl::OnShowBloodUI);
  act("InternalHeroCtrl.RefreshHeroInfo", &InternalHeroCtrl::OnRefrshHeroInfo);
  act("InternalHeroCtrl.OnChangeClickPos", &InternalHeroCtrl::OnChangeClickPos);
}

void InternalHeroCtrl::onCreated() {
  eachNews([this](const char* path, auto method) { KvEventManager::Inst().AddEventHandler(path, {this, method}); });
}

void InternalHeroCtrl::onStart() {
  LineupData::Instance().OnUpdateByKey += {this, &InternalHeroCtrl::handleOnUpdate_LineupData};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag += {this, &InternalHeroCtrl::handleOnDrag};
    surface->onPress += {this, &InternalHeroCtrl::handleOnPress};
  }
  initPosState();
  loadHeroes();
}

void InternalHeroCtrl::onDestroyed() {
  eachNews([this](const char* path, auto method) { KvEventManager::Inst().RemoveEventHandler(path, {this, method}); });
  LineupData::Instance().OnUpdateByKey -= {this, &InternalHeroCtrl::handleOnUpdate_LineupData};
  screens().OnShowUIFinished -= {this, &InternalHeroCtrl::refreshWithBars};
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onDrag -= {this, &InternalHeroCtrl::handleOnDrag};
    surface->onPress -= {this, &InternalHeroCtrl::handleOnPress};
  }
}

void InternalHeroCtrl::handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&) {
  if (key == targetLineupType) refreshHeros();
}

void InternalHeroCtrl::handleOnLineDownBattleCard(const ValueList& id) {
  const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(id.at(0).whole());
  if (!hero) return;
  const int32_t place = LineupData::Instance().GetAttackIndex(targetLineupType, hero->GUID);
  LineupHelper::UpdateTargetLineupAndOtherLineup(targetLineupType, 0, place);
  screens().Close("Dialog_HeroDetailInfoUI");
}

void InternalHeroCtrl::OnShowBloodUI(const ValueList& isShown) {
  if (const Ref<Panel_BloodControllerScript> panel = Panel_BloodControllerScript::Instance())
    panel->ShowFollowObject(isShown.at(0).as<bool>());
}

// Their tags hang in that screen. Who enters the game here has it some frames later.
void InternalHeroCtrl::OnRefrshHeroInfo(const ValueList&) {
  refreshHeros();
  if (!Panel_BloodControllerScript::Instance())
    screens().OnShowUIFinished += {this, &InternalHeroCtrl::refreshWithBars};
}

void InternalHeroCtrl::refreshWithBars(std::string uiID) {
  if (uiID != "Panel_BloodController") return;
  screens().OnShowUIFinished -= {this, &InternalHeroCtrl::refreshWithBars};
  refreshHeros();
}

// ---- Who stands where

void InternalHeroCtrl::initPosState() {
  for (const Ref<InternalHeroPos>& place : HeroPos) {
    if (!place) continue;
    const Ref<Object> marker = instantiate(PosState->object(), &place->object());
    marker->transform.reset();
    marker->transform.setLocalPosition({0.5f, 0, 0.5f});
    marker->setActive(true);
    place->PosState = marker->component<InternalHeroPosState>();
  }
}

void InternalHeroCtrl::loadHeroes() {
  std::vector<std::string> models;
  for (const LineupHelper::Hero& hero : LineupHelper::GetHeroDataList(targetLineupType))
    if (hero) models.push_back(hero->Model);
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::HeroModel, .FileNames = models}});
  loading->OnStatusChange += [self = Ref(this)](IProgressItemBase& item) {
    if (self && item.Status() == Progress::ProgressItemStatus::Finished) self->refreshHeros();
  };
  loading->Start(true);
}

void InternalHeroCtrl::refreshHeros() {
  for (size_t i = 0; i < HeroPos.size(); ++i) {
    if (!HeroPos[i]) continue;
    InternalHeroPos& place = *HeroPos[i];
    const int32_t index = static_cast<int32_t>(i);
    if (!HeroPosHelper::GetCoudUsePos(index + 1)) {
      place.RefreshLockState(index);
      continue;
    }
    const LineupHelper::Hero hero = LineupHelper::GetHeroDataByAttackIndex(targetLineupType, index + 1);
    const auto altar = hero ? std::make_shared<BuildingData>() : nullptr;
    if (altar) altar->FillFromHeroData(hero);
    place.RefreshHeroInfo(index, altar);
    place.OnClick = {this, &InternalHeroCtrl::clickHeroPos};
  }
}

// ---- A finger comes down, moves and goes

// -1: none.
int32_t InternalHeroCtrl::placeBelowFinger() const {
  const Ray ray = CameraMove::Instance()->GetCamera()->screenRay(CameraMove::GetInputPos());
  for (size_t i = 0; i < HeroPos.size(); ++i)
    if (HeroPos[i] && HeroPos[i]->IsBelow(ray)) return static_cast<int32_t>(i);
  return -1;
}

void InternalHeroCtrl::handleOnPress(bool isDown) {
  constexpr double kPause = 0.5;
  if (!ground().InInternal) return;
  const double now = World::current().clock.time();
  double& next = isDown ? nextPress_ : nextRelease_;
  if (now < next) return letGo();
  next = now + kPause;
  isDown ? handleOnPressDown() : handleOnPressUp();
}

void InternalHeroCtrl::handleOnPressDown() {
  letGo();
  const int32_t place = placeBelowFinger();
  if (place >= 0 && HeroPos[place]->hero) dragIndex = place;
}

void InternalHeroCtrl::handleOnDrag(vec2) {
  if (!ground().InInternal || dragIndex < 0 || !HeroPos[dragIndex]->hero) return;
  const auto point = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), false);
  if (!point) return;
  HeroPos[dragIndex]->DragTo(*point);
  ifDrag = true;
}

void InternalHeroCtrl::handleOnPressUp() {
  const int32_t place = placeBelowFinger();
  const bool isUsable = place >= 0 && HeroPosHelper::GetCoudUsePos(place + 1);
  if (place >= 0 && !isUsable) sayWhatOpens(place);
  if (isUsable && ifDrag && dragIndex >= 0 && place != dragIndex) {
    clickHeroIndex = place;
    handleOnReplaceBattleCard();
  } else if (isUsable && !ifDrag) {
    HeroPos[place]->OnClick(place);
  }
  letGo();
}

void InternalHeroCtrl::letGo() {
  if (dragIndex >= 0 && ifDrag) HeroPos[dragIndex]->HeroPosReset();
  dragIndex = -1;
  ifDrag = false;
}

void InternalHeroCtrl::handleOnReplaceBattleCard() {
  const auto standing = [this](int32_t place) {
    return LineupHelper::GetHeroDataByAttackIndex(targetLineupType, place + 1);
  };
  const LineupHelper::Hero dragged = standing(dragIndex), other = standing(clickHeroIndex);
  if (!dragged) return;
  HeroPos[dragIndex]->Exchange(*HeroPos[clickHeroIndex]);
  dragIndex = -1;
  if (GameConfigManager::IsGameEditor()) return;
  LineupServerMessage& server = LineupServerMessage::Instance();
  if (other)
    server.SendC2S_Hanger_Replace_Lineup(targetLineupType, dragged->GUID, other->GUID, 0, 0, 0);
  else
    server.SendC2S_Hanger_Replace_Lineup(targetLineupType, dragged->GUID, -1, 0, 0, clickHeroIndex + 1);
}

void InternalHeroCtrl::clickHeroPos(int32_t index) {
  using HotScript::UI::Param::Dialog_HeroDetailInfoUIParam;
  clickHeroIndex = index;
  const LineupHelper::Hero hero = LineupHelper::GetHeroDataByAttackIndex(targetLineupType, index + 1);
  if (!hero) return void(screens().Show("Dialog_HeroListUI", 1, index + 1));
  const std::vector<LineupHelper::Hero> all = LineupHelper::GetHeroDataList(targetLineupType);
  const auto place = std::ranges::find(all, hero);
  if (place == all.end()) return;
  screens().Show("Dialog_HeroDetailInfoUI",
      std::make_shared<Dialog_HeroDetailInfoUIParam>(Dialog_HeroDetailInfoUIParam{.HeroData = hero,
          .LineType = targetLineupType,
          .sortedList = all,
          .CurIndex = static_cast<int32_t>(place - all.begin()),
          .ShowChangeBtn = true}));
}

void InternalHeroCtrl::sayWhatOpens(int32_t index) const {
  const int32_t level = HeroPosHelper::GetLockFeatLevel(index + 1);
  if (GameData::PlayerData::Instance().FeatLevel() >= level) return;
  const Feat_levelTableItem* const row = ExcelData::GetFeat_levelTableItem(std::to_string(level));
  if (row) screens().DriftAlert(textOf("UI_Msg_00", {textOf(row->NameTextID)}));
  cityHandOvers().goTo("Goto_UnlockPosition");
}

const Described<InternalHeroCtrl> kInternalHeroCtrl =
    Members<&InternalHeroCtrl::HeroPos, &InternalHeroCtrl::PosState>{};

}  // namespace Ostra
