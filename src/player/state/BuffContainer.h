#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "tables/RealTimer.h"
#include "values/Event.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// A buff that the server granted for some time. Times are milliseconds since 1970 in UTC.
struct BuffData {
  int64_t instanceId = 0;
  int64_t startTime = 0, endTime = 0;  // an end of 0 never comes
  std::string scope;
  std::string codename;  // what it acts on: one of UserBuff::BuffAction
  std::string buffId;    // of the table Buff

  Event<int64_t> OnTime;  // whole seconds left
  Event<> OnRemove;

  TimeSpan RemainTime() const { return remainTime_; }
  void refreshRemainTime();
  void AddEndTime(int32_t days, int32_t hours, int32_t minutes, int32_t seconds, int32_t milliseconds);

private:
  TimeSpan remainTime_{};
};

// The timed buffs of the player, or of one building, by what they act on. Those whose time is over leave by themselves.
class BuffContainer : public Bindable {
public:
  using Buff = std::shared_ptr<BuffData>;

  BuffContainer() = default;
  BuffContainer(const BuffContainer&) = delete;

  Event<const Buff&> OnAddBuff, OnRemoveBuff;
  Event<> OnLoad;  // all are new: OnAddBuff told of those that are there, nobody of those that are not

  void LoadBuffData(const Json& buffs);  // in place of those it has; what is no list holds none
  void AddBuff(const Buff& buff);
  void AddBuffs(const std::vector<Buff>& buffs);
  void RemoveBuff(const Buff& buff);
  Buff GetBuffByAction(const std::string& action) const;  // the first, or none
  std::vector<Buff> GetBuffsByAction(const std::string& action) const;
  const OrderedMap<std::string, std::vector<Buff>>& GetAll() const { return buffs_; }
  void ClearAllBuffs(bool isRemoveFromManager);  // tells nobody
  void Update();

private:
  friend class BuffManager;
  OrderedMap<std::string, std::vector<Buff>> buffs_;
  bool isWatched_ = false;
};

// Looks once a second at the time of all buffs.
class BuffManager final : public Singleton<BuffManager>, public RealTimerListener {
public:
  BuffManager() { RealTimer::Instance().AddListener(this); }
  ~BuffManager() { RealTimer::Instance().RemoveListener(this); }

  void AddBuffContainer(BuffContainer& container);
  void RemoveBuffContainer(BuffContainer& container);
  void ClearAllContainers();  // empties them, too
  void RealTimerUpdate(TimeSpan delta) override;

private:
  struct Watched {
    BuffContainer* container;
    std::weak_ptr<const void> life;
  };
  std::vector<BuffContainer*> living();
  std::vector<Watched> containers_;
};

namespace GameData {

// The player's own timed buffs.
class ServerBuffData : public BuffContainer, public Singleton<ServerBuffData> {
public:
  Buff GetByBuffListID(const std::string& listID) const;  // of the table Buff; the first, or none
};

}  // namespace GameData
}  // namespace Ostra
