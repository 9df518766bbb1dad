#pragma once

#include <string>

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra {

// Asks the server for what the player does with the bounty tasks. The board shows it at once; C2S_Random_Task_RefResh
// and C2S_Random_Task_Finish bring another one.
class HandleMessageRandomTask : public Singleton<HandleMessageRandomTask> {
public:
  // The reply, and the arguments of the request with its type in front of them.
  using UIHandler = Callback<const ServerJsonPackage&, const ValueList&>;

  // The first of the arguments names the task, or the chest.
  void HandleMessage(const std::string& messageType, const ValueList& arguments) {
    HandleMessage(UIHandler(), messageType, arguments);
  }
  // Only requests for another board are answered.
  void HandleMessage(const UIHandler& handler, const std::string& messageType, const ValueList& arguments);
};

}  // namespace Ostra
