#pragma once

#include <memory>
#include <vector>

#include "world/Event.h"

namespace Ostra {

namespace Progress {

enum class ProgressItemStatus { Init, Run, Finished, Stop, Dispose };

}  // namespace Progress

// A task that takes several frames and reports its progress. The status never returns to an earlier value.
class IProgressItemBase {
public:
  virtual ~IProgressItemBase() = default;
  virtual float Progress() const = 0;  // from 0 (start) to 1 (end)
  virtual Progress::ProgressItemStatus Status() const = 0;
  virtual void Start(bool autoDispose) = 0;  // `autoDispose` true: the task disposes itself when it finishes or stops
  virtual void Stop() = 0;
  virtual void Dispose() = 0;

  Event<IProgressItemBase&> OnProgressChange, OnStatusChange;
};

namespace Progress {

// Base of tasks. A derived class overrides start() and usually work(). Create tasks with std::make_shared. A running
// task stays alive until it has finished or stopped, even if the caller releases it. It finishes when its progress
// reaches 1. It stops if start() throws, or if work() throws in three successive frames.
class ProgressItemBase : public IProgressItemBase,
                         public CallbackReceiver,
                         public std::enable_shared_from_this<ProgressItemBase> {
public:
  static constexpr float ProgressMaxValue = 1;

  float Progress() const override { return progress_; }
  ProgressItemStatus Status() const override { return status_; }
  void Start(bool autoDispose) override;
  void Stop() override;
  void Dispose() override;

protected:
  virtual void start() = 0;
  virtual void work() {}     // called each frame while it runs
  virtual void stop() {}     // may be called more than once, also before start() and after the end
  virtual void dispose() {}  // releases the task's resources
  virtual void setProgress(float value);

  // Sets the progress, but never finishes the task, not even at 1. Returns false if the task isn't running or already
  // has this progress.
  bool changeProgress(float value);
  void setStatus(ProgressItemStatus value);

private:
  void onUpdate();

  static constexpr int kMaxFailures = 3;
  int failures_ = 0;  // consecutive frames in which work() failed
  float progress_ = 0;
  ProgressItemStatus status_ = ProgressItemStatus::Init;
  bool autoDispose_ = false;
};

}  // namespace Progress

struct ProgressItemRunItem {
  uint32_t Weights = 0;
  std::shared_ptr<Progress::ProgressItemBase> ProgressItem;
};

// Runs tasks one after another. Each task contributes to the progress by its weight. If a task stops without finishing,
// the remaining tasks don't start, and the queue keeps the status Run until it is stopped.
class ProgressItem_ProgressItemQueueRun : public Progress::ProgressItemBase {
public:
  explicit ProgressItem_ProgressItemQueueRun(std::vector<ProgressItemRunItem> runItems);

protected:
  void start() override;
  void stop() override;
  void dispose() override;
  // Unlike other tasks, the queue doesn't finish as soon as its progress is 1, but a moment later: run() starts a timer
  // that calls finish().
  void setProgress(float value) override { changeProgress(value); }

private:
  void run(size_t index);
  void stopListening();
  bool isOver() const;
  void handleOnProgressChange(IProgressItemBase& item);
  void handleOnStatusChange(IProgressItemBase& item);
  void finish() { setStatus(Progress::ProgressItemStatus::Finished); }

  std::vector<ProgressItemRunItem> runItems_;
  uint32_t sumWeights_ = 0, finishedWeights_ = 0;
  size_t nowRunIndex_ = 0;
  std::shared_ptr<Progress::ProgressItemBase> nowRunItem_;
};

}  // namespace Ostra
