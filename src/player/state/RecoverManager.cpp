#include "state/RecoverManager.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "rules/RefillingPoints.h"
#include "state/HintSystemManager.h"
#include "state/PlayerData.h"
#include "state/UserBuffManager.h"
#include "tables/ExcelData.h"
#include "tables/att_recover_autoTableItem.h"

namespace Ostra {

namespace {

constexpr float kDay = 24 * 60 * 60;

}  // namespace

RecoverManager* RecoverManager::Of(std::string_view type) {
  if (type == TokenType::Pnt_AP) return &PlayerApRecoverManager::Instance();
  if (type == TokenType::Pnt_EP) return &PlayerEpRecoverManager::Instance();
  if (type == TokenType::Pnt_FP) return &PlayerFpRecoverManager::Instance();
  return nullptr;
}

int32_t RecoverManager::missingPoints() const { return player().GetTokMax(RecoverType) - player().GetTok(RecoverType); }

void RecoverManager::CheckRecoverState(bool isLogin) {
  if (!isLogin && !IsRunning()) player().SetRecovered(RecoverType, session().serverNow());
  if (missingPoints() > 0) {
    if (!IsRunning()) start();
    updateSeconds();
  } else if (IsRunning()) {
    stop();
    EventHelper::Do(OnRefershLeftTime, 0, 0);
  }
  afterCheck();
}

void RecoverManager::start() {
  coolTime_ = std::make_shared<CoolTimeInfo>();
  coolTime_->CoolTime = kDay;
  coolTime_->IsLoop = true;
  coolTime_->OnTime = {this, &RecoverManager::handleOnTime};
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTime_);
}

void RecoverManager::stop() {
  CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(coolTime_, nullptr));
  recoverSeconds_ = recoverAllAddSeconds_ = 0;
}

void RecoverManager::updateSeconds() {
  const att_recover_autoTableItem* const row = ExcelData::Getatt_recover_autoTableItem(RecoverType);
  if (!row) return;
  spaceSeconds_ = spaceSeconds(*row);
  const int32_t points = std::max(1, row->RecoverPoint);
  recoverAllAddSeconds_ = spaceSeconds_ * ((missingPoints() - 1 + points) / points - 1);
}

int32_t RecoverManager::spaceSeconds(const att_recover_autoTableItem& row) const { return row.RecoverIntervalMin * 60; }

void RecoverManager::handleOnTime(float left) {
  const int32_t second = toInt(left);
  if (std::exchange(lastSeconds_, second) == second) return;
  const auto passed = session().serverNow() - player().GetPoints(RecoverType).recovered;
  const int64_t passedSeconds = std::chrono::duration_cast<std::chrono::seconds>(passed).count();
  recoverSeconds_ = static_cast<int32_t>(std::clamp<int64_t>(spaceSeconds_ - passedSeconds, 0, spaceSeconds_));
  if (recoverSeconds_ < 1) refillPoints();
  EventHelper::Do(OnRefershLeftTime, recoverSeconds_, recoverSeconds_ + recoverAllAddSeconds_);
}

void RecoverManager::RefillDue() {
  const auto passed = session().serverNow() - player().GetPoints(RecoverType).recovered;
  if (IsRunning() && passed >= std::chrono::seconds(spaceSeconds_)) refillPoints();
}

void RecoverManager::refillPoints() {
  EventHelper::Do(OnRefershLeftTime, 0, recoverAllAddSeconds_);
  const att_recover_autoTableItem* const row = ExcelData::Getatt_recover_autoTableItem(RecoverType);
  if (!row) return stop();
  // Also adds the refills that the countdown missed while the device was suspended. The server uses the same rule.
  const auto& held = player().GetPoints(RecoverType);
  const rules::RefillingPoints now = rules::refilled({held.num, held.recovered}, held.max, row->RecoverPoint,
      std::chrono::seconds(spaceSeconds_), session().serverNow());
  player().SetRecovered(RecoverType, now.recovered);
  player().AddTok(RecoverType, now.num - held.num);
}

PlayerEpRecoverManager::PlayerEpRecoverManager() : RecoverManager("Pnt_EP") {
  UserBuff::UserBuffManager::Instance().OnUpdate += {this, &PlayerEpRecoverManager::handleOnUpdate_UserBuffManager};
}

void PlayerEpRecoverManager::handleOnUpdate_UserBuffManager() {
  if (player().IsLogin()) CheckRecoverState(false);
}

int32_t PlayerEpRecoverManager::spaceSeconds(const att_recover_autoTableItem& row) const {
  const UserBuff::BuffItem buff = UserBuff::UserBuffManager::Instance().GetBuffItem(UserBuff::BuffAction::EPRecover);
  if (buff.SetValue != 0) return toInt(buff.SetValue);  // SetValue is in seconds, AddValue is in minutes
  return toInt((1 + buff.AddRate) * (buff.AddValue + static_cast<float>(row.RecoverIntervalMin)) * 60);
}

void PlayerFpRecoverManager::afterCheck() { HintSystemManager::Instance().CheckFeatEventHint(); }

const MemberTable<RecoverManager> kRecoverManager = Members<&RecoverManager::Of, &RecoverManager::RecoverType,
    &RecoverManager::OnRefershLeftTime, &RecoverManager::RecoverSeconds, &RecoverManager::RecoverAllAddSeconds,
    &RecoverManager::IsRunning, &RecoverManager::CheckRecoverState>{};
const MemberTable<PlayerApRecoverManager, RecoverManager> kPlayerApRecoverManager =
    Members<&PlayerApRecoverManager::Instance>{};
const MemberTable<PlayerEpRecoverManager, RecoverManager> kPlayerEpRecoverManager =
    Members<&PlayerEpRecoverManager::Instance>{};
const MemberTable<PlayerFpRecoverManager, RecoverManager> kPlayerFpRecoverManager =
    Members<&PlayerFpRecoverManager::Instance>{};

}  // namespace Ostra
