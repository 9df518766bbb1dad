#pragma once

#include <memory>
#include <string>

#include "core/Singletons.h"
#include "world/Clock.h"
#include "world/Log.h"

namespace Ostra {

// Sends each line of the log to the operator, who can't look at players' devices.
class SendLogToServer : public Singleton<SendLogToServer> {
public:
  void Init();

  struct LogItem {
    int64_t uid = 0;  // as the game servers know the player; 0: nobody is logged in
    std::string channelId;
    int32_t logType = 0;  // a LogKind
    std::string log;
    std::string version;
    std::string deviceModel;
    int64_t dateTime = 0;  // milliseconds since 1970 in UTC
  };

private:
  void handleLogMessageReceived(const LogLine& line, WallTime time);
  void sendLog(const LogItem& item);

  std::shared_ptr<void> listening_;
  bool isSending_ = false;  // what is logged meanwhile is about the sending
  int open_ = 0;            // lines on their way
};

}  // namespace Ostra
