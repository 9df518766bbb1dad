#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/WorkShopModel.h"
#include "core/Session.h"
#include "core/StableSort.h"
#include "rules/JobTimes.h"
#include "tables/workTableItem.h"

namespace Ostra {

int32_t WorkShopModel::GetWorkingShopIndex(const std::shared_ptr<WorkShopModel>& job) {
  const auto& jobs = PlayerInfo::Instance().PlayersWorks;
  const auto found = std::ranges::find_if(jobs, [&](const auto& each) { return each.second == job; });
  return found == jobs.end() ? -1 : static_cast<int32_t>(std::distance(jobs.begin(), found));
}

namespace {

std::vector<std::shared_ptr<WorkShopModel>> modelsByStart() {
  std::vector<std::shared_ptr<WorkShopModel>> models;
  for (const auto& [place, model] : PlayerInfo::Instance().PlayersWorks) models.push_back(model);
  stableSort(models, [](const auto& a, const auto& b) { return a->StartTimeStamp < b->StartTimeStamp; });
  return models;
}

std::vector<rules::WorkshopJob> jobsOf(const std::vector<std::shared_ptr<WorkShopModel>>& models) {
  std::vector<rules::WorkshopJob> jobs;
  for (const auto& model : models)
    jobs.push_back({model->StartTimeStamp, model->FinishTimeStamp, model->WorkTable ? model->WorkTable->Time : 0,
        model->IsUsedBuff});
  return jobs;
}

}  // namespace

void WorkShopModel::RefreshTimeByBuff(const BuildingBuffData& buff) {
  const auto models = modelsByStart();
  std::vector<rules::WorkshopJob> jobs = jobsOf(models);
  rules::shorten(jobs, session().serverNow(), buff.BuffRate);
  for (size_t i = 0; i < models.size(); ++i) {
    models[i]->StartTimeStamp = jobs[i].start;
    models[i]->FinishTimeStamp = jobs[i].finish;
    models[i]->IsUsedBuff = jobs[i].isShortened;
  }
}

bool WorkShopModel::canShorten(WallTime now) { return rules::canShorten(jobsOf(modelsByStart()), now); }

}  // namespace Ostra
