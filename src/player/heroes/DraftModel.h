#pragma once

#include <cstdint>
#include <string>

#include "values/Callback.h"
#include "world/Clock.h"
#include "world/Global.h"

namespace Ostra {

// The conscription of soldiers that runs, if one does.
class DraftModel {
public:
  static Global<int32_t> DraftLevel;  // of its building; 0 without one
  static Global<Callback<>> UpdateDraftCount;

  static std::string DraftType();  // a Unit_draft row; empty when none runs
  static void SetDraftType(const std::string& type, WallTime endTimeStamp);
  static int32_t GetLastDraftSeconds();  // -1 when none runs. The first time that none are left ends it
  static int32_t GetLastDraftSeconds(WallTime nowTime);

  static int32_t DraftCount();
  static void DraftCount(int32_t count);

  static bool IsHaveDraftState();  // whether one could begin now
};

}  // namespace Ostra
