#pragma once

#include <string>
#include <vector>

#include "state/PlayerActivityData.h"

namespace Ostra {

// Activities that run for some days, such as the week's event, gifts for new players and monthly cards. The texts of an
// activity are activity_NAME, activity_info_NAME and activity_goal_NAME.
struct ActivityViewModel {
  static std::vector<BaseACTData> running();                            // also features that only run, without goals
  static std::vector<ActivityItemInfo> goals(const std::string& name);  // by what must be reached
  static bool hasReward(const std::string& name);                       // one that he hasn't taken; "": any
  static void takeRewards(const std::string& name, Callback<> done);    // all of them
  static void ask();  // how far he is now: PlayerActivityData::UpdateUI follows
};

}  // namespace Ostra
