#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "values/Type.h"

namespace Ostra {

// Sums up the time between its starts and stops.
class Stopwatch {
public:
  void Start();  // goes on from where it stopped
  void Stop();
  void Reset();  // stops it at 0
  bool IsRunning() const { return running_; }
  int64_t ElapsedMilliseconds() const;

private:
  double sum_ = 0, since_ = 0;
  bool running_ = false;
};

// Shares of a frame: 24, 16, 12, 8 and 4 ms.
enum class StopwatchUseType : int32_t {
  OneFrame,
  TwoThirdOfTheFrame,
  HalfTheFrame,
  OneThirdOfTheFrame,
  OneFiveOfTheFrame,
};

// Keeps long work from stalling a frame: after each piece, ask it whether this frame's share is used up.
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

// Stopwatches by name, for all threads.
namespace StopwatchType {
inline constexpr const char* ExcelTools = "ExcelTools";
inline constexpr const char* IconToObjectDictionary = "IconToObjectDictionary";
inline constexpr const char* ExploreSceneToObjectDictionary = "ExploreSceneToObjectDictionary";
inline constexpr const char* SwitchSceneUseTime = "SwitchSceneUseTime";
}  // namespace StopwatchType

class StopwatchHelper {
public:
  static void Start(const std::string& name);  // from 0
  static void Stop(const std::string& name);
  static void Reset(const std::string& name);
  static float ElapsedSeconds(const std::string& name);  // 0 for an unknown one, as below
  static int64_t ElapsedMilliseconds(const std::string& name);

  struct Timed {
    Value result;
    int64_t milliseconds = 0;
  };
  // How long a call takes. One that fails is logged, and took no time.
  static Timed StopwatchFunc(const std::function<Value()>& call);
  template <class Call>
    requires std::is_void_v<std::invoke_result_t<const Call&>>
  static int64_t StopwatchFunc(const Call& call) {
    return StopwatchFunc(std::function<Value()>([&] { return call(), Value(); })).milliseconds;
  }
  static Timed StopwatchFunc(const Type& type, void* target, std::string_view method, const ValueList& arguments);
};

// Counts the calls of a function and their time. Bracket the function's body with Call and Finished.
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
  static std::vector<TestFunction*> TestFunctions();  // in the order of their making
  static std::string OutExcelText();                  // all of them, as a table with tabs

  const std::string FuncName;
  int32_t CallTimes = 0;
  Stopwatch Sw;

private:
  std::string averageTime() const;
};

}  // namespace Ostra
