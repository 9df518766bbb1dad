#pragma once

#include <string>

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra {

// Sends the player's actions on the bounty tasks to the server. The board shows their effect at once, without waiting
// for an answer. Only C2S_Random_Task_RefResh and C2S_Random_Task_Finish have an answer, which contains a new board.
class HandleMessageRandomTask : public Singleton<HandleMessageRandomTask> {
public:
  // Receives the reply and the arguments of the request. The first argument is the type of the request.
  using UIHandler = Callback<const ServerJsonPackage&, const ValueList&>;

  // The first argument is the id of the task or of the chest.
  void HandleMessage(const std::string& messageType, const ValueList& arguments) {
    HandleMessage(UIHandler(), messageType, arguments);
  }
  // The handler is only called for requests that are answered with a new board.
  void HandleMessage(const UIHandler& handler, const std::string& messageType, const ValueList& arguments);
};

}  // namespace Ostra
