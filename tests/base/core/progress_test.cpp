#include "core/Progress.h"

#include "WorldTest.h"

namespace Ostra {
namespace {

using Progress::ProgressItemBase;
using Progress::ProgressItemStatus;
using testing::ElementsAre;

class Tasks : public WorldTest {
protected:
  struct Task : ProgressItemBase {
    Task(std::string name, std::vector<std::string>& heard, float step)
        : name(std::move(name)), heard(heard), step(step) {
      OnProgressChange += [this](IProgressItemBase&) { tell(numberText(Progress())); };
      OnStatusChange +=
          [this](IProgressItemBase& item) { tell(fmt::format("status {}", static_cast<int>(item.Status()))); };
    }
    ~Task() override { tell("gone"); }
    void start() override { tell("start"); }
    void work() override {
      setProgress(Progress() + step);
      ++frames;
    }
    void stop() override { tell("stop"); }
    void dispose() override { tell("dispose"); }
    void tell(const std::string& what) { heard.push_back(name.empty() ? what : name + ": " + what); }
    using ProgressItemBase::setProgress;

    std::string name;
    std::vector<std::string>& heard;
    float step;
    int frames = 0;
  };

  std::shared_ptr<Task> task(std::string name, float step) {
    return std::make_shared<Task>(std::move(name), heard, step);
  }

  std::vector<std::string> heard;
};

TEST_F(Tasks, RunningTaskKeepsItselfAlive) {
  task("", 0.5f)->Start(true);
  frames(3);
  EXPECT_THAT(heard, ElementsAre("status 1", "start", "0.5", "1", "status 2", "status 4", "dispose", "gone"));
}

TEST_F(Tasks, StatusNeverReturnsToAnEarlierValue) {
  const auto item = task("", 0);
  item->setProgress(1);  // has no effect before the task runs
  item->Start(false);
  item->Start(false);
  item->setProgress(-0.25f);
  item->setProgress(1.5f);
  item->Stop();
  frames(2);
  EXPECT_EQ(item->Status(), ProgressItemStatus::Finished);
  EXPECT_EQ(item->frames, 0);
  item->Dispose();
  item->Dispose();
  EXPECT_THAT(heard, ElementsAre("status 1", "start", "-0.25", "1", "status 2", "stop", "status 4", "dispose"));
}

TEST_F(Tasks, QueueProgressUsesTheWeightsOfItsTasks) {
  const auto queue = std::make_shared<ProgressItem_ProgressItemQueueRun>(
      std::vector<ProgressItemRunItem>{{1, task("a", 0.5f)}, {3, task("b", 1)}});
  std::vector<float> progress;
  queue->OnProgressChange += [&](IProgressItemBase& item) { progress.push_back(item.Progress()); };
  queue->Start(true);
  frames(3);
  EXPECT_THAT(progress, ElementsAre(0.125f, 0.25f, 1.0f));
  EXPECT_EQ(queue->Status(), ProgressItemStatus::Run);  // the queue ends two frames after it reports 1
  frames(2);
  EXPECT_EQ(queue->Status(), ProgressItemStatus::Dispose);
}

TEST_F(Tasks, DisposedQueueStopsItsTasks) {
  const auto queue = std::make_shared<ProgressItem_ProgressItemQueueRun>(
      std::vector<ProgressItemRunItem>{{1, task("a", 0.1f)}, {1, task("b", 0.1f)}});
  queue->Start(false);
  heard.clear();
  queue->Dispose();
  frames();
  EXPECT_THAT(heard, ElementsAre("a: status 3", "a: status 4", "a: dispose", "a: stop", "b: status 3", "b: stop",
                         "b: status 4", "b: dispose", "a: gone", "b: gone"));
}

TEST_F(Tasks, QueueReportsNullTasksAndZeroWeights) {
  const ProgressItem_ProgressItemQueueRun none({{1, nullptr}}), weightless({{0, task("", 1)}});
  EXPECT_TRUE(log.take("runItems[i].ProgressItem = null"));
  EXPECT_TRUE(log.take("runItems[i].Weights == 0"));
}

}  // namespace
}  // namespace Ostra
