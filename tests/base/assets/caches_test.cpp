#include "AssetTest.h"
#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "assets/AssetLoadTypeManager.h"
#include "canvas/Image.h"
#include "core/Hooks.h"
#include "drawing/PictureFile.h"
#include "tables/ContentTables.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class AssetCaches : public AssetTest {
protected:
  AssetCaches() {
    AssetManager::Instance().Init();
    for (const AssetType kind : {AssetType::WallTexture, AssetType::GuildTexture, AssetType::TxtData})
      AssetManager::Instance().GetAssetItemManager(kind).OnRemoveAseetItem +=
          [this](AssetType, const std::string& name) { removed.push_back(name); };
  }
  static std::string picture(int width) { return writePng(Texture(width, 1)); }

  AssetItemManager_TxtData& texts = AssetItemManager_TxtData::Instance();
  std::vector<std::string> removed;
};

TEST_F(AssetCaches, FileIsLoadedOnceAndKeptUntilAllAssetsAreReleased) {
  pack("gameassets/txtdata/units/spells", {{"Spells.txt", "(spell)"}});
  EXPECT_FALSE(texts.HasAssetItem("Units/Spells"));
  const auto spells = texts.GetAssetItem("Units/Spells");
  EXPECT_EQ(spells->text(), "(spell)");
  EXPECT_EQ(RTTextManager::Instance().GetText("Units/Spells"), "(spell)");
  EXPECT_EQ(AssetManager::Instance().GetAssetItem<TextAsset>(AssetType::TxtData, "Units/Spells"), spells);
  EXPECT_THROW(AssetManager::Instance().GetAssetItem<Texture>(AssetType::TxtData, "Units/Spells"), Error);

  texts.StrategyRelease();  // has no effect on texts
  EXPECT_TRUE(texts.HasAssetItem("Units/Spells"));
  AssetManager::Instance().FixedRelease();
  EXPECT_THAT(removed, ElementsAre("Units/Spells"));
  EXPECT_NE(texts.GetAssetItem("Units/Spells"), spells);
}

TEST_F(AssetCaches, UpdatedFilesAreReadFromTheDataFolder) {
  pack("gameassets/txtdata/unit", {{"Unit.txt", "installed"}});
  replaceFile(dataFolder() / "gameassets/txtdata/unit", Archive::write({{"Unit.txt", "updated"}}));
  EXPECT_EQ(texts.GetAssetItem("Unit")->text(), "installed");
  AssetLoadTypeManager::Instance().AddAssetLoadTypeItem("gameassets/txtdata/unit");
  texts.FixedRelease();
  EXPECT_EQ(texts.GetAssetItem("Unit")->text(), "updated");
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::PackageAssetBundle);
  texts.FixedRelease();
  EXPECT_EQ(texts.GetAssetItem("Unit")->text(), "installed");
}

TEST_F(AssetCaches, FullCacheReleasesTheLeastRecentlyUsedAssets) {
  AssetItemManager_GuildTexture& flags = AssetItemManager_GuildTexture::Instance();
  for (int i = 1; i <= 7; ++i)
    pack(fmt::format("gameassets/guildtexture/{}", i), {{fmt::format("{}.png", i), picture(i)}});
  for (const char* name : {"1", "2", "3", "4", "5", "1", "6", "7"}) EXPECT_TRUE(flags.GetAssetItem(name));
  EXPECT_THAT(removed, ElementsAre("2", "3"));
  EXPECT_EQ(flags.GetAssetItem("1")->width(), 1);
}

TEST_F(AssetCaches, MissingFileIsReportedOnce) {
  std::vector<std::string> failed;
  LoadAssetManager::Instance().OnLoadAssetItemError +=
      [&](AssetType, const std::string& name) { failed.push_back(name); };
  EXPECT_EQ(texts.GetAssetItem("Nothing"), nullptr);
  EXPECT_EQ(texts.GetAssetItem("Nothing"), nullptr);
  EXPECT_THAT(failed, ElementsAre("Nothing"));
  EXPECT_TRUE(log.take("加载AssetBundle失败:Nothing"));

  pack("secret", {{"secret.txt", ""}});
  EXPECT_EQ(texts.GetAssetItem("../../secret"), nullptr);
  EXPECT_TRUE(log.take("加载AssetBundle失败:../../secret"));

  pack("gameassets/txtdata/other", {{"Another.txt", ""}});
  EXPECT_EQ(texts.GetAssetItem("Other"), nullptr);
  EXPECT_TRUE(log.take("加载资源失败:TxtData:Other"));
  EXPECT_TRUE(log.take("未找到资源:Other"));
}

TEST_F(AssetCaches, ConcurrentRequestsForAFileAreAllAnswered) {
  pack("gameassets/txtdata/a", {{"a.txt", "a"}});
  pack("gameassets/txtdata/b", {{"b.txt", "b"}});
  texts.GetAssetItem("b");
  std::vector<std::string> loaded;
  const auto note = [&](const char* requester) {
    return [&, requester](const LoadAssetItem& item) {
      loaded.push_back(requester + item.FileName + (item.Obj ? "" : " failed"));
    };
  };
  EXPECT_THAT(texts.LoadAssetItemsAsync({"a", "a", "b", "c"}, note("1")), ElementsAre("a", "c"));
  EXPECT_THAT(texts.LoadAssetItemsAsync({"a"}, note("2")), ElementsAre("a"));
  texts.LoadAssetItemsAsync({"../d"}, note("3"));
  EXPECT_TRUE(loaded.empty());
  framesUntil([&] { return loaded.size() == 4; });
  EXPECT_THAT(loaded, ElementsAre("3../d failed", "1a", "2a", "1c failed"));
  EXPECT_TRUE(log.take("加载AssetBundle失败:../d"));
  EXPECT_TRUE(log.take("加载AssetBundle失败:" + (dataFolder() / "package/gameassets/txtdata/c").string()));
  EXPECT_EQ(texts.GetAssetItem("a")->text(), "a");
}

