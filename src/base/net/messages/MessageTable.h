#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "values/Type.h"

namespace Ostra {

// A message between client and game server: what it says, and what comes back. Both sides read the same table, see
// MessageTable.cpp.
struct MessageRow {
  std::string type;               // as it travels
  const Type* request = nullptr;  // its parameters; none for what only the server sends
  const Type* reply = nullptr;    // what its "data" says; none when nobody reads it
  bool waited = false;            // the player waits for the reply
  bool pushed = false;            // the server sends it unasked
};

const std::vector<MessageRow>& messageTable();
const MessageRow* findMessage(std::string_view type);    // none for an unknown one
const MessageRow& messageOf(const Type& request);        // throws for what is no request
void checkReply(std::string_view type, const Type& as);  // throws when the message has no such reply

// A request's fields as they travel: one text each, and a list as its length and its entries.
std::vector<std::string> writeParameters(const Type& request, const void* from);
// Throws unless the texts fit the fields exactly.
void readParameters(const Type& request, void* to, std::span<const std::string> texts);

template <class Request>
Request readRequest(std::span<const std::string> parameters) {
  Request request;
  readParameters(typeOf<Request>(), &request, parameters);
  return request;
}

}  // namespace Ostra
