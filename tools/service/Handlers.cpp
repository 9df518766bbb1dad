#include "Handlers.h"

#include <unordered_map>

namespace Ostra {

static std::vector<Handlers::Handler>& allRows() {
  static std::vector<Handlers::Handler> rows;
  return rows;
}

Handlers::Handlers(std::initializer_list<Handler> rows) { allRows().insert(allRows().end(), rows); }

const Handlers::Handler* Handlers::find(std::string_view message) {
  static const auto byMessage = [] {
    std::unordered_map<std::string_view, const Handler*> found;
    for (const Handler& row : allRows())
      if (!found.emplace(row.message(), &row).second) throw Error("Two functions handle the message {}", row.message());
    return found;
  }();
  const auto found = byMessage.find(message);
  return found == byMessage.end() ? nullptr : found->second;
}

}  // namespace Ostra
