#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "reflection/Type.h"

namespace Ostra {

// Describes a message between client and game server. Both sides use the table in MessageTable.cpp.
struct NetworkMessageInfo {
  std::string type;               // name in the protocol
  const Type* request = nullptr;  // record with the parameters; null for messages that only the server sends
  const Type* reply = nullptr;    // type of "data" in the server's message; null if nothing reads it
  bool waited = false;            // the screen is blocked while the client waits for the reply
  bool pushed = false;            // the server sends it without a request
};

const std::vector<NetworkMessageInfo>& messageTable();
const NetworkMessageInfo* findMessage(std::string_view type);  // null if there is no such message
const NetworkMessageInfo& messageOf(const Type& request);      // throws if no message has this request
// Throws if there is no such message, or if `as` is neither the type of its reply nor Json.
void checkReply(std::string_view type, const Type& as);

// Converts a request's fields to texts. A list is written as its length and its entries.
std::vector<std::string> writeParameters(const Type& request, const void* from);
// Converts texts to the fields of a request. Throws if their number or their values don't fit the fields.
void readParameters(const Type& request, void* to, std::span<const std::string> texts);

template <class Request>
Request readRequest(std::span<const std::string> parameters) {
  Request request;
  readParameters(typeOf<Request>(), &request, parameters);
  return request;
}

}  // namespace Ostra
