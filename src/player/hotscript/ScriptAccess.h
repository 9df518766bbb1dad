#pragma once

#include <string>

#include "core/Hook.h"
#include "values/Callback.h"
#include "values/Value.h"
#include "world/Global.h"

namespace Ostra {

// Functions of the login that the module's screens use. The login assigns them at start-up.
struct LoginForScripts {
  Hook<void(const std::string& sign, const Callback<>& onFinished)> RegisterLogin{"logging in with an account"};
  Hook<void(const Callback<>& onFinished)> UserFastReg{"making a new account"};
  Hook<void(const std::string& nickName, const std::string& head)> SetName{"naming the role"};
  // Returns the "name" and "password" of the account that this device remembers, if there is one. "isAssigned" is true
  // if the account centre chose the password. "isDamaged" is true if the stored account can't be read. "typedName" is
  // the name that the player typed for a login that failed; empty: there was none.
  Hook<ValueMap()> KeptAccount{"the account that this device remembers"};
};
inline LoginForScripts& loginForScripts() { return service<LoginForScripts>(); }

}  // namespace Ostra
