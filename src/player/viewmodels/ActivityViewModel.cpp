#include "viewmodels/ActivityViewModel.h"

#include <algorithm>

#include "core/LetterCase.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/City.h"
#include "net/messages/ServerRecords.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "state/TimeCountHelper.h"
#include "tables/ExcelData.h"
#include "tables/Texts.h"
#include "tables/TimeCountTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

namespace {

using ActivityWithDefinition = std::pair<ActivityProgress, ClientActivityData>;

const ActivityWithDefinition* find(const std::string& name) {
  const std::vector<ActivityWithDefinition>& all = PlayerActivityData::Instance().Running;
  const auto found =
      std::ranges::find_if(all, [&](const ActivityWithDefinition& each) { return each.first.codename == name; });
  return found == all.end() ? nullptr : &*found;
}

// Returns true if the player already has the activity that this row of the table TimeCount advertises. The names may
// differ in upper and lower case: the row `growth` advertises the growth fund, which is the activity `Growth`.
bool isRunning(const TimeCountTableItem& row) {
  return std::ranges::any_of(PlayerActivityData::Instance().Running,
      [&](const ActivityWithDefinition& each) { return equalIgnoringCase(each.first.codename, row.ListID); });
}

std::string textsOf(const std::string& name) { return fmt::format("activity_{0}#activity_info_{0}", name); }

ActivityItemInfo goalOf(const ActivityProgress& activity, const ClientActivityContentData& goal) {
  const bool isTaken = std::ranges::count(activity.rewards, std::to_string(goal.Num)) > 0;
  return {.ListID = activity.codename,
      .GoalNum = goal.Num,
      .CurNum = activity.value,
      .CurState = isTaken                      ? ActivityItemState::Already
                  : activity.value >= goal.Num ? ActivityItemState::Can
                                               : ActivityItemState::CanNot,
      .TitleStr = textOf("activity_goal_" + activity.codename, {goal.Num}),
      .AwardList = goal.Reward.Rewards,
      .ConfirmStr = textOf("UI_Activity_Reached"),
      .AlConfirmStr = textOf("UI_Activity_Taken")};
}

}  // namespace

std::vector<BaseACTData> ActivityViewModel::running() {
  std::vector<BaseACTData> all;
  for (const auto& [activity, definition] : PlayerActivityData::Instance().Running)
    all.push_back({.ID = activity.id,
        .beginTime = activity.beginTime,
        .endTime = activity.endTime,
        .displayBeginTime = activity.displayBeginTime,
        .displayEndTime = activity.displayEndTime,
        .info = textsOf(activity.codename),
        .CodeName = activity.codename});
  for (const TimeCountTableItem& row : ExcelData::GetTimeCountDic()) {
    const std::string name(row.ListID);
    if (row.OverDays < 0 || isRunning(row) || !TimeCountHelper::IsUnlock(name)) continue;
    const int64_t from = TimeHelper::DateTimeToJavaLongTime(TimeCountHelper::GetMarkTime(row)),
                  to = TimeHelper::DateTimeToJavaLongTime(TimeCountHelper::GetOverTime(row));
    all.push_back({.beginTime = from,
        .endTime = to,
        .displayBeginTime = from,
        .displayEndTime = to,
        .info = textsOf(name),
        .CodeName = name});
  }
  return all;
}

std::vector<ActivityItemInfo> ActivityViewModel::goals(const std::string& name) {
  std::vector<ActivityItemInfo> all;
  if (const ActivityWithDefinition* const running = find(name))
    for (const ClientActivityContentData& goal : running->second.Def) {
      all.push_back(goalOf(running->first, goal));
      all.back().Index = static_cast<int32_t>(all.size()) - 1;
    }
  return all;
}

bool ActivityViewModel::hasReward(const std::string& name) {
  return std::ranges::any_of(PlayerActivityData::Instance().Running, [&](const ActivityWithDefinition& each) {
    return (name.empty() || name == each.first.codename) &&
           std::ranges::count(goals(each.first.codename), ActivityItemState::Can, &ActivityItemInfo::CurState) > 0;
  });
}

void ActivityViewModel::takeRewards(const std::string& name, Callback<> done) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  std::vector<QDNWDef::DefReq> due;
  for (const ActivityItemInfo& goal : goals(name))
    if (goal.CurState == ActivityItemState::Can) std::ranges::copy(goal.AwardList, std::back_inserter(due));
  GameUtility::CheckRoomFor(due, [name, done](bool yes) {
    if (!yes) return done();
    BuildingAddress::townHall().ask<Gains>(C2S_Activity_Reward{name}, [done](const Gains& gains) {
      done();
      showRewards(gains);
    });
  });
}

void ActivityViewModel::ask() { BuildingAddress::townHall().send(C2S_Activity_Update{}); }

const MemberTable<ActivityViewModel> kActivityViewModel =
    Members<&ActivityViewModel::running, &ActivityViewModel::goals, &ActivityViewModel::hasReward,
        &ActivityViewModel::takeRewards, &ActivityViewModel::ask>{};

}  // namespace Ostra
