#include "core/Utility.h"

#include <random>

namespace Ostra::GenUtil::Util {

int64_t Utility::GenLongGUID() {
  std::random_device device;
  return static_cast<int64_t>(uint64_t{device()} << 32 | device());
}

}  // namespace Ostra::GenUtil::Util
