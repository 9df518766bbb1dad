#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "City.h"
#include "net/messages/MessageTable.h"

namespace Ostra {

// A table of functions that answer requests. Each source file in requests/ has such a table. A function is found by the
// type of its request, and returns the "data" of the reply.
class Handlers {
public:
  struct Handler {
    template <class Reply, class Request>
    Handler(Reply (*function)(City&, const Request&))
        : message([]() -> std::string_view { return messageOf(typeOf<Request>()).type; }),
          answer([function](City& city, std::span<const std::string> parameters) -> std::optional<Json> {
            const Request asked = readRequest<Request>(parameters);
            if constexpr (std::is_void_v<Reply>)
              return function(city, asked), Json();
            else
              return function(city, asked);
          }) {}

    std::string_view (*message)();
    // Returns none if the request gets no reply.
    std::function<std::optional<Json>(City&, std::span<const std::string>)> answer;
  };

  Handlers(std::initializer_list<Handler> rows);

  static const Handler* find(std::string_view message);  // null: there is no handler
};

}  // namespace Ostra
