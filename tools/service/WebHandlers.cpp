#include "WebHandlers.h"

#include <algorithm>

namespace Ostra {

static std::vector<WebHandlers::Row>& allCalls() {
  static std::vector<WebHandlers::Row> rows;
  return rows;
}

WebHandlers::WebHandlers(std::initializer_list<Row> rows) { allCalls().insert(allCalls().end(), rows); }

const WebHandlers::Row* WebHandlers::find(std::string_view path) {
  const auto found = std::ranges::find(allCalls(), path.substr(path.rfind('/') + 1), &Row::name);
  return found == allCalls().end() ? nullptr : &*found;
}

}  // namespace Ostra
