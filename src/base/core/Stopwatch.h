#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "reflection/Type.h"

namespace Ostra {

// Measures time. The periods from each Start() to the next Stop() are added up.
class Stopwatch {
public:
  void Start();  // continues to count from the time measured so far
  void Stop();
  void Reset();  // stops it and sets it to 0
  bool IsRunning() const { return running_; }
  int64_t ElapsedMilliseconds() const;

private:
  double previousSeconds_ = 0, startTime_ = 0;
  bool running_ = false;
};

// Time budgets per frame, in this order: 24, 16, 12, 8 and 4 ms.
enum class StopwatchUseType : int32_t {
  OneFrame,
  TwoThirdOfTheFrame,
  HalfTheFrame,
  OneThirdOfTheFrame,
  OneFiveOfTheFrame,
};

// Limits long work to a budget per frame. Check it after each piece of work:
//
//   StopwatchItem budget(StopwatchUseType::HalfTheFrame, true);
//   for (const auto& piece : pieces) {
//     build(piece);
//     if (!budget.CheckTimeOver()) continue;
//     co_await nextFrame();
//     budget.ResetAndStart();
//   }
class StopwatchItem : public Stopwatch {
public:
  StopwatchItem(int64_t milliseconds, bool isStart);
  StopwatchItem(StopwatchUseType useType, bool isStart);

  bool CheckTimeOver() const { return IsRunning() && ElapsedMilliseconds() >= checkTime_; }
  void ResetAndStart();

private:
  int64_t checkTime_ = std::numeric_limits<int64_t>::max();
};

// Names of stopwatches for StopwatchHelper. All threads share these stopwatches.
namespace StopwatchType {
inline constexpr const char* ExcelTools = "ExcelTools";
inline constexpr const char* IconToObjectDictionary = "IconToObjectDictionary";
inline constexpr const char* ExploreSceneToObjectDictionary = "ExploreSceneToObjectDictionary";
inline constexpr const char* SwitchSceneUseTime = "SwitchSceneUseTime";
}  // namespace StopwatchType

class StopwatchHelper {
public:
  static void Start(const std::string& name);  // starts from 0
  static void Stop(const std::string& name);
  static void Reset(const std::string& name);
  static float ElapsedSeconds(const std::string& name);  // 0 if there is no such stopwatch
  static int64_t ElapsedMilliseconds(const std::string& name);

  struct TimedResult {
    Value result;
    int64_t milliseconds = 0;
  };
  // Measures the duration of a call. If the call throws, that is logged and the duration is 0.
  static TimedResult StopwatchFunc(const std::function<Value()>& call);
  template <class Call>
    requires std::is_void_v<std::invoke_result_t<const Call&>>
  static int64_t StopwatchFunc(const Call& call) {
    return StopwatchFunc(std::function<Value()>([&] { return call(), Value(); })).milliseconds;
  }
  static TimedResult StopwatchFunc(const Type& type, void* target, std::string_view method, const ValueList& arguments);
};

// Counts the calls of a function and measures their time. Call Call() and Finished() at the start and end of the
// function.
class TestFunction {
public:
  explicit TestFunction(std::string name);
  ~TestFunction();
  TestFunction(const TestFunction&) = delete;

  void Call() {
    ++CallTimes;
    Sw.Start();
  }
  void Finished() { Sw.Stop(); }
  void Reset();
  std::string ToString() const;

  static void ResetAll();
  static std::vector<TestFunction*> TestFunctions();  // all objects of this class, in the order of creation
  static std::string OutExcelText();                  // times of all measured functions as tab-separated text

  const std::string FuncName;
  int32_t CallTimes = 0;
  Stopwatch Sw;

private:
  std::string averageTime() const;
};

}  // namespace Ostra
