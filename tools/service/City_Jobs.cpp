#include <algorithm>

#include "City.h"
#include "rules/Waits.h"
#include "tables/BuffTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra {

namespace {

constexpr int32_t kJob = 14;  // the kind of task that a workshop does

bool isJob(const Json& task) { return number(task.as_object(), "taskType") == kJob; }

}  // namespace

// ---- Speed-ups

void City::speedUp(const C2S_Building_Add_Buff& asked) {
  JsonObject& building = own();
  const auto buffs = tables_.get<item_buffTableItem>();
  const item_buffTableItem* const wanted = buffs.find(asked.listID);
  if (!wanted || wanted->Group != rowOf(building).Group)
    throw Refusal("{} isn't for {}", asked.listID, nameOf(building));
  JsonArray& running = listIn(building, "buffs");
  eraseIf(running, [&](const Json& buff) { return fromMs(buff.at("endTime")) <= request_.time; });
  for (const Json& buff : running)
    if (const auto* const row = buffs.find(jsonText(buff.at("instanceId"))); row && row->ListType == wanted->ListType)
      throw Refusal("{} has a {} already", nameOf(building), wanted->ListType.view());
  pay(needs(wanted->CostReq));
  running.push_back({{"instanceId", asked.listID}, {"startTime", toMs(request_.time)},
      {"endTime", toMs(request_.time + std::chrono::seconds(wanted->Time))}, {"scope", "Instance"},
      {"codename", wanted->ListType.view()}, {"buffId", asked.listID}});
  if (wanted->ListType != "Work_speedup") return;

  std::vector<JsonObject*> tasks;
  std::vector<rules::Job> jobs;
  for (Json& task : listIn(building, "taskList"))
    if (isJob(task)) {
      tasks.push_back(&task.as_object());
      const auto* const row = tables_.get<workTableItem>().find(jsonText(task.at("codename")));
      jobs.push_back({fromMs(task.at("startTime")), fromMs(task.at("finishTime")), row ? row->Time : 0,
          task.at("buffUsed").as_bool()});
    }
  rules::shorten(jobs, request_.time, wanted->BuffRate);
  for (size_t i = 0; i < jobs.size(); ++i) {
    (*tasks[i])["startTime"] = toMs(jobs[i].start);
    (*tasks[i])["finishTime"] = toMs(jobs[i].finish);
    (*tasks[i])["buffUsed"] = true;
  }
}

rules::SpeedUp City::speedUpOf(const JsonObject& building, WallTime since) const {
  if (const Json* const running = building.if_contains("buffs"))
    for (const Json& buff : running->as_array()) {
      const auto* const row = tables_.get<item_buffTableItem>().find(jsonText(buff.at("instanceId")));
      const WallTime end = fromMs(buff.at("endTime"));
      if (row && end > since && row->ListType.view().ends_with("_speedup"))
        return {fromMs(buff.at("startTime")), end, row->BuffRate};
    }
  return {};
}

rules::Raise City::raiseOf(std::string_view action) {
  const Json& learnt = city_["userExInfoVO"].as_object()["featTalent"];
  const Json* const level = learnt.is_object() ? learnt.get_object().if_contains(action) : nullptr;
  if (!level) return {};
  for (const Feat_talentTableItem& talent : tables_.get<Feat_talentTableItem>()) {
    if (talent.Action != action || talent.Type != 1 || std::to_string(talent.Level) != jsonText(*level)) continue;
    const BuffTableItem* const buff = tables_.get<BuffTableItem>().find(talent.Buff_ID);
    if (!buff) return {};
    const std::string_view kind = buff->ModifyType;
    return {
        kind == "1" ? buff->ModifyValue : 0, kind == "2" ? buff->ModifyValue : 0, kind == "3" ? buff->ModifyValue : 0};
  }
  return {};
}

// ---- The workshop: one job after another

