#pragma once

#include <boost/asio/thread_pool.hpp>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "core/OstraSynchronize.h"
#include "core/WaitMaskRequest.h"
#include "net/ServerJsonPackage.h"
#include "net/SocketManager.h"
#include "reflection/Type.h"
#include "values/Value.h"
#include "world/FrameClock.h"

namespace Ostra {

struct CoolTimeInfo;

namespace XqProtocol {
class IJsonProtocol;
}

// The code in the "error" of a reply.
struct ErrorNo {
  enum : int32_t {
    HANDLE_FLAG_NORMAL = 0,
    HANDLE_FLAG_SUCCESS = 1,          // all other codes are failures
    HANDLE_FLAG_LOGIN_EXCEPTION = 2,  // the city is being attacked; "data" is the time to wait in milliseconds
    IDLE_TIMEOUT = 3,
    HANDLE_FLAG_DEL_GIFT = 4,
    HANDLE_FLAG_MC = 5,
    HANDLE_FLAG_LOGIN_ERROR = 6,
    HANDLE_FLAG_ERROR = -1,
    HANDLE_FLAG_ERROR_RESEND = -2,
    HANDLE_FLAG_LOGIN_EXCEPTION2 = -3,
    HANDLE_FLAG_LOGIN_REPEAT = -4,    // the player has logged in on another device
    HANDLE_FLAG_NO_CAN_REVENGE = -5,  // refuses a revenge; unlike after other errors, the connection stays open
    HANDLE_FLAG_REPEAT_LOGIN = -6,
  };
};

// Sends requests as text and receives replies as JSON. For some types, a request shows the wait mask until its reply
// arrives. Replies and pushes are passed to the handlers of their type, one per frame.
//
// For messages that are known at compile time, use the records of Messages.h instead.
class SendJsonDataToServerHelper : public OstraSynchronize::IOstraSynchronize {
public:
  using Handler = Callback<const ServerJsonPackage&>;

  static SendJsonDataToServerHelper& Instance();

  void Init();

  // Can be called from any thread. Messages from other threads are sent in the next frame, in order.
  void SendParam(
      const std::string& messageType, const std::string& buildGroup, int64_t buildId, const ValueList& arguments = {});
  void SendParam(WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId,
      const ValueList& arguments = {});
  void Send(const XqProtocol::IJsonProtocol& packet, const std::string& buildGroup, int64_t buildId);
  void Send(const std::string& messageType, const std::string& text);  // `text` is the complete message
  void SendRequest(const Type& request, const void* fields, const std::string& buildGroup, int64_t buildId,
      std::optional<WallTime> time = {});
  // For scripts: sends a message that is listed in messages/MessageTable.cpp. `fields` are its fields by name.
  void SendFields(const std::string& messageType, const std::string& buildGroup, int64_t buildId, const Value& fields,
      std::optional<WallTime> time = {});
  static WallTime ServerNowTime();

  // Returns the start of a message: the seven fields that come before its parameters.
  static std::string messageHead(
      WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId, size_t parameters);

  void AddCommandID2Event(const std::string& messageType, Handler handler);
  void RemoveCommandID2Event(const std::string& messageType, const Handler& handler);
  // Calls the handler once, with the next reply of this type that no earlier handler awaits. If the server refuses the
  // request, the handler is removed without a call. Call AwaitReply in the frame in which you send the request, before
  // or after sending.
  void AwaitReply(const std::string& messageType, Handler handler);

  // Replaces the settings in messages/MessageTable.cpp. Requests of the types in `needWait` show the wait mask. The
  // server sends messages of the types in `notify` without a request.
  void AddNeedWaitReponseMessageTypesAndNotifyMessageTypes(
      std::vector<std::string> needWait, std::vector<std::string> notify);
  bool CheckNeedWaitResponse(const std::string& messageType) const;
  bool IsNotifyMessageType(const std::string& messageType) const;
  void clearWaitResponse();  // closes the connection and stops waiting for replies

  // Processes a message from the server. Throws if it isn't valid.
  void responseMessage(const ServerJsonPackage& package);

  void Synchronize() override;
  void Dispose() override;

  // The server refused a request: its message type and the reason ("exInfo"). Not raised for types without a handler.
  Event<const std::string&, const std::string&> OnResponseExInfoType;
  Event<int32_t> OnResponseCommandID2Error;  // a reply reports an error; the argument is its ErrorNo

private:
  struct ReceivedMessage {
    uint64_t connection = 0;
    std::optional<ServerJsonPackage> package;
    std::string fault;  // the error if parsing failed
  };

  void sendArguments(std::optional<WallTime> time, const std::string& messageType, const std::string& buildGroup,
      int64_t buildId, const ValueList& arguments);
  void sendTexts(std::optional<WallTime> time, const std::string& messageType, const std::string& buildGroup,
      int64_t buildId, const std::vector<std::string>& parameters);
  void sendBody(std::optional<WallTime> time, const std::string& messageType, const std::string& buildGroup,
      int64_t buildId, size_t parameters, const std::string& body);

  void beginWait(const std::string& messageType);
  void endWait(const std::string& messageType);
  void handleWaitTimeout();
  void stopTimer();
  void handleOnError(int32_t) { clearWaitResponse(); }
  void stopWaiting();

  void handleCommandID2(const SocketManager::Payload& payload);
  void responseError(int32_t code, const ServerJsonPackage& package);
  // Removes and returns the oldest handler of this type from AwaitReply; empty: there is none.
  Handler takeReplyHandler(const std::string& messageType);

  std::optional<std::vector<std::string>> needWaitReponseMessageTypes_, notifyMessageTypes_;
  std::map<std::string, Event<const ServerJsonPackage&>> onResponseCommandID2Dic_;
  std::map<std::string, std::deque<Handler>> replyHandlers_;  // handlers from AwaitReply, oldest first

  struct PendingReply {
    std::string messageType;
    WaitMaskRequest mask;
  };
  std::vector<PendingReply> waits_;  // open requests that show the wait mask, oldest first
  std::shared_ptr<CoolTimeInfo> waitTimeout_;

  std::mutex mutex_;
  std::deque<ReceivedMessage> waitResponseMessageQueue_;
  boost::asio::thread_pool parser_{1};  // a single thread, so that replies keep their order
};

}  // namespace Ostra
