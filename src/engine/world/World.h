#pragma once

#include <array>
#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "values/Error.h"
#include "values/Event.h"
#include "world/Clock.h"

namespace Ostra {

class Objects;
class Routines;
class DelayedCalls;

// Where the parts of the engine that a world doesn't know itself join the frame, in this order.
enum class Stage {
  Input,      // before anything else
  Contacts,   // after the frame callbacks
  Animation,  // after routines, delayed calls and the components' onAnimation
  Layout,     // after the late callbacks
  Drawing,
  End,  // after what was destroyed has ended
  Count
};

// Everything that can change and outlives a call: objects, services, class-wide values, clocks. One exists at a time.
class World {
public:
  World();
  ~World();
  World(const World&) = delete;

  static World& current();  // throws when there is none
  static bool exists() { return current_.load(std::memory_order_relaxed) != nullptr; }

  // False from the moment on at which the world ends: nothing may be created then.
  bool playing() const { return playing_; }

  // One frame: input; the due fixed steps; frame callbacks; contacts; routines; delayed calls; animation; late
  // callbacks; layout; drawing; the end of what was destroyed. Where frames are even, see Clock, as many as are due,
  // and only the last is drawn.
  void step(double frameTime);
  Event<>& at(Stage stage) { return stages_[static_cast<size_t>(stage)]; }

  Clock clock;

  Objects& objects() { return *objects_; }
  Routines& routines() { return *routines_; }
  DelayedCalls& delayedCalls() { return *delayedCalls_; }

private:
  friend class GlobalSlot;
  static constexpr size_t kMostGlobals = 4096;

  void raise(Stage stage);
  void frame(double frameTime, double scaled, bool isDrawn);

  static std::atomic<World*> current_;

  std::atomic<bool> playing_ = true;
  std::array<Event<>, static_cast<size_t>(Stage::Count)> stages_;
  std::unique_ptr<Objects> objects_;
  std::unique_ptr<Routines> routines_;
  std::unique_ptr<DelayedCalls> delayedCalls_;

  std::recursive_mutex globalsMutex_;
  std::unique_ptr<std::atomic<void*>[]> globals_;
  std::vector<std::pair<size_t, std::shared_ptr<void>>> globalsMade_;  // in the order of their making
};

inline World& World::current() {
  World* world = current_.load(std::memory_order_relaxed);
  if (!world) [[unlikely]]
    throw Error("There is no world");
  return *world;
}

}  // namespace Ostra
