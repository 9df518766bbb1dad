#pragma once

#include <mutex>
#include <vector>

#include "objects/Component.h"

namespace Ostra::OstraSynchronize {

// A manager that receives on other threads, and hands over on the main thread what it got.
class IOstraSynchronize : public Bindable {
public:
  virtual ~IOstraSynchronize() = default;
  virtual void Synchronize() = 0;  // each frame
  virtual void Dispose() = 0;      // the game ends
};

// Gives these managers their turn, in the order in which they registered. One that is gone is forgotten.
class OstraSynchronizeScript : public Component {
public:
  // The first one is added on the main thread.
  static void AddSynchronizeItem(IOstraSynchronize& synchItem);
  static void RemoveSynchronizeItem(IOstraSynchronize& synchItem);

  void onFrame() override;
  void onDestroyed() override;
};

}  // namespace Ostra::OstraSynchronize
