#include "Calls.h"

#include <algorithm>

namespace Ostra {

static std::vector<Calls::Row>& allCalls() {
  static std::vector<Calls::Row> rows;
  return rows;
}

Calls::Calls(std::initializer_list<Row> rows) { allCalls().insert(allCalls().end(), rows); }

const Calls::Row* Calls::find(std::string_view path) {
  const auto found = std::ranges::find(allCalls(), path.substr(path.rfind('/') + 1), &Row::name);
  return found == allCalls().end() ? nullptr : &*found;
}

}  // namespace Ostra
