/*
 * Gives each Referable a slot in a process-wide table, through which handles reach it or learn
 * that it is gone. The constructor takes a slot and raises its generation number, which handles
 * copy. Ending has two steps: markEnding() makes handles convert to false, emptyHandles() also
 * cuts their access. The destructor does both before it gives the slot back.
 */
#include "values/Ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <deque>
#include <memory>
#include <vector>

#include "values/Error.h"

namespace Ostra {

HandleSlot HandleSlot::none;

namespace {

// Slots are reused, but never deleted, because handles may refer to them at any time.
struct HandleTable {
  // A deque, because emplace_back() leaves the existing slots at their addresses, which handles
  // store.
  std::deque<HandleSlot> slots{1};  // index 0 means "none" in ids
  std::vector<HandleSlot*> free;

  static HandleTable& get() {
    static HandleTable& table = *new HandleTable;
    return table;
  }

  HandleSlot* take() {
    if (free.empty()) {
      HandleSlot& slot = slots.emplace_back();
      slot.index = static_cast<uint32_t>(slots.size() - 1);
      return &slot;
    }
    HandleSlot* slot = free.back();
    free.pop_back();
    return slot;
  }

  void giveBack(HandleSlot* slot) {
    // The next generation would be UINT32_MAX, the mark of an ended target.
    if (slot->last < UINT32_MAX - 1) free.push_back(slot);  // else all generations of the slot are used up
  }
};

}  // namespace

// slot_ must be declared before generation_, whose initializer uses it. The first generation is 1,
// so 0 stays free for handles that were never set.
Referable::Referable() : slot_(HandleTable::get().take()), generation_(++slot_->last) {
  slot_->target = this;
  slot_->reachable.store(generation_, std::memory_order_relaxed);
  slot_->alive.store(generation_, std::memory_order_relaxed);
}

Referable::~Referable() {
  emptyHandles();
  HandleTable::get().giveBack(slot_);
}

void Referable::markEnding() { slot_->alive.store(UINT32_MAX, std::memory_order_relaxed); }

void Referable::emptyHandles() {
  markEnding();
  slot_->reachable.store(UINT32_MAX, std::memory_order_relaxed);
  slot_->target = nullptr;
}

void Handle::throwMissing(const std::type_info& type, bool wasSet) {
  if (wasSet) throw MissingObject("Use of a {} that was destroyed", readableTypeName(type));
  throw MissingObject("Use of a {} that was never set", readableTypeName(type));
}

std::string readableTypeName(const std::type_info& type) {
  int status = 0;
  std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
  std::string name = text ? text.get() : type.name();
  for (const std::string_view noise : {"Ostra::", "(anonymous namespace)::"})
    for (size_t at; (at = name.find(noise)) != std::string::npos;) name.erase(at, noise.size());
  return name;
}

}  // namespace Ostra
