#pragma once

#include <cstdint>

namespace Ostra {

// Routines and delayed calls that are started in a scope, e.g. of a battle, stop with it.
class Scope {
public:
  Scope();
  ~Scope() { stop(); }
  Scope(const Scope&) = delete;

  void stop() const;  // stops the routines and delayed calls that were started in this scope so far
  uint64_t id() const { return id_; }

private:
  uint64_t id_;
};

}  // namespace Ostra
