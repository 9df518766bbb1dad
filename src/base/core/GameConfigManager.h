#pragma once

#include <string>

#include "core/GameServerPath.h"
#include "world/Global.h"

namespace Ostra {

// The source of the assets. PackageAssetBundle: archives in the installed package. LocalAssetBundle: also updated
// archives in the data folder. In the other modes, no assets are loaded.
enum class LoadAssetMode : int32_t { None, Resource, Editor, PackageAssetBundle, LocalAssetBundle };
enum class LanguageType : int32_t { None, CN, VELMAR, TW };

// The build configuration, read from the resource "GameConfig".
class GameConfigManager {
public:
  struct GameConfig {
    bool IsOpenLog = false;           // writes a log file for each start
    bool BuildGradleProject = false;  // neither this field nor the next one is used
    bool DeletePackageBundle = false;
    std::string TrackPrefix;  // prefix for the names of tracking events
    GameServerPath::ServerPathType ServerPathValue = GameServerPath::ServerPathType::Trunk;
    LoadAssetMode DefaultLoadMode = LoadAssetMode::Editor;
    Ostra::LanguageType LanguageType = Ostra::LanguageType::CN;
    bool NoHotter = false;       // doesn't check for updates at login
    bool CloseHotfix = false;    // doesn't load patches
    std::string ScriptKey;       // Public key that verifies downloaded scripts. Empty: only installed scripts run.
    std::string AnalyticsAppId;  // app id of this edition for the analytics SDK; empty: the SDK isn't started
    bool ShowRegistrationButton = false;
    bool ShowConsole = false;
    bool JumpOverGuide = false;   // skips the lessons of the tutorial, but not its battle
    bool JumpOverGuide2 = false;  // skips the lessons 6_1 to 6_5 of the tutorial
    // Addresses and texts of the chosen server environment. ServerPathTypeValueAttribute explains them.
    std::string CurrentServerPath, PostLogPath, TrackPath, Verification;
  };

  static GameConfig& Instance();  // reads the configuration at the first call
  static void Read();             // reads the configuration again
  static void SetServerPath();  // copies the server addresses of the environment ServerPathValue into the configuration

  // Whether the client is used to edit the game's content instead of to play. Stored on this device.
  static bool IsGameEditor();
  static void IsGameEditor(bool value);

  static Global<bool> IsReviewStatus;  // the version check reported that this build is under review

  enum class MajiaType : int32_t { None, Majia_01, Majia_02, Majia_03 };
  static Global<MajiaType> majiaType;  // edition that is shown to the reviewers of an app store; None: the normal game

  // Returns false if JumpOverGuide is set, or if the client shows the edition for reviewers.
  static bool HasLessons();

  static constexpr const char* Platform = "Android";  // name of the platform that the version check sends to the server
};

}  // namespace Ostra
