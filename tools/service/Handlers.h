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

// A table of functions that answer requests. Each file in requests/ ends with such a table. A function is found by the
// type of its request, and returns the "data" of the reply.
class Handlers {
public:
  struct Row {
    template <class Reply, class Request>
    Row(Reply (*function)(City&, const Request&))
        : message([]() -> std::string_view { return messageOf(typeOf<Request>()).type; }),
          answer([function](City& city, std::span<const std::string> parameters) -> std::optional<Json> {
            const Request asked = readRequest<Request>(parameters);
            if constexpr (std::is_void_v<Reply>)
              return function(city, asked), Json();
            else
              return function(city, asked);
          }) {}

    std::string_view (*message)();
    std::function<std::optional<Json>(City&, std::span<const std::string>)> answer;  // none: no reply
  };

  Handlers(std::initializer_list<Row> rows);

  static const Row* find(std::string_view message);  // null: there is no handler
};

}  // namespace Ostra
