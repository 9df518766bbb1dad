#pragma once

#include "core/Singletons.h"
#include "net/messages/ServerRecords.h"

namespace Ostra::ServerDataSynchronize {

// Puts what was gained or spent where it belongs: one entry after the other, and what fails is reported and left out.
class ServerDataSynchronizeManager : public Singleton<ServerDataSynchronizeManager> {
public:
  void Add(const ReqPushVO& gains) { apply(gains, 1); }
  void Cost(const ReqPushVO& costs) { apply(costs, -1); }

private:
  static void apply(const ReqPushVO& changes, int32_t sign);
};

}  // namespace Ostra::ServerDataSynchronize
