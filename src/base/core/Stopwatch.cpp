#include "core/Stopwatch.h"

#include <algorithm>
#include <array>
#include <mutex>

#include "core/EventHelper.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr std::array kBudgets = {24, 16, 12, 8, 4};  // in milliseconds, by StopwatchUseType

struct NamedStopwatches {
  std::mutex mutex;
  std::unordered_map<std::string, Stopwatch> stopwatches;

  template <class Use>
  static auto with(const std::string& name, const Use& use) {
    NamedStopwatches& all = service<NamedStopwatches>();
    const std::scoped_lock lock(all.mutex);
    return use(all.stopwatches[name]);
  }
};

struct FunctionCounters {
  std::vector<TestFunction*> all;
};

double now() { return World::current().clock.stopwatch(); }

}  // namespace

void Stopwatch::Start() {
  if (running_) return;
  running_ = true;
  startTime_ = now();
}

void Stopwatch::Stop() {
  if (running_) previousSeconds_ += now() - startTime_;
  running_ = false;
}

void Stopwatch::Reset() { *this = {}; }

int64_t Stopwatch::ElapsedMilliseconds() const {
  const double seconds = previousSeconds_ + (running_ ? now() - startTime_ : 0);
  return static_cast<int64_t>(seconds * 1000 + 1e-6);  // the small addition keeps 12 ms from becoming 11 by rounding
}

StopwatchItem::StopwatchItem(int64_t milliseconds, bool isStart) : checkTime_(milliseconds) {
  if (isStart) Start();
}

StopwatchItem::StopwatchItem(StopwatchUseType useType, bool isStart) {
  const auto number = static_cast<size_t>(useType);
  if (number < kBudgets.size())
    checkTime_ = kBudgets[number];
  else
    EventHelper::DoException("未找到使用类型:{0}", static_cast<int>(useType));
  if (isStart) Start();
}

void StopwatchItem::ResetAndStart() {
  Reset();
  Start();
}

void StopwatchHelper::Start(const std::string& name) {
  NamedStopwatches::with(name, [](Stopwatch& stopwatch) {
    stopwatch.Reset();
    stopwatch.Start();
  });
}
void StopwatchHelper::Stop(const std::string& name) { NamedStopwatches::with(name, std::mem_fn(&Stopwatch::Stop)); }
void StopwatchHelper::Reset(const std::string& name) { NamedStopwatches::with(name, std::mem_fn(&Stopwatch::Reset)); }
int64_t StopwatchHelper::ElapsedMilliseconds(const std::string& name) {
  return NamedStopwatches::with(name, std::mem_fn(&Stopwatch::ElapsedMilliseconds));
}
float StopwatchHelper::ElapsedSeconds(const std::string& name) {
  return static_cast<float>(ElapsedMilliseconds(name)) / 1000;
}

StopwatchHelper::TimedResult StopwatchHelper::StopwatchFunc(const std::function<Value()>& call) {
  if (!call) return {0, 0};
  Stopwatch stopwatch;
  stopwatch.Start();
  try {
    Value result = call();
    stopwatch.Stop();
    return {std::move(result), stopwatch.ElapsedMilliseconds()};
  } catch (...) {
    Log::currentException("Measuring the time of a function call");
    return {};
  }
}

StopwatchHelper::TimedResult StopwatchHelper::StopwatchFunc(
    const Type& type, void* target, std::string_view method, const ValueList& arguments) {
  return StopwatchFunc([&] { return type.call(target, method, arguments); });
}

TestFunction::TestFunction(std::string name) : FuncName(std::move(name)) {
  service<FunctionCounters>().all.push_back(this);
}
TestFunction::~TestFunction() { std::erase(service<FunctionCounters>().all, this); }

void TestFunction::Reset() {
  CallTimes = 0;
  Sw.Reset();
}

std::string TestFunction::averageTime() const {
  const float average =
      CallTimes < 1 ? 0 : static_cast<float>(Sw.ElapsedMilliseconds()) / static_cast<float>(CallTimes);
  return fmt::format("{:.7g}", average);
}

std::string TestFunction::ToString() const {
  return fmt::format("方法名:{0}\t调用次数:{1}\t执行时间:{2}毫秒\t平均执行时间:{3}毫秒", FuncName, CallTimes,
      Sw.ElapsedMilliseconds(), averageTime());
}

void TestFunction::ResetAll() {
  for (TestFunction* each : service<FunctionCounters>().all) each->Reset();
}

std::vector<TestFunction*> TestFunction::TestFunctions() { return service<FunctionCounters>().all; }

std::string TestFunction::OutExcelText() {
  std::string text = "方法名\t调用次数\t执行时间(毫秒)\t平均执行时间(毫秒)\n";
  for (const TestFunction* each : service<FunctionCounters>().all)
    text += fmt::format(
        "{0}\t{1}\t{2}\t{3}\n", each->FuncName, each->CallTimes, each->Sw.ElapsedMilliseconds(), each->averageTime());
  return text;
}

}  // namespace Ostra
