#pragma once

#include "core/Singletons.h"
#include "net/messages/ServerRecords.h"
#include "world/Event.h"

namespace Ostra::ServerDataSynchronize {

// Applies the server's messages about what the player has gained or spent. An entry that fails is logged and skipped.
class ServerDataSynchronizeManager : public Singleton<ServerDataSynchronizeManager> {
public:
  void Add(const ReqPushVO& gains) { apply(gains, 1); }
  void Cost(const ReqPushVO& costs) { apply(costs, -1); }

  Event<> OnChange;  // raised once after each message

private:
  void apply(const ReqPushVO& changes, int32_t sign);
};

}  // namespace Ostra::ServerDataSynchronize
