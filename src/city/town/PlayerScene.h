#pragma once

#include <string>

#include "objects/Routine.h"
#include "scenes/GameSceneBase.h"
#include "state/BattleHooks.h"

namespace Ostra {

class MapRawData;
class MapRawDataSceneLoader;

// How the city is entered.
struct PlayerSceneParam {
  bool InInternal = false;  // inside the town hall
  std::string OpenUIID;     // a screen that opens once he has seen his city; empty: none
  ValueList UIParams;       // its parameters
};

// The city: the player's own, or one that he visits.
class PlayerScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlayerScene; }
  std::string MusicName() const override { return "MUSIC_BASE"; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return cameraAnimType_; }

  // With the object that all buildings stand below: who shows something over them begins now.
  static Global<Event<Ref<Object>>> OnOpened;

  static void Enter(const PlayerSceneParam& param = {});
  // Out of the city. A battle takes the name of its stage or record, or what was found to fight against.
  static void ChangeToBattleScene(
      BattleModeType battleModeType, const std::string& recordRootName = {}, const Json& jsonData = {});

  // Between the city and its hall, where the heroes stand that attack.
  Event<PlayerScene&> OnChangeFinish;
  void ChangeToInternal();
  void ChangeToCity();
  void RefreshHeroBuildInfo();  // the altars of the city follow its lineup of defence

protected:
  void init(const Value& objParam) override;  // a PlayerSceneParam, or whether to begin in the hall, or nothing
  void load() override;
  void exit() override;

private:
  void loadHall(const Callback<>& done);
  void loadAssets(const Callback<>& done);
  Routine open();
  void showMainView() const;
  void showView(const std::string& uiID, const std::string& music);
  void handleOnLevelup();
  void handleOnTitleChange();
  void handleOnShenqiUpdate();
  static void GenOutCityHeroAltar(MapRawData& city);

  PlayerSceneParam param_;
  RoutineHandle opening_;
  KvLib::GameSceneAfterAnimEndCameraAnimType cameraAnimType_ = KvLib::GameSceneAfterAnimEndCameraAnimType::Normal;
};

}  // namespace Ostra
