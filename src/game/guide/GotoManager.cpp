#include "guide/GotoManager.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "field/BattleScene.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "scenes/GameSceneManager.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ExcelData.h"
#include "tables/GotoTableItem.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "world/Log.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

constexpr float kTimeout = 15;  // seconds

KvLib::GameSceneManager& scenes() { return KvLib::GameSceneManager::Instance(); }

// After a visit or a battle, the player must return home through the server, which sends the current data.
bool isAway() { return !PlayerInfo::Instance().IsMyCity() || scenes().Cur<BattleScene>(); }

bool isOnScreen(const GotoItemBase& item) {
  const auto* const screen = dynamic_cast<const GotoItem_OpenUI*>(&item);
  return screen && std::ranges::any_of(screen->UIID, [](const std::string& id) { return screens().IsShow(id); });
}

}  // namespace

GotoManager::GotoManager() {
  scenes().OnLoadFinished += {this, &GotoManager::handleOnLoadFinished};
  PlayerInfo::Instance().OnLogout += {this, &GotoManager::handleOnLogout};
}

void GotoManager::Goto(const std::string& listID, Callback<> onSuccess) {
  const GotoTableItem* const row = ExcelData::GetGotoTableItem(listID);
  Goto(row ? GotoItemHelper::ToGotoItemBase(*row) : nullptr, std::move(onSuccess));
}

void GotoManager::Goto(std::shared_ptr<GotoItemBase> item, Callback<> onSuccess) {
  if (!item) return EventHelper::DoException("gotoItem = null");
  if (IsGotoing()) return EventHelper::DoException("当前正在跳转中..");
  Log::info("跳转:{}", item->ListID);
  const GotoTableItem* const row = item->ListID.empty() ? nullptr : ExcelData::GetGotoTableItem(item->ListID);
  if (row && !row->UnlockParam.empty() && !UnlockFunctionHelper::IsUnlock(row->UnlockParam, true)) return;
  OnGotoSuccess_ = std::move(onSuccess);
  setCurrentGoto(std::move(item));
  reachScene();
}

std::shared_ptr<HeroData> GotoManager::Whom(const std::string& listID) const {
  const GotoTableItem* const row = ExcelData::GetGotoTableItem(listID);
  const auto item = row ? GotoItemHelper::ToGotoItemBase(*row) : nullptr;
  const auto* const special = dynamic_cast<const GotoItem_SpecialRules*>(item.get());
  return special ? heroOf(*special) : nullptr;
}

void GotoManager::setCurrentGoto(std::shared_ptr<GotoItemBase> item) {
  currentGotoItem_ = std::move(item);
  EventHelper::Do(OnGotoStatusChange, IsGotoing());
}

// --- The scene.

void GotoManager::reachScene() {
  if (scenes().Status() == KvLib::LoadGameSceneStatus::Loading) return;  // handleOnLoadFinished continues after loading
  const GameSceneType wanted = currentGotoItem_->GameSceneType;
  const bool toHall = wanted == GameSceneType::InternalScene;
  const GameSceneType scene = toHall ? GameSceneType::PlayerScene : wanted;
  if (wanted == GameSceneType::None) return run();
  if (scene != scenes().CurSceneType() || (scene == GameSceneType::PlayerScene && isAway()))
    return changeScene(scene, toHall);
  const auto city = scenes().Cur<PlayerScene>();
  const bool inHall = ground().InInternal;
  if (city && toHall != inHall && !(inHall && isOnScreen(*currentGotoItem_))) {
    if (toHall)
      city->ChangeToInternal();
    else
      city->ChangeToCity();
  }
  run();
}

void GotoManager::changeScene(GameSceneType scene, bool intoHall) {
  if (std::exchange(hasChangedScene_, true))
    return gotoFail("创建游戏场景失败");  // the first scene change didn't lead to the wanted scene
  if (scene == GameSceneType::PlayerScene && isAway()) return CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  if (!scenes().LoadScene2(scene, scenes().kClouds, {}, intoHall ? Value(true) : Value())) gotoFail("创建游戏场景失败");
}

void GotoManager::handleOnLoadFinished(GameSceneType) {
  // Another scene was loaded while the player was being led to a place in the old scene.
  if (currentGotoRun_) return gotoFail();
  if (IsGotoing()) reachScene();
}

// --- The run in the scene.

void GotoManager::run() {
  currentGotoRun_ = makeGotoRun(currentGotoItem_->GotoType);
  if (!currentGotoRun_)
    return gotoFail(fmt::format("未实现的跳转执行项:{}", static_cast<int32_t>(currentGotoItem_->GotoType)));
  timeout_ = CoolTimeManager::Instance().AddCoolTimeEvent(kTimeout, [this, run = currentGotoRun_->life()] {
    if (run.expired()) return;  // the player arrived in the same step
    // This isn't an error: the player may have closed a screen on the way.
    Log::info("The player wasn't led to '{}' in time", currentGotoItem_->ListID);
    gotoFail();
  });
  const std::shared_ptr<IGotoRun> run = currentGotoRun_;  // keeps the run alive, because Start may end it at once
  run->SetData(currentGotoItem_, {this, &GotoManager::handleOnGotoRunFinished}, [this] { gotoFail(); });
  run->Start();
}

void GotoManager::handleOnGotoRunFinished() {
  EventHelper::Do(OnGotoFinished, currentGotoItem_->ListID);
  EventHelper::Do(OnGotoSuccess_);
  EventHelper::Do(OnGuideRefresh);
  end();
}

void GotoManager::gotoFail(const std::string& why) {
  if (!IsGotoing()) return;
  end();
  if (!why.empty()) EventHelper::DoException(why);
}

void GotoManager::end() {
  hasChangedScene_ = false;
  if (timeout_) CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(timeout_, nullptr));
  if (const auto run = std::exchange(currentGotoRun_, nullptr)) run->Dispose();
  setCurrentGoto(nullptr);
}

const MemberTable<GotoManager> kGotoManager =
    Members<&GotoManager::Instance, taking<const std::string&, Callback<>>(&GotoManager::Goto),
        taking<std::shared_ptr<GotoItemBase>, Callback<>>(&GotoManager::Goto), &GotoManager::Whom,
        &GotoManager::IsGotoing, &GotoManager::currentGotoItem, &GotoManager::OnGotoStatusChange,
        &GotoManager::OnGotoFinished, &GotoManager::OnGuideRefresh>{};

}  // namespace Ostra
