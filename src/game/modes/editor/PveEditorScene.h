#pragma once

#include <filesystem>
#include <optional>
#include <string>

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

  static void Begin();  // opens the changes that weren't saved when the editor ended, or an empty map
  static void OpenMap(const std::string& filePath);
  // `isUnsaved`: the map differs from the one in the file.
  static void show(const PVEMap& map, const std::string& filePath, bool isUnsaved = false);
  // Saves the map in a file. `type` 1: the designer continues to edit this file; other values: the opened file stays
  // the same.
  void SaveMap(const std::string& filePath, int32_t type);
  PVEMap Map() const;      // the current state of the map, without a new building that isn't confirmed yet
  bool IsChanged() const;  // since it was opened or saved

protected:
  // {"MapGridInfoName": .., "MapName": .., "StageFilePath": .., "IsUnsaved": ..}
  void init(const Value& objParam) override;
  void load() override;
  void exit() override;

private:
  static bool openUnsaved();
  Routine run();
  void keepUnsaved();

  RoutineHandle running_;
  bool isUnsaved_ = false;
  std::string saved_;  // the map as it was opened or saved last; empty: it was opened with unsaved changes
  std::optional<std::string> kept_;  // the unsaved changes that are stored, see keepUnsaved(); none: unknown
};

}  // namespace Ostra
