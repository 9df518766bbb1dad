#pragma once

#include <cstddef>
#include <numeric>
#include <vector>

namespace Ostra {

// Sorts a list. Equal items keep their order. The comparison may come from a script: even if it is inconsistent or
// throws, no item is lost.
template <class T, class Less>
void stableSort(std::vector<T>& items, const Less& isBefore) {
  const size_t count = items.size();
  std::vector<size_t> order(count), merged(count);
  std::iota(order.begin(), order.end(), size_t{0});
  for (size_t width = 1; width < count; width *= 2) {
    for (size_t start = 0; start < count; start += 2 * width) {
      size_t left = start, right = std::min(start + width, count);
      const size_t middle = right, end = std::min(start + 2 * width, count);
      for (size_t to = start; to < end; ++to) {
        const bool takeRight = left == middle || (right < end && isBefore(items[order[right]], items[order[left]]));
        merged[to] = order[takeRight ? right++ : left++];
      }
    }
    order.swap(merged);
  }
  std::vector<T> sorted;
  sorted.reserve(count);
  for (const size_t from : order) sorted.push_back(std::move(items[from]));
  items = std::move(sorted);
}

}  // namespace Ostra
