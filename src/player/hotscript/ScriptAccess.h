#pragma once

#include <string>

#include "core/HandOver.h"
#include "values/Callback.h"
#include "values/Value.h"
#include "world/Global.h"

namespace Ostra {

// What the module's screens ask of the login, which puts its functions here at start-up.
struct LoginForScripts {
  HandOver<void(const std::string& sign, const Callback<>& onFinished)> RegisterLogin{"logging in with an account"};
  HandOver<void(const Callback<>& onFinished)> UserFastReg{"making a new account"};
  HandOver<void(const std::string& nickName, const std::string& head)> SetName{"naming the role"};
  HandOver<ValueMap()> KeptAccount{"the account that this device remembers"};  // "name" and "password"; or "isDamaged"
};
inline LoginForScripts& loginForScripts() { return service<LoginForScripts>(); }

}  // namespace Ostra
