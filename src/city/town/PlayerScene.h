#pragma once

#include <string>

#include "objects/Routine.h"
#include "scenes/GameSceneBase.h"
#include "state/BattleHooks.h"

namespace Ostra {

class MapRawData;
class MapRawDataSceneLoader;

// Parameters for entering the city.
struct PlayerSceneParam {
  bool InInternal = false;  // starts inside the town hall
  std::string OpenUIID;     // screen that opens before the city is visible; empty: none
  ValueList UIParams;       // parameters for the screen `OpenUIID`
};

// The scene of a city, which is the player's own or one that they visit.
class PlayerScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlayerScene; }
  std::string MusicName() const override { return "MUSIC_BASE"; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return cameraAnimType_; }

  // Raised when the city is open, with the parent object of all buildings. Overlays over buildings start here.
  static Global<Event<Ref<Object>>> OnOpened;

  std::string RecordRootName;  // `recordRootName` of the last ChangeToBattleScene

  static void Enter(const PlayerSceneParam& param = {});
  // Leaves the city and starts a battle or a replay, or opens the layout editor if the mode is Edit. The meaning of
  // `recordRootName` and `jsonData` depends on the mode: see BattleHooks::leaveCity.
  static void ChangeToBattleScene(
      BattleModeType battleModeType, const std::string& recordRootName = {}, const Json& jsonData = {});

  // Raised after a change between the city and the inside of the town hall. The heroes of the attack lineup stand in
  // the town hall.
  Event<PlayerScene&> OnChangeFinish;
  void ChangeToInternal();
  void ChangeToCity();
  // Removes the altars of heroes that no longer defend the city. Adds missing altars, but only for defenders inside the
  // city that are also in the attack lineup.
  void RefreshHeroBuildInfo();

protected:
  void init(const Value& objParam) override;  // a PlayerSceneParam, a bool (true: starts in the town hall), or nothing
  void load() override;
  void exit() override;

private:
  void loadHall(const Callback<>& done);
  void loadAssets(const Callback<>& done);
  void openFirst(const Callback<>& done);
  void showThen(const std::string& uiID, const ValueList& params, Callback<> then);
  void handleOnShowUIFinished(std::string uiID);
  Routine open();
  void showMainView() const;
  void showView(const std::string& uiID, const std::string& music);
  void handleOnLevelup();
  void handleOnTitleChange();
  void handleOnShenqiUpdate();
  static void GenOutCityHeroAltar(MapRawData& city);

  PlayerSceneParam param_;
  std::string awaited_;  // screen that is being opened
  Callback<> whenOpen_;
  RoutineHandle opening_;
  KvLib::GameSceneAfterAnimEndCameraAnimType cameraAnimType_ = KvLib::GameSceneAfterAnimEndCameraAnimType::Normal;
};

}  // namespace Ostra
