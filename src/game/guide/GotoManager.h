#pragma once

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "guide/GotoRuns.h"

namespace Ostra {

// Leads the player to a screen, a building or a hero. If needed, it loads the right scene first.
//
//   GotoManager::Instance().Goto("Goto_TownHall");
//
// Only one Goto can run at a time. It fails if the player logs out, if another scene opens, or if the destination isn't
// reached within 15 seconds after the right scene has loaded.
class GotoManager : public Singleton<GotoManager>, public CallbackReceiver {
public:
  GotoManager();

  void Goto(const std::string& listID, Callback<> onSuccess = {});  // `listID`: a row of the table Goto
  void Goto(std::shared_ptr<GotoItemBase> item, Callback<> onSuccess = {});

  // Returns the hero to which this row of the table Goto leads; null: no hero fits, or the row leads to something else.
  std::shared_ptr<HeroData> Whom(const std::string& listID) const;

  const std::shared_ptr<GotoItemBase>& currentGotoItem() const { return currentGotoItem_; }
  bool IsGotoing() const { return currentGotoItem_ != nullptr; }

  Event<bool> OnGotoStatusChange;     // true: started, false: ended
  // The id of the destination in the table Goto; empty: the destination isn't in this table.
  Event<std::string> OnGotoFinished;
  Event<> OnGuideRefresh;             // raised after OnGotoFinished; no code of the client listens to it

private:
  void setCurrentGoto(std::shared_ptr<GotoItemBase> item);
  void reachScene();
  void changeScene(KvLib::GameSceneType scene, bool intoHall);
  void handleOnLoadFinished(KvLib::GameSceneType scene);
  void handleOnLogout() { gotoFail(); }
  void run();
  void handleOnGotoRunFinished();
  void gotoFail(const std::string& why = {});
  void end();

  std::shared_ptr<GotoItemBase> currentGotoItem_;
  std::shared_ptr<IGotoRun> currentGotoRun_;
  Callback<> OnGotoSuccess_;
  std::shared_ptr<CoolTimeInfo> timeout_;
  bool hasChangedScene_ = false;
};

}  // namespace Ostra
