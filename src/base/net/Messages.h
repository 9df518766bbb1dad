#pragma once

#include <optional>
#include <string>

#include "net/SendJsonDataToServerHelper.h"
#include "net/XqProtocol.h"
#include "net/messages/MessageTable.h"

// Requests and replies as records. Which there are stands in messages/MessageTable.cpp.

namespace Ostra {

// To the building, or whatever else, that the request concerns: its group and id. Stamped with the server's present
// time unless the caller reckoned with another one. From any thread.
template <class Request>
void send(const Request& request, const std::string& group, int64_t id, std::optional<WallTime> time = {}) {
  SendJsonDataToServerHelper::Instance().SendRequest(typeOf<Request>(), &request, group, id, time);
}

// What a reply says, for those who have the whole package. Json and ServerJsonPackage take it as it is.
template <class Reply>
Reply readReply(const ServerJsonPackage& package) {
  if constexpr (requires { Reply::check(package.Data()); }) Reply::check(package.Data());
  Reply reply{};
  XqProtocol::StrictReading reading(package.MessageType());
  Ops<Reply>::read(package.Data(), reply, reading);
  return reply;
}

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

// Hears every successful reply or push of a type, for as long as the object lives that the handler is bound to.
template <class Reply>
void onReply(const std::string& type, Callback<const Reply&> handler) {
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(type, replyHandler<Reply>(type, std::move(handler)));
}

// Sends a request and hears the reply to this very one. Nobody hears a refusal, or a connection that ends before it.
template <class Reply, class Request>
void ask(const Request& request, const std::string& group, int64_t id, Callback<const Reply&> handler,
    std::optional<WallTime> time = {}) {
  const std::string& type = messageOf(typeOf<Request>()).type;
  SendJsonDataToServerHelper::Instance().AwaitReply(type, replyHandler<Reply>(type, std::move(handler)));
  send(request, group, id, time);
}

}  // namespace Ostra
