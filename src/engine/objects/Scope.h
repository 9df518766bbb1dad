#pragma once

#include <cstdint>

namespace Ostra {

// What is started in a scope (a battle, a screen) stops with it, whichever components it belongs to.
class Scope {
public:
  Scope();
  ~Scope() { stop(); }
  Scope(const Scope&) = delete;

  void stop() const;  // all routines and delayed calls started in it so far
  uint64_t id() const { return id_; }

private:
  uint64_t id_;
};

}  // namespace Ostra
