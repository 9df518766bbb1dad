#pragma once

#include <memory>
#include <vector>

#include "values/Event.h"

namespace Ostra {

namespace Progress {

enum class ProgressItemStatus { Init, Run, Finished, Stop, Dispose };

}  // namespace Progress

// Something that takes several frames and shows how far it is. Its status only ever rises.
class IProgressItemBase {
public:
  virtual ~IProgressItemBase() = default;
  virtual float Progress() const = 0;  // up to 1
  virtual Progress::ProgressItemStatus Status() const = 0;
  virtual void Start(bool autoDispose) = 0;  // true: it disposes itself when it finishes or stops
  virtual void Stop() = 0;
  virtual void Dispose() = 0;

  Event<IProgressItemBase&> OnProgressChange, OnStatusChange;
};

namespace Progress {

// Make one with std::make_shared: it lives at least until it has finished or stopped, whoever lets go of it. It
// finishes when its progress reaches 1, and stops when it can't start or its work fails again and again.
class ProgressItemBase : public IProgressItemBase,
                         public Bindable,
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
  virtual void work() {}     // each frame while it runs
  virtual void stop() {}     // may be called more than once, as may dispose()
  virtual void dispose() {}  // gives back what it holds
  virtual void setProgress(float value);

  bool changeProgress(float value);  // without finishing; false when it isn't running or nothing changed
  void setStatus(ProgressItemStatus value);

private:
  void onUpdate();

  static constexpr int kMostFaults = 3;
  int faults_ = 0;  // frames in a row whose work failed
  float progress_ = 0;
  ProgressItemStatus status_ = ProgressItemStatus::Init;
  bool autoDispose_ = false;
};

}  // namespace Progress

struct ProgressItemRunItem {
  uint32_t Weights = 0;
  std::shared_ptr<Progress::ProgressItemBase> ProgressItem;
};

// Runs tasks one after another; each counts by its weight. One that stops without finishing leaves the rest waiting.
class ProgressItem_ProgressItemQueueRun : public Progress::ProgressItemBase {
public:
  explicit ProgressItem_ProgressItemQueueRun(std::vector<ProgressItemRunItem> runItems);

protected:
  void start() override;
  void stop() override;
  void dispose() override;
  void setProgress(float value) override { changeProgress(value); }  // 1 is seen before the queue has finished

private:
  void run(size_t index);
  void leaveRunning();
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
