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
  // Level of the draft building when it was last read; 0: there was none.
  static Global<int32_t> DraftLevel;
  static Global<Callback<>> UpdateDraftCount;

  static std::string DraftType();  // id of a row in the table Unit_draft; empty: no draft is running
  static void SetDraftType(const std::string& type, WallTime endTimeStamp);
  // Returns the seconds until the draft ends; 0 or less: no draft is running. If the time is over, this call ends the
  // draft.
  static int32_t GetLastDraftSeconds();
  static int32_t GetLastDraftSeconds(WallTime nowTime);

  // The number of soldiers from the last draft that the player hasn't received yet. Setting it calls UpdateDraftCount.
  static int32_t DraftCount();
  static void DraftCount(int32_t count);

  // Whether no draft is running, and the player can pay for one. SoldierViewModel::drafts checks all conditions.
  static bool IsHaveDraftState();
};

}  // namespace Ostra
