#pragma once

#include "reflection/NotNull.h"
#include "town/BuildingInfo.h"

namespace Ostra {

struct ReqOneInfo;
struct buildingsTableItem;

// Starts, finishes and cancels work on a building, such as its construction and its upgrades. Changes are visible
// immediately, and are sent to the server.
class BuildingWorkManager {
public:
  static void StartUpgrade(const NotNull<BuildingData>& record);
  // Converts the building into one of up to three other buildings. `choice` is the number of the new building, from 1.
  static void StartReform(const NotNull<BuildingData>& record, int32_t choice);
  static void StartBuildingBuild(Ref<BuildingInfo> info);
  static void StartBuildingDecorate(Ref<BuildingInfo> info);
  struct EndOfWork {
    bool tellsServer;     // false: the server already knows that the work ends
    bool hasScaffolding;  // the scaffolding must be removed
  };
  static constexpr EndOfWork kTimeIsOver{true, true}, kPaidWithGems{false, true}, kTookNoTime{false, false};
  static void FinishBuildProcess(Ref<BuildingInfo> info, WallTime now, EndOfWork end);
  static void OnClickQuickFinishButton(Ref<BuildingInfo> info);
  static void SendComplete_Gem(Ref<BuildingInfo> info, WallTime now, int32_t cost);
  static void OnClickStopBuildButton(Ref<BuildingInfo> info);
  // Shortens the repair of the gate by `addSeconds`, for the price `cost`. `addSeconds` below 0: finishes the repair.
  static void AddRepairTime(
      const std::shared_ptr<BuildingData>& gate, int32_t type, int32_t addSeconds, const ReqOneInfo& cost);

private:
  static void finishConstruction(Ref<BuildingInfo> info, EndOfWork end);
  static void finishUpgrade(Ref<BuildingInfo> info, EndOfWork end);
  static Ref<BuildingInfo> recreateObject(Ref<BuildingInfo> info, const buildingsTableItem& row);
  // Shows the gained experience a moment later. If `timer` stops its routines before, doesn't show it.
  static void showExperience(Ref<BuildingInfo> info, Ref<Component> timer);
  static void refreshFinishDialog();
  static void finishForGems(bool yes);
  static void askForRoom(Ref<BuildingInfo> info);
  static void stopWork(Ref<BuildingInfo> info);
};

}  // namespace Ostra
