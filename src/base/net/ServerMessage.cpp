#include "net/ServerMessage.h"

#include "net/SendJsonDataToServerHelper.h"
#include "net/XqProtocol.h"

namespace Ostra {

void ServerMessage::sendMessage(WallTime time, const std::string& messageType, const std::string& buildGroup,
    int64_t buildId, int32_t parameters, const std::string& body) {
  std::string text;
  addMessageHead(time, text, messageType, buildGroup, buildId, parameters);
  text += XqProtocol::FenGeFu;
  text += body;
  SendJsonDataToServerHelper::Instance().Send(messageType, text);
}

void ServerMessage::sendMessage(const std::string& messageType, const std::string& buildGroup, int64_t buildId,
    int32_t parameters, const std::string& body) {
  sendMessage(SendJsonDataToServerHelper::ServerNowTime(), messageType, buildGroup, buildId, parameters, body);
}

void ServerMessage::addMessageHead(WallTime time, std::string& text, const std::string& messageType,
    const std::string& buildGroup, int64_t buildId, int32_t parameters) {
  text +=
      SendJsonDataToServerHelper::messageHead(time, messageType, buildGroup, buildId, static_cast<size_t>(parameters));
}

void ServerMessage::setCallBack(const std::string& replyType, Callback<const std::string&> callback) {
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(replyType,
      [callback = std::move(callback)](const ServerJsonPackage& package) { callback(writeJson(package.Data())); });
}

}  // namespace Ostra
