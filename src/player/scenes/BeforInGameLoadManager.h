#pragma once

#include <vector>

#include "core/Progress.h"
#include "core/Singletons.h"

namespace Ostra {

// Starts the patches, then loads the tables and the assets that stay in memory during the whole game. The player can
// only enter the game afterwards.
class BeforInGameLoadManager : public Singleton<BeforInGameLoadManager>, public CallbackReceiver {
public:
  // Calls `onFinished` when everything is loaded, or at once if it already is.
  void Load(Callback<float> onProgressChange, Callback<> onFinished);
  void Unload();  // the next login loads everything again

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
