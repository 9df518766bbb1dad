#pragma once

#include <optional>
#include <string>

#include "net/SendJsonDataToServerHelper.h"
#include "net/XqProtocol.h"
#include "net/messages/MessageTable.h"

// Sends requests and receives replies as records. messages/MessageTable.cpp lists all messages.

namespace Ostra {

// Sends a request. `group` and `id` are those of the building or other object that the request is about; most general
// requests use the town hall. `time` defaults to the server's current time; set it if the request was computed for
// another time. Can be called from any thread.
template <class Request>
void send(const Request& request, const std::string& group, int64_t id, std::optional<WallTime> time = {}) {
  SendJsonDataToServerHelper::Instance().SendRequest(typeOf<Request>(), &request, group, id, time);
}

// Converts the "data" of a reply to a record. Throws if a field has the wrong type. Missing fields keep their defaults.
template <class Reply>
Reply readReply(const ServerJsonPackage& package) {
  if constexpr (requires { Reply::check(package.Data()); }) Reply::check(package.Data());
  Reply reply{};
  XqProtocol::StrictReading reading(package.MessageType());
  TypeConverter<Reply>::read(package.Data(), reply, reading);
  return reply;
}

// Returns a handler that converts the data of a package to a record and passes it to `handler`. Throws if
// messages/MessageTable.cpp lists another type of reply. Json and ServerJsonPackage fit every reply.
template <class Reply>
SendJsonDataToServerHelper::Handler replyHandler(const std::string& type, Callback<const Reply&> handler) {
  if constexpr (std::is_same_v<Reply, ServerJsonPackage>) {
    checkReply(type, typeOf<Json>());
    return handler;
  } else {
    checkReply(type, typeOf<Reply>());
    return [handler = std::move(handler)](const ServerJsonPackage& package) {
      if constexpr (std::is_same_v<Reply, Json>)
        handler(package.Data());
      else
        handler(readReply<Reply>(package));
    };
  }
}

// Calls the handler for each successful reply or push of this type, as long as the handler's object exists.
template <class Reply>
void onReply(const std::string& type, Callback<const Reply&> handler) {
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(type, replyHandler<Reply>(type, std::move(handler)));
}

// Sends a request and calls the handler with its reply. The handler isn't called if the request is refused or the
// connection ends.
template <class Reply, class Request>
void ask(const Request& request, const std::string& group, int64_t id, Callback<const Reply&> handler,
    std::optional<WallTime> time = {}) {
  const std::string& type = messageOf(typeOf<Request>()).type;
  SendJsonDataToServerHelper::Instance().AwaitReply(type, replyHandler<Reply>(type, std::move(handler)));
  send(request, group, id, time);
}

}  // namespace Ostra
