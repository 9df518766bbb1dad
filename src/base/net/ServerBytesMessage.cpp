#include "net/ServerBytesMessage.h"

#include "core/EventHelper.h"

namespace Ostra {

ServerBytesMessage& ServerBytesMessage::Instance() { return service<ServerBytesMessage>(); }

ServerBytesMessage::ServerBytesMessage() {
  SocketManager& socket = SocketManager::Instance();
  socket.AddReceiveEvent(CodeType_Verification, {this, &ServerBytesMessage::handleCommandID1});
  socket.AddReceiveEvent(CodeType_GameCommand, {this, &ServerBytesMessage::handleCommandID2});
}

void ServerBytesMessage::SendCommandID1(std::string_view text) {
  SocketManager::Instance().Send(CodeType_Verification, text);
}

void ServerBytesMessage::SendCommandID2(std::string_view text) {
  SocketManager::Instance().Send(CodeType_GameCommand, text);
}

void ServerBytesMessage::handleCommandID1(const SocketManager::Payload&) { EventHelper::Do(OnResponseCommandID1); }
void ServerBytesMessage::handleCommandID2(const SocketManager::Payload& payload) {
  EventHelper::Do(OnResponseCommandID2, payload);
}

}  // namespace Ostra
