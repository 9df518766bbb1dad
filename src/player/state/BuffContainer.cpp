#include "state/BuffContainer.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/Session.h"
#include "state/JsonNeeds.h"
#include "state/PlayerDataReset.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"

namespace Ostra {

const PlayerDataReset kBuffs({.clear = [] { BuffManager::Instance().ClearAllContainers(); }});

void BuffData::refreshRemainTime() {
  remainTime_ = TimeHelper::JavaLongTimeToDateTime(endTime) - session().serverNow();
  EventHelper::Do(OnTime, std::chrono::duration_cast<std::chrono::seconds>(remainTime_).count());
}

void BuffData::AddEndTime(int32_t days, int32_t hours, int32_t minutes, int32_t seconds, int32_t milliseconds) {
  endTime += (((int64_t{days} * 24 + hours) * 60 + minutes) * 60 + seconds) * 1000 + milliseconds;
}

void BuffContainer::LoadBuffData(const Json& buffs) {
  buffs_.clear();
  if (const JsonArray* const list = buffs.if_array())
    for (const Json& entry : *list) {
      const auto buff = std::make_shared<BuffData>();
      buff->instanceId = needLong(entry, "instanceId");
      buff->startTime = needLong(entry, "startTime");
      buff->endTime = needLong(entry, "endTime");
      buff->scope = needText(entry, "scope");
      buff->codename = needText(entry, "codename");
      buff->buffId = needText(entry, "buffId");
      AddBuff(buff);
    }
  if (!isWatched_) BuffManager::Instance().AddBuffContainer(*this);
  EventHelper::Do(OnLoad);
}

void BuffContainer::AddBuff(const Buff& buff) {
  buffs_[buff->codename].push_back(buff);
  if (buff->endTime > 0) buff->refreshRemainTime();
  EventHelper::Do(OnAddBuff, buff);
}
void BuffContainer::AddBuffs(const std::vector<Buff>& buffs) {
  for (const Buff& buff : buffs) AddBuff(buff);
}

void BuffContainer::RemoveBuff(const Buff& buff) {
  std::vector<Buff>* const held = buffs_.find(buff->codename);
  if (!held || held->empty()) return;
  const Buff removed = buff;  // copied, because the argument may refer to an entry of the list
  std::erase(*held, removed);
  EventHelper::Do(OnRemoveBuff, removed);
  EventHelper::Do(removed->OnRemove);
}

BuffContainer::Buff BuffContainer::GetBuffByAction(const std::string& action) const {
  const std::vector<Buff>* const held = buffs_.find(action);
  return held && !held->empty() ? held->front() : nullptr;
}
std::vector<BuffContainer::Buff> BuffContainer::GetBuffsByAction(const std::string& action) const {
  const std::vector<Buff>* const held = buffs_.find(action);
  return held ? *held : std::vector<Buff>();
}

void BuffContainer::ClearAllBuffs(bool isRemoveFromManager) {
  buffs_.clear();
  if (isWatched_ && isRemoveFromManager) BuffManager::Instance().RemoveBuffContainer(*this);
  isWatched_ = false;
}

void BuffContainer::Update() {
  std::vector<Buff> timed;  // copied, because listeners may change the lists
  for (const auto& [action, held] : buffs_)
    std::copy_if(
        held.rbegin(), held.rend(), std::back_inserter(timed), [](const Buff& buff) { return buff->endTime > 0; });
  for (const Buff& buff : timed) {
    buff->refreshRemainTime();
    if (buff->RemainTime().count() <= 0) RemoveBuff(buff);
  }
}

std::vector<BuffContainer*> BuffManager::aliveContainers() {
  std::erase_if(containers_, [](const WeakContainerReference& watched) { return watched.life.expired(); });
  std::vector<BuffContainer*> all;
  for (const WeakContainerReference& watched : containers_) all.push_back(watched.container);
  return all;
}

void BuffManager::AddBuffContainer(BuffContainer& container) {
  const auto all = aliveContainers();
  if (std::ranges::find(all, &container) == all.end()) containers_.push_back({&container, container.life()});
  container.isWatched_ = true;
}

void BuffManager::RemoveBuffContainer(BuffContainer& container) {
  std::erase_if(containers_, [&](const WeakContainerReference& watched) { return watched.container == &container; });
  container.isWatched_ = false;
}

void BuffManager::ClearAllContainers() {
  for (BuffContainer* const container : aliveContainers()) container->ClearAllBuffs(false);
  containers_.clear();
}

void BuffManager::RealTimerUpdate(TimeSpan) {
  for (const WeakContainerReference& watched : std::vector(containers_))
    if (const auto alive = watched.life.lock()) watched.container->Update();
}

namespace GameData {

BuffContainer::Buff ServerBuffData::GetByBuffListID(const std::string& listID) const {
  const BuffTableItem* const row = ExcelData::HasBuffListID(listID) ? ExcelData::GetBuffTableItem(listID) : nullptr;
  if (!row) return nullptr;
  for (const Buff& buff : GetBuffsByAction(row->Action))
    if (buff->buffId == listID) return buff;
  return nullptr;
}

const MemberTable<BuffData> kBuffData = Members<&BuffData::instanceId, &BuffData::startTime, &BuffData::endTime,
    &BuffData::scope, &BuffData::codename, &BuffData::buffId, &BuffData::OnTime, &BuffData::OnRemove,
    &BuffData::RemainTime, &BuffData::refreshRemainTime, &BuffData::AddEndTime>{};

const MemberTable<BuffContainer> kBuffContainer = Members<&BuffContainer::OnAddBuff, &BuffContainer::OnRemoveBuff,
    &BuffContainer::OnLoad, &BuffContainer::LoadBuffData, &BuffContainer::AddBuff, &BuffContainer::AddBuffs,
    &BuffContainer::RemoveBuff, &BuffContainer::GetBuffByAction, &BuffContainer::GetBuffsByAction,
    &BuffContainer::GetAll, &BuffContainer::ClearAllBuffs, &BuffContainer::Update>{};

const MemberTable<ServerBuffData, BuffContainer> kServerBuffData =
    Members<&ServerBuffData::Instance, &ServerBuffData::GetByBuffListID>{};

}  // namespace GameData
}  // namespace Ostra
