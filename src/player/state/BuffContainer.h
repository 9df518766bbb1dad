#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "tables/RealTimer.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

// A timed buff from the server. Times are in milliseconds since 1970 in UTC.
struct BuffData {
  int64_t instanceId = 0;
  int64_t startTime = 0, endTime = 0;  // endTime 0: never ends
  std::string scope;
  std::string codename;  // the effect: one of UserBuff::BuffAction
  std::string buffId;    // id of a row in the table Buff

  Event<int64_t> OnTime;  // receives the whole seconds that are left
  Event<> OnRemove;

  TimeSpan RemainTime() const { return remainTime_; }
  void refreshRemainTime();
  void AddEndTime(int32_t days, int32_t hours, int32_t minutes, int32_t seconds, int32_t milliseconds);

private:
  TimeSpan remainTime_{};
};

// Timed buffs from the server, grouped by effect. Expired buffs are removed automatically. The only container is
// ServerBuffData. The buffs of a building are in BuildingData::BuffList.
class BuffContainer : public CallbackReceiver {
public:
  using Buff = std::shared_ptr<BuffData>;

  BuffContainer() = default;
  BuffContainer(const BuffContainer&) = delete;

  Event<const Buff&> OnAddBuff, OnRemoveBuff;
  // All buffs were replaced. OnAddBuff was raised for each new buff. OnRemoveBuff wasn't raised for the previous buffs.
  Event<> OnLoad;

  void LoadBuffData(const Json& buffs);  // replaces all buffs; if `buffs` isn't a list, only removes the previous buffs
  void AddBuff(const Buff& buff);
  void AddBuffs(const std::vector<Buff>& buffs);
  void RemoveBuff(const Buff& buff);
  // Returns the first buff with this effect; null: there is none.
  Buff GetBuffByAction(const std::string& action) const;
  std::vector<Buff> GetBuffsByAction(const std::string& action) const;
  const OrderedMap<std::string, std::vector<Buff>>& GetAll() const { return buffs_; }
  // Removes all buffs without raising events. If `isRemoveFromManager` is true, BuffManager stops checking this
  // container for expired buffs.
  void ClearAllBuffs(bool isRemoveFromManager);
  void Update();

private:
  friend class BuffManager;
  OrderedMap<std::string, std::vector<Buff>> buffs_;
  bool isWatched_ = false;
};

// Checks once per second which buffs have expired.
class BuffManager final : public Singleton<BuffManager>, public RealTimerListener {
public:
  BuffManager() { RealTimer::Instance().AddListener(this); }
  ~BuffManager() { RealTimer::Instance().RemoveListener(this); }

  void AddBuffContainer(BuffContainer& container);
  void RemoveBuffContainer(BuffContainer& container);
  void ClearAllContainers();  // also removes all buffs
  void RealTimerUpdate(TimeSpan delta) override;

private:
  struct WeakContainerReference {
    BuffContainer* container;
    std::weak_ptr<const void> life;
  };
  std::vector<BuffContainer*> aliveContainers();
  std::vector<WeakContainerReference> containers_;
};

namespace GameData {

// The player's timed buffs.
class ServerBuffData : public BuffContainer, public Singleton<ServerBuffData> {
public:
  // Returns the first buff with this row of the table Buff; null: there is none.
  Buff GetByBuffListID(const std::string& listID) const;
};

}  // namespace GameData
}  // namespace Ostra
