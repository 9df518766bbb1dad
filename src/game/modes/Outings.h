#pragma once

#include <string>

namespace Ostra {

// Battles whose opponent the service has to grant first.
struct Outings {
  static void camp(const std::string& id);  // a row of PlunderStage
  static void expedition();                 // to the next of today's cities
};

}  // namespace Ostra
