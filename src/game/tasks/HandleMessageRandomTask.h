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
  // Called with the server's reply, and with a list of the request's type followed by the request's arguments.
  using UIHandler = Callback<const ServerJsonPackage&, const ValueList&>;

  // Sends a request. If it is about a task or a chest, the first argument is the id of the task or chest.
  void HandleMessage(const std::string& messageType, const ValueList& arguments) {
    HandleMessage(UIHandler(), messageType, arguments);
  }
  // The handler is only called for requests that are answered with a new board.
  void HandleMessage(const UIHandler& handler, const std::string& messageType, const ValueList& arguments);
};

}  // namespace Ostra
