#include "core/Progress.h"

#include <algorithm>

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/RunTimer.h"
#include "core/ThreadRun.h"

namespace Ostra {

namespace Progress {

namespace {

// Keeps running tasks alive.
struct MultiFrameTasks {
  std::vector<std::shared_ptr<ProgressItemBase>> tasks;
};

}  // namespace

void ProgressItemBase::Start(bool autoDispose) {
  if (status_ != ProgressItemStatus::Init) return;
  autoDispose_ = autoDispose;
  service<MultiFrameTasks>().tasks.push_back(shared_from_this());
  setStatus(ProgressItemStatus::Run);
  if (status_ != ProgressItemStatus::Run) return;  // a listener stopped it
  RunTimer::Instance().OnUpdate += {this, &ProgressItemBase::onUpdate};
  try {
    start();
  } catch (const std::exception& error) {
    EventHelper::DoException("Starting a {}: {}", readableTypeName(typeid(*this)), error.what());
    Stop();
  }
}

void ProgressItemBase::Stop() {
  setStatus(ProgressItemStatus::Stop);
  stop();
}

void ProgressItemBase::Dispose() {
  if (status_ == ProgressItemStatus::Init || status_ == ProgressItemStatus::Run) Stop();
  if (status_ == ProgressItemStatus::Dispose) return;
  setStatus(ProgressItemStatus::Dispose);
  dispose();
}

void ProgressItemBase::onUpdate() {
  try {
    work();
    failures_ = 0;
  } catch (const std::exception& error) {
    EventHelper::DoException("Working on a {}: {}", readableTypeName(typeid(*this)), error.what());
    if (++failures_ >= kMaxFailures) Stop();
  }
}

void ProgressItemBase::setStatus(ProgressItemStatus value) {
  if (value <= status_ || (status_ == ProgressItemStatus::Finished && value == ProgressItemStatus::Stop)) return;
  status_ = value;
  const bool isOver = value == ProgressItemStatus::Finished || value == ProgressItemStatus::Stop;
  if (isOver) {
    const auto self = shared_from_this();
    RunTimer::Instance().OnUpdate -= {this, &ProgressItemBase::onUpdate};
    // The task may be in the middle of its own work, so it is released later.
    std::erase(service<MultiFrameTasks>().tasks, self);
    ThreadRun::QueueOnMainThread([self] {});
  }
  EventHelper::Do(OnStatusChange, *this);
  if (isOver && autoDispose_) Dispose();
}

void ProgressItemBase::setProgress(float value) {
  if (changeProgress(value) && progress_ >= ProgressMaxValue) setStatus(ProgressItemStatus::Finished);
}

bool ProgressItemBase::changeProgress(float value) {
  value = std::min(value, ProgressMaxValue);
  if (status_ != ProgressItemStatus::Run || value == progress_) return false;
  progress_ = value;
  EventHelper::Do(OnProgressChange, *this);
  return true;
}

}  // namespace Progress

using Progress::ProgressItemStatus;

ProgressItem_ProgressItemQueueRun::ProgressItem_ProgressItemQueueRun(std::vector<ProgressItemRunItem> runItems) {
  for (const ProgressItemRunItem& item : runItems) {
    if (!item.ProgressItem || item.Weights == 0) {
      EventHelper::DoException(
          "进度项初始化失败,runItems[i].{}", item.ProgressItem ? "Weights == 0" : "ProgressItem = null");
      return;
    }
    sumWeights_ += item.Weights;
  }
  runItems_ = std::move(runItems);
}

void ProgressItem_ProgressItemQueueRun::start() {
  finishedWeights_ = 0;
  run(0);
}

void ProgressItem_ProgressItemQueueRun::run(size_t index) {
  nowRunIndex_ = index;
  nowRunItem_ = nullptr;
  if (isOver()) return;
  if (index >= runItems_.size()) {
    setProgress(ProgressMaxValue);
    CoolTimeManager::Instance().AddCoolTimeEvent(0, {this, &ProgressItem_ProgressItemQueueRun::finish});
    return;
  }
  nowRunItem_ = runItems_[index].ProgressItem;
  nowRunItem_->OnProgressChange += {this, &ProgressItem_ProgressItemQueueRun::handleOnProgressChange};
  nowRunItem_->OnStatusChange += {this, &ProgressItem_ProgressItemQueueRun::handleOnStatusChange};
  nowRunItem_->Start(true);
}

void ProgressItem_ProgressItemQueueRun::stopListening() {
  nowRunItem_->OnProgressChange -= {this, &ProgressItem_ProgressItemQueueRun::handleOnProgressChange};
  nowRunItem_->OnStatusChange -= {this, &ProgressItem_ProgressItemQueueRun::handleOnStatusChange};
}

bool ProgressItem_ProgressItemQueueRun::isOver() const { return Status() != ProgressItemStatus::Run; }

void ProgressItem_ProgressItemQueueRun::handleOnProgressChange(IProgressItemBase& item) {
  if (isOver()) return;
  const auto weight = static_cast<float>(runItems_[nowRunIndex_].Weights);
  setProgress((item.Progress() * weight + static_cast<float>(finishedWeights_)) / static_cast<float>(sumWeights_));
}

void ProgressItem_ProgressItemQueueRun::handleOnStatusChange(IProgressItemBase& item) {
  if (isOver() || item.Status() != ProgressItemStatus::Finished) return;
  stopListening();
  finishedWeights_ += runItems_[nowRunIndex_].Weights;
  run(nowRunIndex_ + 1);
}

void ProgressItem_ProgressItemQueueRun::stop() {
  if (!nowRunItem_) return;
  stopListening();
  std::exchange(nowRunItem_, nullptr)->Stop();
}

void ProgressItem_ProgressItemQueueRun::dispose() {
  for (const ProgressItemRunItem& item : std::exchange(runItems_, {})) item.ProgressItem->Dispose();
}

}  // namespace Ostra
