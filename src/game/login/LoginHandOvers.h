#pragma once

#include <string>

#include "core/HandOver.h"
#include "values/Value.h"
#include "world/Global.h"

namespace Ostra {

// How the city is entered.
struct PlayerSceneParam {
  bool InInternal = false;  // inside the town hall
  std::string OpenUIID;     // a screen that is open at once; empty: none
  ValueList UIParams;       // its parameters
};

// Where the login leads to.
struct LoginHandOvers {
  // Of an account without a role, which gets its name after it. Until there is one, the naming follows at once.
  HandOver<void()> firstBattle{"the first battle"};
  // Until there is one, a dialog says who is logged in.
  HandOver<void(const PlayerSceneParam& param)> enterCity{"the city"};
};

inline LoginHandOvers& loginHandOvers() { return service<LoginHandOvers>(); }

}  // namespace Ostra
