#pragma once

#include <vector>

#include "core/Progress.h"
#include "core/Singletons.h"

namespace Ostra {

// Runs the patches, then loads the tables and the assets that the game needs from its beginning. The player can only
// enter the game afterwards.
class BeforInGameLoadManager : public Singleton<BeforInGameLoadManager>, public CallbackReceiver {
public:
  // Calls `onFinished` when everything is loaded, or at once if it already is.
  void Load(Callback<float> onProgressChange, Callback<> onFinished);
  void Unload();  // unloads the tables, the patches and the script module, and cancels a running Load()

private:
  struct LoadCallbacks {
    Callback<float> onProgressChange;
    Callback<> onFinished;
  };

  void loadAssets();
  void handleOnProgressChange(IProgressItemBase& item);
  void handleOnStatusChange(IProgressItemBase& item);

  enum class State { Empty, Loading, Loaded } state_ = State::Empty;
  std::vector<LoadCallbacks> waiting_;
  std::weak_ptr<IProgressItemBase> running_;
};

}  // namespace Ostra
