#include "WorldTest.h"
#include "core/GameConfigManager.h"
#include "resources/Resources.h"

namespace Ostra {
namespace {

using GameServerPath::ServerPathManager;
using GameServerPath::ServerPathType;

struct Files : AssetSource {
  explicit Files(std::map<std::string, std::string> files) : files(std::move(files)) {}
  std::optional<std::string> read(const std::string& path) override {
    const auto found = files.find(path);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
  std::map<std::string, std::string> files;
};

class Configuration : public WorldTest {
protected:
  static void provide(std::map<std::string, std::string> files) {
    service<Resources>().add(std::make_unique<Files>(std::move(files)));
  }
  static constexpr const char* kPaths = R"({"Test": {"ServerPath": "http://t/{0}", "PostLogPath": "http://t/err"},
      "Trunk": {"ServerPath": "http://trunk/{0}"}})";
};

TEST_F(Configuration, MissingSettingsHaveDefaultsAndAddressesDependOnTheServerEnvironment) {
  provide({{"GameConfig.json", "{}"}, {"ServerPaths.json", kPaths}});
  auto& config = GameConfigManager::Instance();
  EXPECT_EQ(config.DefaultLoadMode, LoadAssetMode::Editor);
  EXPECT_EQ(config.CurrentServerPath, "http://trunk/{0}");

  config.ServerPathValue = ServerPathType::Test;
  GameConfigManager::SetServerPath();
  EXPECT_EQ(config.PostLogPath, "http://t/err");

  config.ServerPathValue = ServerPathType::SEA;
  GameConfigManager::SetServerPath();
  EXPECT_TRUE(log.take("未找到SEA对应的服务器地址"));
  EXPECT_EQ(config.CurrentServerPath, "http://t/{0}");
}

TEST_F(Configuration, MissingOrDamagedConfigurationUsesDefaults) {
  for (const char* text : {"", R"({"IsOpenLog": tr)"}) {
    restart();
    provide({{"GameConfig.json", text}});
    EXPECT_EQ(GameConfigManager::Instance().ServerPathValue, ServerPathType::Trunk);
    EXPECT_EQ(GameConfigManager::Instance().CurrentServerPath, "");
    EXPECT_TRUE(log.take("游戏配置未初始化"));
  }
  EXPECT_TRUE(log.take("GameConfig.json"));
}

TEST_F(Configuration, EditorModeSurvivesARestart) {
  dataFolder();
  EXPECT_FALSE(GameConfigManager::IsGameEditor());
  GameConfigManager::IsGameEditor(true);
  restart();
  EXPECT_TRUE(GameConfigManager::IsGameEditor());
}

TEST_F(Configuration, ConfigurationInTheRepositoryHasAServerAddress) {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  EXPECT_NE(GameConfigManager::Instance().CurrentServerPath, "");
}

}  // namespace
}  // namespace Ostra
