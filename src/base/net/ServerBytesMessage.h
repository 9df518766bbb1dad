#pragma once

#include <string_view>

#include "net/SocketManager.h"

namespace Ostra {

// Sends and receives the messages of the game connection. Command 1 is the verification text of a new connection.
// Command 2 is a message of the game.
class ServerBytesMessage : public CallbackReceiver {
public:
  static constexpr int32_t CodeType_Verification = 1, CodeType_GameCommand = 2;

  static ServerBytesMessage& Instance();
  ServerBytesMessage();

  void SendCommandID1(std::string_view text);  // sends the verification text, once per connection
  void SendCommandID2(std::string_view text);

  Event<> OnResponseCommandID1;
  Event<const SocketManager::Payload&> OnResponseCommandID2;

private:
  void handleCommandID1(const SocketManager::Payload& payload);
  void handleCommandID2(const SocketManager::Payload& payload);
};

}  // namespace Ostra
