#include "tables/ProgressItem_LoadAllExcelData.h"

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/RunPlatformHelper.h"
#include "core/Stopwatch.h"
#include "core/ThreadRun.h"
#include "tables/ExcelData.h"
#include "tables/reqTableItem.h"

namespace Ostra {

namespace {

constexpr const char* kStopwatch = "ProgressItem_LoadAllExcelData";

// Returns errors in the lists of costs and rewards, for the people who edit the tables.
std::string checkExcelData() {
  std::string faults;
  for (const auto& req : ExcelData::GetreqDic()) {
    for (int32_t i = 0; i < req.ResTypeNum; ++i) {
      if (!req.GetResCatalogByIndex(i).empty() && !req.GetResTypeByIndex(i).empty()) continue;
      faults += fmt::format("RepListID:{} ResTypeNum和实际配表不相符\n", req.ListID);
      break;
    }
  }
  return faults.empty() ? faults : "策划表错误:\n" + faults;
}

}  // namespace

void ProgressItem_LoadAllExcelData::start() {
  StopwatchHelper::Start(kStopwatch);
  TableFiles files;
  std::string missing;
  for (const std::string& name : ExcelData::FileNames()) {
    if (TableFile file = getFile_(name))
      files[name] = std::move(file);
    else
      missing += " " + name;
  }
  if (!missing.empty()) EventHelper::DoException("Tables without a file:{}", missing);

  const Callback<std::string> finish(this, &ProgressItem_LoadAllExcelData::finish);
  CoolTimeManager& timers = CoolTimeManager::Instance();
  ThreadRun::runUnlimited([login = ExcelData::login(), files = std::move(files), finish, &timers,
                              isEditor = RunPlatformHelper::IsEditor()] {
    ExcelData::loadFor(login, files);
    const std::string faults = isEditor ? checkExcelData() : "";
    timers.AddCoolTimeEvent(0, Callback<>([finish, faults] { finish(faults); }));
  });
}

// The progress stays below 1, because 1 would end the task before the worker is done.
void ProgressItem_LoadAllExcelData::work() {
  const float done = static_cast<float>(ExcelData::LoadCount()) / static_cast<float>(ExcelData::FileNames().size());
  setProgress(std::min(done, 0.99f));
}

void ProgressItem_LoadAllExcelData::finish(const std::string& faults) {
  if (!faults.empty()) EventHelper::DoException(faults);
  StopwatchHelper::Stop(kStopwatch);
  Log::info("----------------解析表文件用时:{:.3f}秒", StopwatchHelper::ElapsedSeconds(kStopwatch));
  setProgress(ProgressMaxValue);
}

}  // namespace Ostra
