#pragma once

#include <cstdint>
#include <string>

#include "values/Callback.h"
#include "world/Clock.h"
#include "world/Global.h"

namespace Ostra {

// The draft of soldiers that is running.
class DraftModel {
public:
  static Global<int32_t> DraftLevel;  // level of the draft building; 0: there is none
  static Global<Callback<>> UpdateDraftCount;

  static std::string DraftType();  // a row of Unit_draft; empty: no draft is running
  static void SetDraftType(const std::string& type, WallTime endTimeStamp);
  static int32_t GetLastDraftSeconds();  // -1: no draft is running. A call that finds no time left ends the draft.
  static int32_t GetLastDraftSeconds(WallTime nowTime);

  static int32_t DraftCount();
  static void DraftCount(int32_t count);

  static bool IsHaveDraftState();  // whether a draft can be started now
};

}  // namespace Ostra
