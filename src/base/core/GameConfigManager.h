#pragma once

#include <string>

#include "core/GameServerPath.h"
#include "world/Global.h"

namespace Ostra {

enum class LoadAssetMode : int32_t { None, Resource, Editor, PackageAssetBundle, LocalAssetBundle };
enum class LanguageType : int32_t { None, CN, VELMAR, TW };

// What a build was made with, from the resource "GameConfig".
class GameConfigManager {
public:
  struct GameConfig {
    bool IsOpenLog = false;           // a log file for each run
    bool BuildGradleProject = false;  // these two are for those who make the build
    bool DeletePackageBundle = false;
    std::string TrackPrefix;  // before the name of each step that is tracked
    GameServerPath::ServerPathType ServerPathValue = GameServerPath::ServerPathType::Trunk;
    LoadAssetMode DefaultLoadMode = LoadAssetMode::Editor;
    Ostra::LanguageType LanguageType = Ostra::LanguageType::CN;
    bool NoHotter = false;       // no look for updates at login
    bool CloseHotfix = false;    // no patches
    std::string ScriptKey;       // who signs downloaded scripts: without a key, only installed ones run
    std::string AnalyticsAppId;  // of this edition at the game-analytics SDK; empty: it isn't started
    bool ShowRegistrationButton = false;
    bool ShowConsole = false;
    bool JumpOverGuide = false;   // no tutorial
    bool JumpOverGuide2 = false;  // no guides to single functions
    // Of the environment: see ServerPathTypeValueAttribute.
    std::string CurrentServerPath, PostLogPath, TrackPath, Verification;
  };

  static GameConfig& Instance();  // read when first asked for
  static void Read();             // anew, in place of the present one
  static void SetServerPath();    // takes over the addresses of ServerPathValue

  // The mode in which the game's contents are edited: a setting of this device.
  static bool IsGameEditor();
  static void IsGameEditor(bool value);

  static Global<bool> IsReviewStatus;  // the version check found this build under review

  enum class MajiaType : int32_t { None, Majia_01, Majia_02, Majia_03 };
  static Global<MajiaType> majiaType;  // the edition

  static constexpr const char* Platform = "Android";  // what the version check is told
};

}  // namespace Ostra
