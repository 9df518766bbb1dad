#pragma once

#include <cstdint>
#include <string>

#include "values/Callback.h"
#include "world/Clock.h"

namespace Ostra {

// Base of the senders: each owns the requests of one area of the game, and registers their replies when it is made.
class ServerMessage {
protected:
  ServerMessage() = default;
  ~ServerMessage() = default;

  // The body is the parameters, joined already.
  void sendMessage(WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId,
      int32_t parameters, const std::string& body);
  void sendMessage(const std::string& messageType, const std::string& buildGroup, int64_t buildId, int32_t parameters,
      const std::string& body);
  void addMessageHead(WallTime time, std::string& text, const std::string& messageType, const std::string& buildGroup,
      int64_t buildId, int32_t parameters);

  // Each successful reply of this type: its "data" as JSON text.
  void setCallBack(const std::string& replyType, Callback<const std::string&> callback);
};

}  // namespace Ostra
