#include "core/GameConfigManager.h"

#include "app/Preferences.h"
#include "core/TextResource.h"

namespace Ostra {

namespace {

Global<std::optional<GameConfigManager::GameConfig>> instance;

constexpr const char* kEditorKey = "IsGameEditor";

// The content of the resource "GameConfig". It consists of the configuration and the edition that the reviewers of an
// app store get to see.
struct GameConfigFile : GameConfigManager::GameConfig {
  GameConfigManager::MajiaType MajiaType = GameConfigManager::MajiaType::None;
};

}  // namespace

Global<bool> GameConfigManager::IsReviewStatus;
Global<GameConfigManager::MajiaType> GameConfigManager::majiaType;

GameConfigManager::GameConfig& GameConfigManager::Instance() {
  if (!*instance) Read();
  return **instance;
}

void GameConfigManager::Read() {
  const std::optional<GameConfigFile> resource = readTextResource<GameConfigFile>("GameConfig");
  *majiaType = resource ? resource->MajiaType : MajiaType::None;
  *instance = resource;
  if (*instance) return SetServerPath();
  Log::error("游戏配置未初始化,请停止运行游戏,点击菜单项 游戏配置/Window 选择服务器地址,并点击确定来生成游戏配置");
  instance->emplace();
}

void GameConfigManager::SetServerPath() {
  GameConfig& config = Instance();
  const auto* environment = GameServerPath::ServerPathManager::Instance().Item(config.ServerPathValue);
  if (!environment) return;
  config.CurrentServerPath = environment->ServerPath;
  config.PostLogPath = environment->PostLogPath;
  config.TrackPath = environment->TrackPath;
  config.Verification = environment->Verification;
}

bool GameConfigManager::HasLessons() {
  return !Instance().JumpOverGuide && (!*IsReviewStatus || *majiaType == MajiaType::None);
}

bool GameConfigManager::IsGameEditor() { return service<Preferences>().getInt(kEditorKey) > 0; }
void GameConfigManager::IsGameEditor(bool value) { service<Preferences>().setInt(kEditorKey, value); }

const EnumTable<LoadAssetMode> kLoadAssetMode = Members<LoadAssetMode::None, LoadAssetMode::Resource,
    LoadAssetMode::Editor, LoadAssetMode::PackageAssetBundle, LoadAssetMode::LocalAssetBundle>{};
const EnumTable<LanguageType> kLanguageType =
    Members<LanguageType::None, LanguageType::CN, LanguageType::VELMAR, LanguageType::TW>{};

using GameConfig = GameConfigManager::GameConfig;
const MemberTable<GameConfig> kGameConfig = Members<&GameConfig::IsOpenLog, &GameConfig::BuildGradleProject,
    &GameConfig::DeletePackageBundle, &GameConfig::TrackPrefix, &GameConfig::ServerPathValue,
    &GameConfig::DefaultLoadMode, &GameConfig::LanguageType, &GameConfig::NoHotter, &GameConfig::CloseHotfix,
    &GameConfig::ScriptKey, &GameConfig::AnalyticsAppId, &GameConfig::ShowRegistrationButton, &GameConfig::ShowConsole,
    &GameConfig::JumpOverGuide, &GameConfig::JumpOverGuide2, &GameConfig::CurrentServerPath, &GameConfig::PostLogPath,
    &GameConfig::TrackPath, &GameConfig::Verification>{};
const MemberTable<GameConfigFile, GameConfig> kGameConfigFile = Members<&GameConfigFile::MajiaType>{};

const EnumTable<GameConfigManager::MajiaType> kMajiaType =
    Members<GameConfigManager::MajiaType::None, GameConfigManager::MajiaType::Majia_01,
        GameConfigManager::MajiaType::Majia_02, GameConfigManager::MajiaType::Majia_03>{};
const MemberTable<GameConfigManager> kGameConfigManager = Members<&GameConfigManager::Instance,
    taking<>(&GameConfigManager::IsGameEditor), taking<bool>(&GameConfigManager::IsGameEditor),
    &GameConfigManager::IsReviewStatus, &GameConfigManager::majiaType, &GameConfigManager::Platform>{};

}  // namespace Ostra
