#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct PrivilegeManager {
  // What a privilege of the table Tequan is worth to the player, in whole numbers; 0 when he holds none.
  static int32_t GetValue(const std::string& listID);
};

}  // namespace Ostra
