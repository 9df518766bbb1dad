#pragma once

#include <array>
#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "values/Error.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

class Objects;
class Routines;
class DelayedCalls;

// The stages of a frame at which other parts of the engine are called, in this order.
enum class Stage {
  Begin,  // the clocks have advanced
  Input,
  Contacts,   // after onFrame() of all components, but only if game time passes: triggers report new contacts
  Animation,  // after onAnimation() of all components: tweens advance
  Layout,     // after onLate() of all components
  Drawing,
  End,  // at the end of the frame, after destroyed objects were deleted
  Count
};

// Owns the changing data of the program: objects, services, global values and clocks. Only one world exists at a time.
class World {
public:
  World();
  ~World();
  World(const World&) = delete;

  static World& current();  // throws if there is none
  static bool exists() { return current_.load(std::memory_order_relaxed) != nullptr; }

  // True until the world begins to end. After that, no objects can be created.
  bool playing() const { return playing_; }

  // Runs one frame: input, due fixed steps, onFrame(), contacts, routines, delayed calls, onAnimation(), onLate(),
  // layout, drawing, deletion of destroyed objects. If game frames have a constant length (see FrameClock), runs as
  // many as are due and draws only the last one. If none is due, runs a frame in which the game time stands still.
  void step(double frameTime);
  Event<>& at(Stage stage) { return stages_[static_cast<size_t>(stage)]; }

  FrameClock clock;

  Objects& objects() { return *objects_; }
  Routines& routines() { return *routines_; }
  DelayedCalls& delayedCalls() { return *delayedCalls_; }

private:
  friend class WorldVariableBase;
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
  std::vector<std::pair<size_t, std::shared_ptr<void>>> globalsMade_;  // in the order of creation
};

inline World& World::current() {
  World* world = current_.load(std::memory_order_relaxed);
  if (!world) [[unlikely]]
    throw Error("There is no world. Create a World first.");
  return *world;
}

}  // namespace Ostra
