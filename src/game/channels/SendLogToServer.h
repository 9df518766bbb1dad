#pragma once

#include <memory>
#include <string>

#include "core/Singletons.h"
#include "world/FrameClock.h"
#include "world/Log.h"

namespace Ostra {

// Sends the lines of the log to the operator. Lines are skipped while too many requests are unanswered.
class SendLogToServer : public Singleton<SendLogToServer> {
public:
  void Init();

  struct LogItem {
    int64_t uid = 0;  // id on the game servers; 0: not logged in
    std::string channelId;
    int32_t logType = 0;  // a value of LogKind
    std::string log;
    std::string version;
    std::string deviceModel;
    int64_t dateTime = 0;  // ms since 1970 in UTC
  };

private:
  void handleLogMessageReceived(const LogLine& line, WallTime time);
  void sendLog(const LogItem& item);

  std::shared_ptr<void> listening_;
  // True while a log line is being sent. Lines that this writes to the log are skipped, because they would cause an
  // endless loop.
  bool isSending_ = false;
  int unanswered_ = 0;  // requests that haven't been answered
};

}  // namespace Ostra
