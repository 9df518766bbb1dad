#include "WebHandlers.h"

#include <algorithm>

namespace Ostra {

static std::vector<WebHandlers::Handler>& allCalls() {
  static std::vector<WebHandlers::Handler> rows;
  return rows;
}

WebHandlers::WebHandlers(std::initializer_list<Handler> rows) { allCalls().insert(allCalls().end(), rows); }

const WebHandlers::Handler* WebHandlers::find(std::string_view path) {
  const auto found = std::ranges::find(allCalls(), path.substr(path.rfind('/') + 1), &Handler::name);
  return found == allCalls().end() ? nullptr : &*found;
}

}  // namespace Ostra
