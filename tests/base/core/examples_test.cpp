// The examples of src/base/core/README.md.

#include <numeric>

#include "WorldTest.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/LocalDataManager.h"
#include "core/Progress.h"
#include "core/RunTimer.h"
#include "core/ThreadRun.h"

namespace Ostra {
namespace {

class Fountain : public CallbackReceiver {
public:
  Event<int> OnFilled;

  Fountain() { RunTimer::Instance().OnSecondUpdate += {this, &Fountain::fill}; }

private:
  void fill(float seconds) { EventHelper::Do(OnFilled, water_ += static_cast<int>(seconds)); }
  int water_ = 0;
};

class Digging : public Progress::ProgressItemBase {
  void start() override {}
  void work() override { setProgress(Progress() + 0.25f); }
};

struct Diary : LocalData::LocalDataItem {
  std::vector<std::string> days;
};
const MemberTable<Diary, LocalData::LocalDataItem> kDiary = Members<&Diary::days>{};

class Examples : public WorldTest {};

TEST_F(Examples, TimersCallBackEachSecondAndAtTheEnd) {
  Fountain fountain;
  int water = 0;
  fountain.OnFilled += [&](int filled) { water = filled; };
  frames(3, 1);
  EXPECT_EQ(water, 3);

  float shown = 0;
  bool isOver = false;
  auto truce = std::make_shared<CoolTimeInfo>();
  truce->CoolTime = 3;
  truce->OnTime = [&](float left) { shown = left; };
  truce->OnComplete = [&] { isOver = true; };
  CoolTimeManager::Instance().AddCoolTimeEvent(truce);
  frames(2, 1);
  EXPECT_EQ(shown, 2);
  frames(3, 1);
  EXPECT_TRUE(isOver);
}

TEST_F(Examples, ListenerReceivesEventsWithItsPath) {
  std::string ship;
  KvEventManager::Inst().AddEventHandler(
      "Harbour.Ship", [&](const ValueList& arguments) { ship = arguments[0].as<std::string>(); });
  KvEventManager::Inst().CallEvent("Harbour.Ship", {"Swallow"});
  EXPECT_EQ(ship, "Swallow");
}

TEST_F(Examples, WorkerReturnsItsResultToTheMainThread) {
  const std::vector<int> numbers = {1, 2, 3};
  int result = 0;
  ThreadRun::RunAsync([&, numbers] {
    const int sum = std::accumulate(numbers.begin(), numbers.end(), 0);
    ThreadRun::QueueOnMainThread([&, sum] { result = sum; });
  });
  framesUntil([&] { return result != 0; });
  EXPECT_EQ(result, 6);
}

TEST_F(Examples, QueueReportsTheProgressOfItsTasks) {
  float bar = 0;
  const auto queue = std::make_shared<ProgressItem_ProgressItemQueueRun>(
      std::vector<ProgressItemRunItem>{{1, std::make_shared<Digging>()}, {3, std::make_shared<Digging>()}});
  queue->OnProgressChange += [&](IProgressItemBase& item) { bar = item.Progress(); };
  queue->Start(true);
  frames(5);
  EXPECT_EQ(bar, 0.4375f);  // the first task and a quarter of the second
}

TEST_F(Examples, RecordSurvivesARestart) {
  dataFolder();
  const LocalData::LocalDataParam key{7, LocalData::LocalDataType::ReadNotice, {}};
  for (size_t day = 1; day <= 2; ++day) {
    LocalData::LocalDataManager& records = LocalData::LocalDataManager::Instance();
    auto diary = records.GetLocalData<Diary>(key);
    if (!diary) {
      diary = std::make_shared<Diary>();
      diary->Param = key;
    }
    diary->days.push_back("We built a wall.");
    records.SetLocalData(diary);
    EXPECT_EQ(diary->days.size(), day);
    restart();
  }
}

}  // namespace
}  // namespace Ostra
