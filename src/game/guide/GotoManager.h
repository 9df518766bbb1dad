#pragma once

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "guide/GotoRuns.h"

namespace Ostra {

// Leads the player somewhere: first into the right scene, then to the building, screen or hero itself.
//
//   GotoManager::Instance().Goto("Goto_TownHall");
//
// One way at a time. It fails when the player logs out, when another scene comes up, and when it takes too long.
class GotoManager : public Singleton<GotoManager>, public Bindable {
public:
  GotoManager();

  void Goto(const std::string& listID, Callback<> onSuccess = {});  // a row of the table Goto
  void Goto(std::shared_ptr<GotoItemBase> item, Callback<> onSuccess = {});

  std::shared_ptr<HeroData> Whom(const std::string& listID) const;  // the hero to whom a row leads; none for others

  const std::shared_ptr<GotoItemBase>& currentGotoItem() const { return currentGotoItem_; }
  bool IsGotoing() const { return currentGotoItem_ != nullptr; }

  Event<bool> OnGotoStatusChange;     // whether it is under way
  Event<std::string> OnGotoFinished;  // the row; empty for others
  Event<> OnGuideRefresh;             // after each success

private:
  void setCurrentGoto(std::shared_ptr<GotoItemBase> item);
  void reachScene();
  void travel(KvLib::GameSceneType scene, bool intoHall);
  void handleOnLoadFinished(KvLib::GameSceneType scene);
  void handleOnLogout() { gotoFail(); }
  void run();
  void handleOnGotoRunFinished();
  void gotoFail(const std::string& why = {});
  void end();

  std::shared_ptr<GotoItemBase> currentGotoItem_;
  std::shared_ptr<IGotoRun> currentGotoRun_;
  Callback<> OnGotoSuccess_;
  std::shared_ptr<CoolTimeInfo> longest_;  // until it fails
  bool hasTravelled_ = false;
};

}  // namespace Ostra
