#include "world/World.h"

#include <thread>

#include "objects/DelayedCalls.h"
#include "objects/Objects.h"
#include "objects/Routines.h"
#include "world/Global.h"
#include "world/Log.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

std::atomic<std::thread::id> mainThread;
std::atomic<size_t> globalCount = 0;

}  // namespace

std::atomic<World*> World::current_ = nullptr;

bool onMainThread() { return mainThread.load(std::memory_order_relaxed) == std::this_thread::get_id(); }

#ifndef NDEBUG
void checkMainThread() {
  if (World::exists() && !onMainThread()) throw Error("Objects and events can only be used on the main thread");
}
#endif

World::World() : globals_(new std::atomic<void*>[kMostGlobals]()) {
  if (exists()) throw Error("There is already a world. Only one can exist at a time.");
  mainThread = std::this_thread::get_id();
  current_ = this;
  objects_ = std::make_unique<Objects>();
  routines_ = std::make_unique<Routines>();
  delayedCalls_ = std::make_unique<DelayedCalls>();
}

World::~World() {
  playing_ = false;
  objects_->endAll();
  // While a service is being destroyed, it may use older services, and these may create further global values.
  while (!globalsMade_.empty()) {
    auto [index, value] = std::move(globalsMade_.back());
    globalsMade_.pop_back();
    // The destructor runs before `globals_` is changed, because it may still look up the value there.
    value.reset();
    globals_[index] = nullptr;
  }
  delayedCalls_.reset();
  routines_.reset();
  objects_.reset();
  current_ = nullptr;
}

void World::raise(Stage stage) {
  at(stage).each([](const Callback<>& part) {
    try {
      part();
    } catch (...) {
      Log::currentException("A callback that runs in each frame failed in " + readableTypeName(part.owner()));
    }
  });
}

void World::step(double frameTime) {
  if (!(frameTime >= 0)) throw Error("A frame can't last {} s", frameTime);
  checkMainThread();
  if (!clock.hasConstantDelta()) return frame(frameTime, frameTime * clock.timeScale(), true);
  const double length = clock.constantDelta_;
  const int due = clock.planFrames(frameTime);
  if (due == 0) return frame(frameTime, 0, true);
  for (int i = 1; i <= due; ++i) frame(frameTime / due, length, i == due);
}

void World::frame(double frameTime, double scaled, bool isDrawn) {
  clock.beginFrame(frameTime, scaled);
  raise(Stage::Begin);
  raise(Stage::Input);
  while (clock.beginFixedStep()) objects_->runFixedStep();
  clock.endFixedSteps();
  objects_->runFrame();
  // Pictures between two steps of a battle don't count. Otherwise a contact could begin a step earlier on fast
  // computers.
  if (scaled > 0) raise(Stage::Contacts);
  routines_->run();
  delayedCalls_->run();
  objects_->runAnimation();
  raise(Stage::Animation);
  objects_->runLate();
  raise(Stage::Layout);
  if (isDrawn) raise(Stage::Drawing);
  objects_->endDestroyed();
  raise(Stage::End);
}

WorldVariableBase::WorldVariableBase() : index_(globalCount++) {}

void* WorldVariableBase::create(const std::function<std::shared_ptr<void>()>& make) const {
  World& world = World::current();
  if (index_ >= World::kMostGlobals)
    throw Error("The program has more than {} global variables and services", World::kMostGlobals);
  const std::scoped_lock lock(world.globalsMutex_);
  if (void* madeMeanwhile = find()) return madeMeanwhile;
  std::shared_ptr<void> value = make();
  void* const address = value.get();
  if (find()) throw Error("A service used itself while it was being created");
  world.globalsMade_.emplace_back(index_, std::move(value));
  world.globals_[index_].store(address, std::memory_order_release);
  return address;
}

}  // namespace Ostra
