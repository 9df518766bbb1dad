#pragma once

#include <boost/beast/http.hpp>
#include <charconv>
#include <string>
#include <string_view>

#include "values/Error.h"
#include "values/Json.h"

// Reads and checks requests from clients. Throws if a request is malformed, so that later code can rely on valid UTF-8
// and numbers.
namespace Ostra {

// Returns "path", "method", "headers", "body", and the parameters of the address or the form by their names.
JsonObject readWebRequest(const boost::beast::http::request<boost::beast::http::string_body>& request);
// Returns the header fields, and the parameters as "param0", "param1" and so on.
JsonObject readGameMessage(std::string_view text);

template <class T>
T readNumber(std::string_view text, const char* what) {
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) throw Error("{} isn't a number", what);
  return number;
}

}  // namespace Ostra
