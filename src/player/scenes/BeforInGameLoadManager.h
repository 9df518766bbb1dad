#pragma once

#include "core/Progress.h"
#include "core/Singletons.h"

namespace Ostra {

// Starts the patches, then loads what must be in memory for the whole game: the tables, and the assets that are never
// let go. Once, before the player enters.
class BeforInGameLoadManager : public Singleton<BeforInGameLoadManager>, public Bindable {
public:
  void Load(Callback<float> onProgressChange, Callback<> onFinished);  // at once when it was done before
  void Unload();                                                       // the next login begins anew

private:
  void loadAssets(const Callback<float>& onProgressChange);
  void handleOnStatusChange(IProgressItemBase& item);

  bool isLoad_ = false;
  Callback<> onFinished_;
  std::weak_ptr<IProgressItemBase> running_;
};

}  // namespace Ostra
