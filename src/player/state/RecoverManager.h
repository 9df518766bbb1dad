#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

struct att_recover_autoTableItem;

// Refills one kind of points at regular intervals until they are full. The server computes the same refills, and its
// value overrides this one.
class RecoverManager : public CallbackReceiver {
public:
  // `type` is "Pnt_AP", "Pnt_EP" or "Pnt_FP"; returns null for other types.
  static RecoverManager* Of(std::string_view type);
  virtual ~RecoverManager() = default;

  const std::string RecoverType;  // the kind of points, such as "Pnt_AP" for action points
  // Raised each second while points are missing. Receives the seconds until the next refill and until the points are
  // full.
  Event<int32_t, int32_t> OnRefershLeftTime;
  int32_t RecoverSeconds() const { return recoverSeconds_; }
  // Seconds from the next refill until the points are full.
  int32_t RecoverAllAddSeconds() const { return recoverAllAddSeconds_; }
  bool IsRunning() const { return coolTime_ != nullptr; }

  // Call it after each change of the points or their capacity. Starts the countdown if points are missing, and stops it
  // if they are full. If `isLogin` is true, the countdown continues from the last refill that the server reported.
  // Otherwise a new countdown starts now, unless one is running.
  void CheckRecoverState(bool isLogin);
  // Adds the refills that are due now. Call it before points are spent: after a sleep of the device, the countdown
  // hasn't added the missed refills yet, and would later refill the spent points, too.
  void RefillDue();

protected:
  explicit RecoverManager(std::string type) : RecoverType(std::move(type)) {}
  virtual int32_t spaceSeconds(const att_recover_autoTableItem& row) const;  // seconds between two refills
  virtual void afterCheck() {}

private:
  int32_t missingPoints() const;
  void start();
  void stop();
  void updateSeconds();
  void handleOnTime(float left);
  void refillPoints();

  std::shared_ptr<CoolTimeInfo> coolTime_;  // the timer that refills the points; null: the points are full
  int32_t spaceSeconds_ = 0, recoverSeconds_ = 0, recoverAllAddSeconds_ = 0;
  int32_t lastSeconds_ = -1;
};

class PlayerApRecoverManager : public RecoverManager, public Singleton<PlayerApRecoverManager> {
public:
  PlayerApRecoverManager() : RecoverManager("Pnt_AP") {}
};

class PlayerEpRecoverManager : public RecoverManager, public Singleton<PlayerEpRecoverManager> {
public:
  PlayerEpRecoverManager();

protected:
  // Returns the seconds between two refills of the exploration points. Buffs can shorten this time.
  int32_t spaceSeconds(const att_recover_autoTableItem& row) const override;

private:
  void handleOnUpdate_UserBuffManager();
};

class PlayerFpRecoverManager : public RecoverManager, public Singleton<PlayerFpRecoverManager> {
public:
  PlayerFpRecoverManager() : RecoverManager("Pnt_FP") {}

protected:
  void afterCheck() override;
};

}  // namespace Ostra
