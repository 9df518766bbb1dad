#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "values/Event.h"
#include "world/Clock.h"

namespace Ostra {

struct att_recover_autoTableItem;

// Counts down to the next points of one kind, and adds them, until they are full. The server reckons the same; what it
// says holds.
class RecoverManager : public Bindable {
public:
  static RecoverManager* Of(std::string_view type);  // none for what is no point
  virtual ~RecoverManager() = default;

  const std::string RecoverType;              // "Pnt_AP"
  Event<int32_t, int32_t> OnRefershLeftTime;  // each second: seconds to the next points, and until they are full
  int32_t RecoverSeconds() const { return recoverSeconds_; }
  int32_t RecoverAllAddSeconds() const { return recoverAllAddSeconds_; }  // beyond those
  bool IsRunning() const { return coolTime_ != nullptr; }

  // Whenever points or capacity have changed. After a login the count goes on from where the server has it, otherwise
  // it begins when the first point is missing.
  void CheckRecoverState(bool isLogin);

protected:
  explicit RecoverManager(std::string type) : RecoverType(std::move(type)) {}
  virtual int32_t spaceSeconds(const att_recover_autoTableItem& row) const;  // between two
  virtual void afterCheck() {}

private:
  int32_t missing() const;
  void start();
  void stop();
  void reckon();
  void handleOnTime(float left);
  void recover();

  std::shared_ptr<CoolTimeInfo> coolTime_;  // none while the points are full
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
  int32_t spaceSeconds(const att_recover_autoTableItem& row) const override;  // buffs shorten it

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
