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
#include "values/Type.h"
#include "values/Value.h"
#include "world/Clock.h"

namespace Ostra {

struct CoolTimeInfo;

namespace XqProtocol {
class IJsonProtocol;
}

// What a reply says in "error".
struct ErrorNo {
  enum : int32_t {
    HANDLE_FLAG_NORMAL = 0,
    HANDLE_FLAG_SUCCESS = 1,  // every other one is a failure
    HANDLE_FLAG_LOGIN_EXCEPTION = 2,
    IDLE_TIMEOUT = 3,
    HANDLE_FLAG_DEL_GIFT = 4,
    HANDLE_FLAG_MC = 5,
    HANDLE_FLAG_LOGIN_ERROR = 6,
    HANDLE_FLAG_ERROR = -1,
    HANDLE_FLAG_ERROR_RESEND = -2,
    HANDLE_FLAG_LOGIN_EXCEPTION2 = -3,
    HANDLE_FLAG_LOGIN_REPEAT = -4,
    HANDLE_FLAG_NO_CAN_REVENGE = -5,
    HANDLE_FLAG_REPEAT_LOGIN = -6,
  };
};

// Requests and replies as texts. A request of a type that is waited for raises the wait mask until its reply is there;
// a reply or a push reaches the handlers of its type, one each frame.
//
// Who knows the message at compile time sends and hears records instead: see Messages.h.
class SendJsonDataToServerHelper : public OstraSynchronize::IOstraSynchronize {
public:
  using Handler = Callback<const ServerJsonPackage&>;

  static SendJsonDataToServerHelper& Instance();

  void Init();

  // From any thread; what another one sends goes out in the next frame, in its order.
  void SendParam(
      const std::string& messageType, const std::string& buildGroup, int64_t buildId, const ValueList& arguments = {});
  void SendParam(WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId,
      const ValueList& arguments = {});
  void Send(const XqProtocol::IJsonProtocol& packet, const std::string& buildGroup, int64_t buildId);
  void Send(const std::string& messageType, const std::string& text);  // a whole message
  void SendRequest(const Type& request, const void* fields, const std::string& buildGroup, int64_t buildId,
      std::optional<WallTime> time = {});
  // For scripts: a message of the table, its fields by name.
  void SendFields(const std::string& messageType, const std::string& buildGroup, int64_t buildId, const Value& fields);
  static WallTime ServerNowTime();

  // The seven fields in front of the parameters.
  static std::string messageHead(
      WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId, size_t parameters);

  void AddCommandID2Event(const std::string& messageType, Handler handler);
  void RemoveCommandID2Event(const std::string& messageType, const Handler& handler);
  void AwaitReply(const std::string& messageType, Handler handler);  // to the request that is sent next

  // In place of what the table of messages says.
  void AddNeedWaitReponseMessageTypesAndNotifyMessageTypes(
      std::vector<std::string> needWait, std::vector<std::string> notify);
  bool CheckNeedWaitResponse(const std::string& messageType) const;
  bool IsNotifyMessageType(const std::string& messageType) const;
  void clearWaitResponse();  // closes the connection, and waits for none of its replies any more

  // What a message does once it is parsed. Throws for one that isn't formed like a reply.
  void responseMessage(const ServerJsonPackage& package);

  void Synchronize() override;
  void Dispose() override;

  Event<const std::string&, const std::string&> OnResponseExInfoType;  // message type, what "exInfo" says
  Event<int32_t> OnResponseCommandID2Error;                            // an ErrorNo

private:
  struct Parsed {
    uint64_t connection = 0;
    std::optional<ServerJsonPackage> package;
    std::string fault;  // why there is none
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
  void forgetWaits();

  void handleCommandID2(const SocketManager::Payload& payload);
  void responseError(int32_t code, const ServerJsonPackage& package);
  Handler takeAwaiting(const std::string& messageType);  // of the oldest open request

  std::optional<std::vector<std::string>> needWaitReponseMessageTypes_, notifyMessageTypes_;
  std::map<std::string, Event<const ServerJsonPackage&>> onResponseCommandID2Dic_;
  std::map<std::string, std::deque<Handler>> awaited_;  // a handler for each open request, the oldest first

  struct Wait {
    std::string messageType;
    WaitMaskRequest mask;
  };
  std::vector<Wait> waits_;  // the most recent one last
  std::shared_ptr<CoolTimeInfo> waitTimeout_;

  std::mutex mutex_;
  std::deque<Parsed> waitResponseMessageQueue_;
  boost::asio::thread_pool parser_{1};  // a single one, so that replies keep their order
};

}  // namespace Ostra
