#pragma once

#include <vector>

#include "core/Progress.h"
#include "core/Singletons.h"

namespace Ostra {

// Starts the patches, then loads the tables and the assets that stay in memory during the whole game. Runs once, before
// the player enters the game.
class BeforInGameLoadManager : public Singleton<BeforInGameLoadManager>, public Bindable {
public:
  // If everything is loaded, calls `onFinished` at once. If the loading is still running, calls it at the end, because
  // the player can't enter the game without the tables.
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
