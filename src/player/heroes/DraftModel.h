#pragma once

#include <cstdint>
#include <string>

#include "values/Callback.h"
#include "world/FrameClock.h"
#include "world/Global.h"

namespace Ostra {

// The current draft, in which the player recruits soldiers over some time.
class DraftModel {
public:
  static Global<int32_t> DraftLevel;  // level of the draft building; 0: there is none
  static Global<Callback<>> UpdateDraftCount;

  static std::string DraftType();  // id of a row in the table Unit_draft; empty: no draft is running
  static void SetDraftType(const std::string& type, WallTime endTimeStamp);
  // Returns the seconds until the draft ends; -1: no draft is running. If the time is over, this call ends the draft.
  static int32_t GetLastDraftSeconds();
  static int32_t GetLastDraftSeconds(WallTime nowTime);

  // The number of soldiers that the player gets from the current draft. A change calls UpdateDraftCount.
  static int32_t DraftCount();
  static void DraftCount(int32_t count);

  static bool IsHaveDraftState();  // whether no draft is running, and the player can pay for a new one
};

}  // namespace Ostra
