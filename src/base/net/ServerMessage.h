#pragma once

#include <cstdint>
#include <string>

#include "values/Callback.h"
#include "world/FrameClock.h"

namespace Ostra {

// Sends messages and registers callbacks for replies by type. Only tests use this class; the client uses Messages.h.
class ServerMessage {
protected:
  ServerMessage() = default;
  ~ServerMessage() = default;

  // `body` contains the parameters, joined with "!#".
  void sendMessage(WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId,
      int32_t parameters, const std::string& body);
  void sendMessage(const std::string& messageType, const std::string& buildGroup, int64_t buildId, int32_t parameters,
      const std::string& body);
  void addMessageHead(WallTime time, std::string& text, const std::string& messageType, const std::string& buildGroup,
      int64_t buildId, int32_t parameters);

  // Calls back for each successful reply of this type, with its "data" as JSON text.
  void setCallBack(const std::string& replyType, Callback<const std::string&> callback);
};

}  // namespace Ostra
