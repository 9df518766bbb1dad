#include "tables/ReckonByTimeModel.h"

#include <charconv>

#include "core/Session.h"

namespace Ostra {

ReckonByTimeModel::ReckonByTimeModel(Callback<> finishAction)
    : StartTime(session().serverNow()),
      FinishTime(StartTime),
      OnFinish(std::move(finishAction)),
      coolTime_(std::make_shared<CoolTimeInfo>()) {
  coolTime_->CoolTime = 86400;
  coolTime_->IsLoop = true;
  coolTime_->OnTime = Callback<float>(this, &ReckonByTimeModel::refresh);
}

ReckonByTimeModel::ReckonByTimeModel(std::string_view startMilliseconds, int32_t seconds)
    : ReckonByTimeModel(Callback<>()) {
  int64_t start = 0;
  const char* const end = startMilliseconds.data() + startMilliseconds.size();
  if (std::from_chars(startMilliseconds.data(), end, start).ptr != end || startMilliseconds.empty())
    throw Error("The start time of a countdown is '{}'. It must be in milliseconds since 1970.", startMilliseconds);
  StartTime = TimeHelper::JavaLongTimeToDateTime(start);
  FinishTime = StartTime + std::chrono::seconds(seconds);
  Start();
}

ReckonByTimeModel::~ReckonByTimeModel() {
  if (World::current().playing()) CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTime_);
}

void ReckonByTimeModel::Start() {
  isStart_ = true;
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTime_);
}

void ReckonByTimeModel::StopNow() {
  isStart_ = false;
  CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTime_);
  StartTime = FinishTime = session().serverNow();
  OnFinish = {};
}

TimeSpan ReckonByTimeModel::LeftTime() const { return FinishTime - session().serverNow(); }

double ReckonByTimeModel::GetAllSecond() const { return std::chrono::duration<double>(FinishTime - StartTime).count(); }

void ReckonByTimeModel::refresh(float left) {
  if (!isStart_ || static_cast<int32_t>(left) == lastSecond_) return;
  lastSecond_ = static_cast<int32_t>(left);
  if (LeftTime() > TimeSpan(0)) return;
  isStart_ = false;
  const std::weak_ptr<const char> exists = exists_;
  const Callback<> onFinish = OnFinish;
  onFinish();
  if (!exists.expired()) StopNow();  // the callback may have destroyed this object
}

const MemberTable<ReckonByTimeModel> kReckonByTimeModel = {
    Members<&ReckonByTimeModel::StartTime, &ReckonByTimeModel::FinishTime, &ReckonByTimeModel::OnFinish,
        &ReckonByTimeModel::Start, &ReckonByTimeModel::StopNow, &ReckonByTimeModel::LeftTime,
        &ReckonByTimeModel::GetLeftTime, &ReckonByTimeModel::GetAllSecond>{},
    {"Of", &made<ReckonByTimeModel, Callback<>>},
    {"Of", &made<ReckonByTimeModel, std::string_view, int32_t>},
};

}  // namespace Ostra
