#include <algorithm>

#include "../Handlers.h"
#include "Buildings.h"
#include "Tasks.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "rules/Daily.h"
#include "rules/JobConditions.h"
#include "rules/JobTimes.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/workTableItem.h"

// Speed-ups, the workshop, and the recruiting of soldiers (drafts).
namespace Ostra {

namespace {

constexpr int32_t kJob = 14;  // the taskType of a workshop's job

bool isJob(const Json& task) { return number(task, key::kTaskType) == kJob; }

// --- Speed-ups.

std::vector<rules::WorkshopJob> jobsOf(JsonObject& workshop, const City& city) {
  std::vector<rules::WorkshopJob> jobs;
  for (const Json& task : listIn(workshop, key::kTasks))
    if (isJob(task)) {
      const auto* const row = city.tables.get<workTableItem>().find(nameOf(task));
      jobs.push_back(
          {startOf(task), timeIn(task, key::kFinishTime), row ? row->Time : 0, task.at(key::kIsShortened).as_bool()});
    }
  return jobs;
}

void shortenJobs(JsonObject& workshop, const City& city, float rate) {
  std::vector<rules::WorkshopJob> jobs = jobsOf(workshop, city);
  rules::shorten(jobs, city.now, rate);
  auto job = jobs.begin();
  for (Json& task : listIn(workshop, key::kTasks))
    if (isJob(task)) {
      JsonObject& shortened = task.as_object();
      shortened[key::kStartTime] = toMs(job->start);
      shortened[key::kFinishTime] = toMs(job->finish);
      shortened[key::kIsShortened] = true;
      ++job;
    }
}

void shortenSpoils(City& city, float rate) {
  for (Json& spoil : listIn(city.stored, field::kSpoils))
    if (Json& end = spoil.as_object()[key::kEndTime]; end != 0 && fromMs(end) > city.now)
      end = toMs(rules::sooner(fromMs(end), city.now, rate));
}

void speedUp(City& city, const C2S_Building_Add_Buff& asked) {
  JsonObject& building = city.requestedBuilding();
  const auto buffs = city.tables.get<item_buffTableItem>();
  const item_buffTableItem* const wanted = buffs.find(asked.listID);
  if (!wanted || wanted->Group != city.rowOf(building).Group)
    throw Refusal("The speed-up {} isn't for {}", asked.listID, nameOf(building));
  JsonArray& running = listIn(building, key::kBuffs);
  eraseIf(running, [&](const Json& buff) { return city.isOver(endOf(buff)); });
  for (const Json& buff : running)
    if (const auto* const row = buffs.find(textIn(buff, key::kId)); row && row->ListType == wanted->ListType)
      throw Refusal("{} already has a running speed-up of type {}", nameOf(building), wanted->ListType.view());
  if (wanted->ListType == "Work_speedup" && !rules::canShorten(jobsOf(building, city), city.now))
    throw Refusal("The speed-up {} gains nothing: {} has no jobs", asked.listID, nameOf(building));

  city.pay(wanted->CostReq);
  running.push_back({{key::kId, asked.listID}, {key::kStartTime, toMs(city.now)},
      {key::kEndTime, toMs(city.now + std::chrono::seconds(wanted->Time))}, {key::kScope, "Instance"},
      {key::kCodename, wanted->ListType.view()}, {key::kBuffId, asked.listID}});
  if (wanted->ListType == "Work_speedup") shortenJobs(building, city, wanted->BuffRate);
  if (wanted->ListType == "Altar_speedup") shortenSpoils(city, wanted->BuffRate);
}

// --- The workshop: it does one job after another.

void startJobs(City& city, const C2S_Work_Start& asked) {
  JsonObject& workshop = city.building("Work");
  const workTableItem* const product = city.tables.get<workTableItem>().find(asked.listID);
  JsonArray& tasks = listIn(workshop, key::kTasks);
  const auto jobs = static_cast<int32_t>(std::ranges::count_if(tasks, &isJob));
  if (!product || asked.num < 1 ||
      rules::missingConditions(*product, {levelOf(workshop), isAtWork(workshop), jobs}, asked.num))
    throw Refusal("The workshop can't make {} {} now", asked.num, asked.listID);
  City::Prices made = city.prices(product->OutPutReq);
  for (rules::Price& each : made) each.num *= asked.num;
  city.requireRoom(made);
  WallTime start = city.now;
  for (const Json& task : tasks) start = std::max(start, timeIn(task, key::kFinishTime));
  for (int32_t i = 0; i < asked.num; ++i) {
    city.pay(product->InPutReq);
    const WallTime finish = start + std::chrono::seconds(product->Time);
    tasks.push_back({{key::kCodename, asked.listID}, {key::kTaskType, kJob}, {key::kStartTime, toMs(start)},
        {key::kFinishTime, toMs(finish)}, {key::kIsShortened, false}});
    start = finish;
  }
}

void takeProduct(City& city, const C2S_WORK_GET_REWARD&) {
  JsonArray& tasks = listIn(city.building("Work"), key::kTasks);
  const auto done = std::ranges::find_if(
      tasks, [&](const Json& task) { return isJob(task) && city.isOver(timeIn(task, key::kFinishTime)); });
  if (done == tasks.end()) throw Refusal("The workshop has no finished product");
  if (const auto* const product = city.tables.get<workTableItem>().find(nameOf(*done)))
    city.gain(product->OutPutReq);  // no gain if an update has removed the product from the tables
  tasks.erase(done);
}

// --- Drafts of soldiers.

void draft(City& city, const C2S_Unit_Draft& asked) {
  JsonObject& office = city.building("Draft");
  const Unit_draftTableItem* const kind = city.tables.get<Unit_draftTableItem>().find(asked.listID);
  if (!kind ||
      rules::missingConditions(*kind, {levelOf(office), isAtWork(office), textIn(office, key::kType).empty() ? 0 : 1}))
    throw Refusal("The draft {} can't begin now", asked.listID);
  JsonObject& counters = city.stored[field::kCounts].as_object();
  const std::string name = "UnitDraft" + asked.listID;
  const JsonKey today(name);
  if (!rules::mayDraft(*kind, number(counters, today)))
    throw Refusal("The daily limit for the draft {} is reached", asked.listID);
  city.requireRoom({{"Uni", "", kind->Num}});
  city.pay(kind->CostReq);
  addTo(counters, today);
  countBountyAction(city, BountyAction::Draft);
  office[key::kType] = asked.listID;
  setAttribute(office, "draftCount", kind->Num);
  office[key::kDraftEnd] =
      toMs(city.now + std::chrono::seconds(rules::shortened(kind->CostTime, city.rowOf(office).DraftTimeRate)));
}

JsonArray takeDrafted(City& city, const C2S_Unit_Draft_Reward&) {
  JsonObject& office = city.building("Draft");
  const Unit_draftTableItem* const kind = city.tables.get<Unit_draftTableItem>().find(textIn(office, key::kType));
  if (!kind || !city.isOver(timeIn(office, key::kDraftEnd)))
    throw Refusal("The recruiting of soldiers isn't finished yet");
  int32_t sum = 0;
  for (int32_t i = 0; i < kind->UintWeightCount(); ++i) sum += kind->GetUintWeightByIndex(i);
  Random chance = city.randomNumbers();
  City::Prices soldiers;
  for (int32_t n = 0; n < kind->Num; ++n) {
    int32_t drawn = chance.whole(0, sum), i = 0;
    while (drawn >= kind->GetUintWeightByIndex(i)) drawn -= kind->GetUintWeightByIndex(i++);
    soldiers.push_back({"Uni", std::string(kind->GetUintByIndex(i)), 1});
  }
  office[key::kType] = "";
  setAttribute(office, "draftCount", 0);
  return city.gain(soldiers);
}

const Handlers kJobs = {speedUp, startJobs, takeProduct, draft, takeDrafted};

}  // namespace
}  // namespace Ostra
