#include "core/KvEventManager.h"
#include "module/ModuleTest.h"
#include "state/HintSystemManager.h"
#include "widgets/RedHint.h"

namespace Ostra {
namespace {

class RedHintTest : public ModuleTest {
protected:
  Ref<RedHintScript> dot() {
    const std::string file = "RedHintView.template.json";
    pack("gameassets/sceneprefab/redhintview", {{file, *readFile("content/GameAssets/ScenePrefab/" + file)}});
    return make(R"({"name": "Button", "size": [80, 40], "RedHintScript": {"RedHintTableID": ["67", "Feat_Law_Hint"]}})")
        ->component<RedHintScript>();
  }
  static void setLaw(bool isReady) {
    HintSystemManager::Instance().Feat_Law_Hint = isReady;
    KvEventManager::Inst().CallEvent("Panel_Feat.ShowButtonHint", {});
  }
};

TEST_F(RedHintTest, DotIsShownWhileThereIsSomethingToDo) {
  ASSERT_TRUE(loadWith(*readFile("content/module/RedHint.lua")));
  const Ref<RedHintScript> hint = dot();
  frames(2);
  EXPECT_EQ(hint->object().childCount(), 0u);
  std::vector<bool> told;
  hint->OnRedPointActiveChange = [&](bool isActive) { told.push_back(isActive); };
  setLaw(true);
  EXPECT_TRUE(hint->View()->PointHintObj->activeInTree());
  setLaw(true);
  setLaw(false);
  EXPECT_FALSE(hint->View()->PointHintObj->activeInTree());
  EXPECT_THAT(told, testing::ElementsAre(true, false));
  destroy(Ref<Object>(hint->object()));
  setLaw(true);  // sends an event while the red dot is being destroyed
  frames();
  setLaw(true);  // the destroyed dot must not receive this event
}

TEST_F(RedHintTest, NewParameterUpdatesTheDotAtOnce) {
  ASSERT_TRUE(loadWith(R"(
    local hint = single "HotScript.GameModule.RedHint.UI.RedHint"
    function hint:InitBehaviour(dot) self.dot = dot end
    function hint:InitTableList() if self.dot then self.dot.HintScale = self.dot.HintScale + 1 end end
    function hint:InitTigger() if self.dot then self.dot.IsRedPointActive = self.dot:TargetParams() == "7" end end
  )"));
  const Ref<RedHintScript> hint = dot();
  for (const char* hero : {"7", "7"}) hint->SetTargetParam(hero);
  EXPECT_TRUE(hint->IsRedPointActive);
  EXPECT_EQ(hint->HintScale, 2);
  hint->SetTargetParam("8");
  EXPECT_FALSE(hint->IsRedPointActive);

  const Ref<Object> hidden = makeObject("hidden");
  hidden->setActive(false);
  const Ref<RedHintScript> later = hidden->add<RedHintScript>();
  later->SetTargetParam("7");
  hidden->setActive(true);
  EXPECT_EQ(later->TargetParams(), "7");
}

TEST_F(RedHintTest, MissingScriptClassShowsNoDot) {
  ASSERT_TRUE(loadWith(""));
  const Ref<RedHintScript> hint = dot();
  hint->SetTargetParam("7");
  frames(2);
  EXPECT_TRUE(log.take("HotScript.GameModule.RedHint.UI.RedHint创建失败!!"));
}

}  // namespace
}  // namespace Ostra
