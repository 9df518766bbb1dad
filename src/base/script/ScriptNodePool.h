#pragma once

#include <cstddef>
#include <cstdint>

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define OSTRA_PLAIN_CELLS 1
#endif
#endif

namespace Ostra::KvLisp {

// Allocates memory for nodes and scopes, because a battle creates and frees millions of them. Freed cells are reused
// first. Other cells are allocated one after another, so the nodes of a file are near each other. When all cells are
// free, all memory except one block is returned to the system. The pool belongs to the process, because a node may
// outlive its world. Use it from one thread at a time.
class ScriptNodePool {
public:
#ifdef OSTRA_PLAIN_CELLS  // lets the sanitizer check each node separately
  static void* allocate(size_t size) {
    ++inUse_;
    return ::operator new(size);
  }
  static void deallocate(void* cell, size_t size) {
    --inUse_;
    ::operator delete(cell, size);
  }
#else
  static void* allocate(size_t size) {
    ++inUse_;
    const size_t kind = (size + kStep - 1) / kStep;
    if (Cell* cell = free_[kind]) {
      free_[kind] = cell->next;
      return cell;
    }
    if (static_cast<size_t>(end_ - next_) < kind * kStep) addBlock();
    std::byte* cell = next_;
    next_ += kind * kStep;
    return cell;
  }
  static void deallocate(void* cell, size_t size) {
    const size_t kind = (size + kStep - 1) / kStep;
    free_[kind] = new (cell) Cell{free_[kind]};
    if (--inUse_ == 0 && blocks_ && blocks_->next) freeBlocks();
  }
#endif
  // Number of existing nodes and scopes.
  static size_t inUse() { return inUse_; }

private:
  static constexpr size_t kStep = 16, kKinds = 16;

  struct Cell {
    Cell* next;
  };
  static void addBlock();
  static void freeBlocks();

  static inline constinit size_t inUse_ = 0;
  static inline constinit Cell* free_[kKinds] = {};
  static inline constinit std::byte* next_ = nullptr;
  static inline constinit std::byte* end_ = nullptr;
  static inline constinit Cell* blocks_ = nullptr;

public:
  static constexpr size_t kLargest = kStep * (kKinds - 1);
};

}  // namespace Ostra::KvLisp