void City::startJobs(const C2S_Work_Start& asked) {
  JsonObject& workshop = building("Work");
  const workTableItem* const product = tables_.get<workTableItem>().find(asked.listID);
  if (!product || product->UnlockWorkLevel > levelOf(workshop)) throw Refusal("Nobody makes {} here", asked.listID);
  JsonArray& tasks = listIn(workshop, "taskList");
  if (asked.num < 1 || asked.num + static_cast<int32_t>(tasks.size()) > rules::kLongestQueue)
    throw Refusal("{} jobs are too many", asked.num);
  WallTime start = request_.time;
  for (const Json& task : tasks) {
    if (!isJob(task)) throw Refusal("The workshop is being built");
    start = std::max(start, fromMs(task.at("finishTime")));
  }
  for (int32_t i = 0; i < asked.num; ++i) {
    pay(needs(product->InPutReq));
    const WallTime finish = start + std::chrono::seconds(product->Time);
    tasks.push_back({{"codename", asked.listID}, {"taskType", kJob}, {"startTime", toMs(start)},
        {"finishTime", toMs(finish)}, {"buffUsed", false}});
    start = finish;
  }
}

void City::takeProduct(const C2S_WORK_GET_REWARD&) {
  JsonArray& tasks = listIn(building("Work"), "taskList");
  const auto done = std::ranges::find_if(
      tasks, [&](const Json& task) { return isJob(task) && fromMs(task.at("finishTime")) <= request_.time; });
  if (done == tasks.end()) throw Refusal("The workshop has nothing to give");
  gain(needs(tables_.get<workTableItem>().find(jsonText(done->at("codename")))->OutPutReq));
  tasks.erase(done);
}

// ---- Drafts of soldiers

void City::draft(const C2S_Unit_Draft& asked) {
  JsonObject& office = building("Draft");
  const Unit_draftTableItem* const kind = tables_.get<Unit_draftTableItem>().find(asked.listID);
  if (!kind || kind->DraftLevel > levelOf(office)) throw Refusal("There is no draft {}", asked.listID);
  if (taskOf(office, "TaskBuilding") || !jsonText(office["type"]).empty()) throw Refusal("The draft office is busy");
  JsonObject& counters = city_["propertyIntValue"].as_object();
  const std::string today = "UnitDraft" + asked.listID;
  if (number(counters, today) >= kind->DailyTimes) throw Refusal("No more drafts {} today", asked.listID);
  pay(needs(kind->CostReq));
  counters[today] = number(counters, today) + 1;
  office["type"] = asked.listID;
  setAttribute(office, "draftCount", kind->Num);
  office["endDraftTime"] =
      toMs(request_.time + std::chrono::seconds(rules::shortened(kind->CostTime, rowOf(office).DraftTimeRate)));
}

void City::takeDrafted(const C2S_Unit_Draft_Reward&) {
  JsonObject& office = building("Draft");
  const Unit_draftTableItem* const kind = tables_.get<Unit_draftTableItem>().find(jsonText(office["type"]));
  if (!kind || fromMs(office["endDraftTime"]) > request_.time) throw Refusal("Nobody was drafted yet");
  int32_t sum = 0;
  for (int32_t i = 0; i < kind->UintWeightCount(); ++i) sum += kind->GetUintWeightByIndex(i);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  std::vector<Need> soldiers;
  for (int32_t n = 0; n < kind->Num; ++n) {
    int32_t drawn = chance.whole(0, sum), i = 0;
    while (drawn >= kind->GetUintWeightByIndex(i)) drawn -= kind->GetUintWeightByIndex(i++);
    soldiers.push_back({"Uni", std::string(kind->GetUintByIndex(i)), 1});
  }
  office["type"] = "";
  setAttribute(office, "draftCount", 0);
  data_ = gain(soldiers);
}

void City::useItem(const C2S_Item_Use& asked) {
  const auto* const item = tables_.get<ItemTableItem>().find(asked.listID);
  if (!item || item->Output.empty() || asked.num < 1 || asked.num > 999)
    throw Refusal("{} '{}' can't be used", asked.num, asked.listID);
  pay({{"Ite", asked.listID, asked.num}});
  const std::vector<Need> gains = needs(item->Output, 100 * asked.num);
  gain(gains);
  data_ = JsonArray();
  for (const Need& each : gains) data_.as_array().push_back(entryOf(each, each.num));
}

}  // namespace Ostra
