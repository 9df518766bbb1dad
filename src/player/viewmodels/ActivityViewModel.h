#pragma once

#include <string>
#include <vector>

#include "state/PlayerActivityData.h"

namespace Ostra {

// Activities such as the weekly event, gifts for new players and monthly cards. The ids of an activity's texts are
// activity_NAME, activity_info_NAME and activity_goal_NAME.
struct ActivityViewModel {
  static std::vector<BaseACTData> running();  // running activities, except treasure houses
  // The goals of an activity, the easiest goal first.
  static std::vector<ActivityItemInfo> goals(const std::string& name);
  static bool hasReward(const std::string& name);  // whether a reward can be collected; "": in any activity
  // Collects all rewards of the activity that the player has earned.
  static void takeRewards(const std::string& name, Callback<> done);
  static void ask();  // requests the progress; PlayerActivityData::UpdateUI is raised afterwards
};

}  // namespace Ostra
