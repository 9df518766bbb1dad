#pragma once

#include <vector>

#include "core/Progress.h"
#include "core/Singletons.h"

namespace Ostra {

// Starts the patches, then loads what must be in memory for the whole game: the tables, and the assets that are never
// let go. Once, before the player enters.
class BeforInGameLoadManager : public Singleton<BeforInGameLoadManager>, public Bindable {
public:
  // At once when it was done before. Whoever comes while it goes on waits, too: nobody enters without the tables.
  void Load(Callback<float> onProgressChange, Callback<> onFinished);
  void Unload();  // the next login begins anew

private:
  struct Waiting {
    Callback<float> onProgressChange;
    Callback<> onFinished;
  };

  void loadAssets();
  void handleOnProgressChange(IProgressItemBase& item);
  void handleOnStatusChange(IProgressItemBase& item);

  enum class State { Empty, Loading, Loaded } state_ = State::Empty;
  std::vector<Waiting> waiting_;
  std::weak_ptr<IProgressItemBase> running_;
};

}  // namespace Ostra
