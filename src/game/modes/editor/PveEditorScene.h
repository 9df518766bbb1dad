#pragma once

#include <filesystem>

#include "match/PVEMap.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

// Where the places of stages are drawn: the city with its fingers, but nothing costs anything, and who defends it comes
// from the tables. `./run --edit` begins here in place of the login.
class PveEditorScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PveEditor; }
  std::string MusicName() const override { return "MUSIC_BASE"; }

  // Heroes to choose from are numbered from there; those who stand there count from 1.
  static constexpr int64_t kFirstSample = 1'000'000;

  std::string StageFilePath;  // of the map that is being drawn; empty: it is new

  static void Begin();  // with an empty ground, and a hero for each row of EnemyHero
  static void OpenMap(const std::string& filePath);
  static void show(const PVEMap& map, const std::string& filePath);
  void SaveMap(const std::string& filePath, int32_t type);  // 1: it is drawn on there
  PVEMap Map() const;                                       // as it stands

protected:
  void init(const Value& objParam) override;  // {"MapGridInfoName": .., "MapName": .., "StageFilePath": ..}
  void load() override;
  void exit() override;

private:
  Routine open();

  RoutineHandle opening_;
};

}  // namespace Ostra
