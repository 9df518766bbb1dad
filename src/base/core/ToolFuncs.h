#pragma once

#include <chrono>
#include <optional>
#include <vector>

#include "core/Hooks.h"
#include "world/Random.h"

namespace Ostra {

class ToolFuncs {
public:
  // Shuffles a list in place. With the record id of a battle unit, a raid records the random numbers, so that its
  // replay shuffles in the same way. Don't change how `j` is computed, because replays depend on it.
  template <class T>
  static std::vector<T>& Random(std::vector<T>& list, std::optional<int64_t> recordId = {}) {
    const auto milliseconds =
        std::chrono::floor<std::chrono::milliseconds>(World::current().clock.now().time_since_epoch());
    Ostra::Random generator(static_cast<uint64_t>(milliseconds.count() % 1000));
    const auto last = static_cast<int32_t>(list.size()) - 1;
    for (size_t i = 0; i < list.size(); ++i) {
      const int32_t j =
          recordId ? toInt(hooks().recordedRandom(*recordId, "") * static_cast<float>(last)) : generator.whole(0, last);
      std::swap(list[i], list[static_cast<size_t>(j)]);
    }
    return list;
  }
};

}  // namespace Ostra
