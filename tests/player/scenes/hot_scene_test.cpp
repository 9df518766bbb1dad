#include "module/ModuleTest.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"

namespace Ostra {

using KvLib::GameSceneManager;
using KvLib::GameSceneType;

namespace {

constexpr const char* kScenes = R"(
  heard = ""
  class("Heard").All = function() return heard end

  local Clan = class("Clan")
  Clan.SceneType = native["KvLib::GameSceneType"].ClanScene
  function Clan:Init(param) heard = heard .. "Init " .. param .. " " end
  for _, name in ipairs {"LoadScene", "Load", "Exit"} do
    Clan[name] = function(self) heard = heard .. name .. " " end
  end

  local Drawn = class("Drawn", Clan)
  function Drawn:Init(param) self.SceneLoader = native.GameScenes.Loader("Showroom") end

  local Task = class("Task")
  function Task:__init()
    self.Progress, self.Status = 0, 0
    self.OnProgressChange, self.OnStatusChange, self.OnLoadOstraSceneFinished = newEvent(), newEvent(), newEvent()
  end
  function Task:Start(autoDispose) heard = heard .. "Start " end
  function Task:Stop() heard = heard .. "Stop " end

  local Loaded = class("Loaded", Clan)
  function Loaded:Init(param) self.SceneLoader = Task() task = self.SceneLoader end

  local BrokenTask = class("BrokenTask", Task)
  function BrokenTask:Start(autoDispose) error("no map") end

  local Broken = class("Broken", Clan)
  Broken.MusicName = 7
  function Broken:Init(param) self.SceneLoader = BrokenTask() end

  class("Finish").Now = function()
    task.OnLoadOstraSceneFinished()
    task.Status = 2
  end
)";

class HotSceneTest : public ModuleTest {
protected:
  HotSceneTest() { EXPECT_TRUE(loadWith(kScenes)); }
  std::string heard() { return HotScriptManager::Instance().Invoke<std::string>("Heard", "All"); }
  GameSceneManager& scenes() { return GameSceneManager::Instance(); }
};

}  // namespace

TEST_F(HotSceneTest, ScriptSceneWorksAsAClientScene) {
  scenes().LoadHotScene("Clan", 7);
  frames(40);
  EXPECT_EQ(scenes().CurSceneType(), GameSceneType::ClanScene);
  scenes().LoadHotScene("Drawn");
  frames(40);
  EXPECT_EQ(heard(), "Init 7 LoadScene Load Exit LoadScene Load ");

  scenes().LoadHotScene("Missing");
  EXPECT_TRUE(log.take("未找到名为:Missing 的实现IGameSceneBase的类"));
  EXPECT_EQ(scenes().Status(), KvLib::LoadGameSceneStatus::LoadFinished);
}

TEST_F(HotSceneTest, ScriptLoaderDecidesWhenTheSceneIsReady) {
  scenes().LoadHotScene("Loaded");
  frames(60);
  EXPECT_EQ(heard(), "Start ");
  HotScriptManager::Instance().Invoke("Finish", "Now");
  frames(40);
  EXPECT_EQ(heard(), "Start LoadScene Load ");
}

TEST_F(HotSceneTest, FailedSceneLeadsBackToThePreviousOne) {
  constexpr const char* kMessage = "Panel_DriftMessage";
  declare(kMessage, {.layer = UILayerType::TipLayer, .style = UIStyleType::Panel, .isClickMaskClose = true});
  sceneHooks().firstScene = [] { return std::make_shared<PlainEngineScene>("Showroom"); };
  scenes().LoadHotScene("Loaded");  // there is no previous scene
  frames(400);
  EXPECT_TRUE(log.take("The loader Task of a scene has failed: no progress for 30 seconds"));
  EXPECT_TRUE(manager().IsShow(kMessage));
  EXPECT_EQ(scenes().CurSceneType(), GameSceneType::LoginScene);
  EXPECT_EQ(scenes().Status(), KvLib::LoadGameSceneStatus::LoadFinished);

  scenes().LoadHotScene("Clan", 1);
  frames(40);
  scenes().LoadHotScene("Broken");
  frames(60);
  EXPECT_TRUE(log.take("Broken.MusicName: A value holds int32, not text"));
  EXPECT_TRUE(log.take("no map"));
  EXPECT_EQ(heard(), "Start Stop Exit Init 1 LoadScene Load Exit Stop Exit Init 1 LoadScene Load ");
  EXPECT_EQ(scenes().CurSceneType(), GameSceneType::ClanScene);
}

}  // namespace Ostra
