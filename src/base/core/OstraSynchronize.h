#pragma once

#include <mutex>
#include <vector>

#include "objects/Component.h"

namespace Ostra::OstraSynchronize {

// A manager that receives data on other threads and processes it on the main thread.
class IOstraSynchronize : public CallbackReceiver {
public:
  virtual ~IOstraSynchronize() = default;
  virtual void Synchronize() = 0;  // called each frame
  virtual void Dispose() = 0;      // called when the game ends
};

// Calls Synchronize() of all registered managers in each frame.
class OstraSynchronizeScript : public Component {
public:
  // The first call must be on the main thread.
  static void AddSynchronizeItem(IOstraSynchronize& synchItem);
  static void RemoveSynchronizeItem(IOstraSynchronize& synchItem);

  void onFrame() override;
  void onDestroyed() override;
};

}  // namespace Ostra::OstraSynchronize