TEST_F(AssetCaches, IconsAreFoundByNameAndReplacedInReviewMode) {
  for (const auto& [set, width] : {std::pair("TokenIcon", 3), {"ReviewRes", 5}}) {
    const std::string icons = width == 3 ? R"("icon_Gold", "icon_Gem")" : R"("icon_Gem")";
    pack("gameassets/iconobjectdictionary/" + lowerCase(set),
        {{"icon_Gold.png", picture(width)}, {"icon_Gem.png", picture(width)},
            {std::string(set) + ".template.json",
                R"({"components": [{"type": "ObjectDictionary", "Objects": [)" + icons + "]}]}"}});
  }
  const auto width = [](const char* name) {
    const auto icon = hooks().iconSprite(IconType::TokenIcon, name);
    return icon ? icon->texture->width() : 0;
  };
  EXPECT_EQ(width("icon_Gem"), 3);
  EXPECT_EQ(width("icon_Cube"), 0);
  *GameConfigManager::IsReviewStatus = true;
  EXPECT_EQ(width("icon_Gem"), 5);
  EXPECT_EQ(width("icon_Gold"), 3);

  for (const char* screen : {"Dialog_Bag", "Dialog_Mail"})
    pack("gameassets/gameui/" + lowerCase(screen),
        {{"icon_Gem.png", picture(1)},
            {std::string(screen) + ".template.json",
                R"({"children": [{"components": [{"type": "Image", "sprite": "icon_Gem"}]}]})"}});
  const auto shown = [](const char* screen) {
    const auto copy = instantiate(*AssetItemManager_GameUI::Instance().GetAssetItem(screen));
    return copy->componentBelow<Image>(Search::All)->sprite->texture->width();
  };
  EXPECT_EQ(shown("Dialog_Bag"), 5);
  EXPECT_EQ(shown("Dialog_Mail"), 1);
}

TEST_F(AssetCaches, DevicesWithLittleMemoryUseSimplerBuildingModels) {
  for (const int memory : {1024, 1025}) {
    restart();
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
    struct List : AssetSource {
      explicit List(int memory) : memory(memory) {}
      std::optional<std::string> read(const std::string& path) override {
        if (path != "DeviceInfo.json") return std::nullopt;
        return fmt::format(R"({{"Unknown": {{"RAMSize": {}}}}})", memory);
      }
      int memory;
    };
    service<Resources>().add(std::make_shared<List>(memory));
    loadTable("BuildingsModelMapping", "ListID MappingModel\nHall_2 Hall_1");
    for (const char* name : {"Hall_1", "Hall_2"})
      pack("gameassets/buildmodel/" + lowerCase(name), {{std::string(name) + ".template.json", "{}"}});
    AssetItemManager_BuildModel& models = AssetItemManager_BuildModel::Instance();
    EXPECT_EQ(models.GetAssetItem("Hall_2")->name, memory == 1024 ? "Hall_1" : "Hall_2");
    EXPECT_EQ(models.HasAssetItem("Hall_1"), memory == 1024);
  }
}

TEST_F(AssetCaches, LargeModelThatIsLoadedTwiceIsReported) {
  packTemplate("buildmodel", "Hall_1");
  auto& models = AssetItemManager_BuildModel::Instance();
  int loaded = 0;
  for (int i = 0; i < 2; ++i) models.LoadAssetItemsAsync({"Hall_1"}, [&](const LoadAssetItem&) { ++loaded; });
  framesUntil([&] { return loaded == 2; });
  EXPECT_TRUE(log.take("重复加载资源项BuildModel:Hall_1"));
}

TEST_F(AssetCaches, GrayMaterialExistsOnceTheShadersAreLoaded) {
  AssetItemManager_FirstLoad& first = AssetItemManager_FirstLoad::Instance();
  EXPECT_EQ(first.GrayMaterial(), nullptr);
  EXPECT_TRUE(log.take("WEFT/ImageGray"));
  pack("gameassets/firstload/shader", {{"WEFT/ImageGray.shader.json", "{}"}});
  EXPECT_TRUE(first.GetAssetItem("Shader"));
  EXPECT_EQ(first.GrayMaterial()->shader, "WEFT/ImageGray");
  first.FixedRelease();
  EXPECT_EQ(first.GrayMaterial(), nullptr);
}

TEST_F(AssetCaches, EditorModeNeitherLoadsNorReleasesAssets) {
  pack("gameassets/txtdata/a", {{"a.txt", "a"}});
  texts.GetAssetItem("a");
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::Editor);
  texts.FixedRelease();
  EXPECT_TRUE(texts.HasAssetItem("a"));
  int called = 0;
  texts.LoadAssetItemsAsync({"b"}, [&](const LoadAssetItem& item) { called += item.Obj ? 100 : 1; });
  frames(2);
  EXPECT_EQ(called, 1);
}

}  // namespace
}  // namespace Ostra
