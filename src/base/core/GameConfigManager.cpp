#include "core/GameConfigManager.h"

#include "app/Preferences.h"
#include "core/TextResource.h"

namespace Ostra {

namespace {

Global<std::optional<GameConfigManager::GameConfig>> instance;

constexpr const char* kEditorKey = "IsGameEditor";

}  // namespace

Global<bool> GameConfigManager::IsReviewStatus;
Global<GameConfigManager::MajiaType> GameConfigManager::majiaType;

GameConfigManager::GameConfig& GameConfigManager::Instance() {
  if (!*instance) Read();
  return **instance;
}

void GameConfigManager::Read() {
  *instance = readTextResource<GameConfig>("GameConfig");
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

bool GameConfigManager::IsGameEditor() { return service<Preferences>().getInt(kEditorKey) > 0; }
void GameConfigManager::IsGameEditor(bool value) { service<Preferences>().setInt(kEditorKey, value); }

const DescribedEnum<LoadAssetMode> kLoadAssetMode = {
    {"None", LoadAssetMode::None},
    {"Resource", LoadAssetMode::Resource},
    {"Editor", LoadAssetMode::Editor},
    {"PackageAssetBundle", LoadAssetMode::PackageAssetBundle},
    {"LocalAssetBundle", LoadAssetMode::LocalAssetBundle},
};
const DescribedEnum<LanguageType> kLanguageType = {
    {"None", LanguageType::None},
    {"CN", LanguageType::CN},
    {"VELMAR", LanguageType::VELMAR},
    {"TW", LanguageType::TW},
};

using GameConfig = GameConfigManager::GameConfig;
const Described<GameConfig> kGameConfig = {
    {"IsOpenLog", &GameConfig::IsOpenLog},
    {"BuildGradleProject", &GameConfig::BuildGradleProject},
    {"DeletePackageBundle", &GameConfig::DeletePackageBundle},
    {"TrackPrefix", &GameConfig::TrackPrefix},
    {"ServerPathValue", &GameConfig::ServerPathValue},
    {"DefaultLoadMode", &GameConfig::DefaultLoadMode},
    {"LanguageType", &GameConfig::LanguageType},
    {"NoHotter", &GameConfig::NoHotter},
    {"CloseHotfix", &GameConfig::CloseHotfix},
    {"ScriptKey", &GameConfig::ScriptKey},
    {"AnalyticsAppId", &GameConfig::AnalyticsAppId},
    {"ShowRegistrationButton", &GameConfig::ShowRegistrationButton},
    {"ShowConsole", &GameConfig::ShowConsole},
    {"JumpOverGuide", &GameConfig::JumpOverGuide},
    {"JumpOverGuide2", &GameConfig::JumpOverGuide2},
    {"CurrentServerPath", &GameConfig::CurrentServerPath},
    {"PostLogPath", &GameConfig::PostLogPath},
    {"TrackPath", &GameConfig::TrackPath},
    {"Verification", &GameConfig::Verification},
};

}  // namespace Ostra
