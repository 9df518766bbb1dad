#pragma once

#include <filesystem>

#include "match/PVEMap.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

// The scene of the stage editor, in which developers create the maps of stages. It is edited like the player's city,
// but nothing costs anything, and the defenders come from the tables. `./run --edit` opens it instead of the login.
class PveEditorScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PveEditor; }
  std::string MusicName() const override { return "MUSIC_BASE"; }

  // The heroes that the designer can choose from have ids from this number on. Heroes on the map have lower ids.
  static constexpr int64_t kFirstSample = 1'000'000;

  std::string StageFilePath;  // file in which the opened stage is saved; empty: a new stage

  static void Begin();  // opens an empty map
  static void OpenMap(const std::string& filePath);
  static void show(const PVEMap& map, const std::string& filePath);
  // Saves the map in a file. `type` 1: the designer continues to edit this file; other values: the opened file stays
  // the same.
  void SaveMap(const std::string& filePath, int32_t type);
  PVEMap Map() const;      // the current state of the map
  bool IsChanged() const;  // since it was opened or saved

protected:
  void init(const Value& objParam) override;  // {"MapGridInfoName": .., "MapName": .., "StageFilePath": ..}
  void load() override;
  void exit() override;

private:
  Routine open();

  RoutineHandle opening_;
  std::string saved_;  // the map as it was opened or saved last
};

}  // namespace Ostra
