#include "script/ScriptNodePool.h"

#include <algorithm>
#include <new>

namespace Ostra::KvLisp {

namespace {

constexpr size_t kBlockSize = 256 * 1024;

}  // namespace

void ScriptNodePool::addBlock() {
  auto* block = static_cast<std::byte*>(::operator new(kBlockSize));
  blocks_ = new (block) Cell{blocks_};
  next_ = block + kStep;
  end_ = block + kBlockSize;
}

void ScriptNodePool::freeBlocks() {
  while (Cell* rest = blocks_->next) {
    ::operator delete(blocks_);
    blocks_ = rest;
  }
  std::fill(std::begin(free_), std::end(free_), nullptr);
  next_ = reinterpret_cast<std::byte*>(blocks_) + kStep;
  end_ = reinterpret_cast<std::byte*>(blocks_) + kBlockSize;
}

}  // namespace Ostra::KvLisp
