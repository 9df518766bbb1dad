#include "account/PlayerInfo.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "panels/Dialog_MajiaHeroLevelupInfoScript.h"
#include "ui/WidgetTest.h"

namespace Ostra {
namespace {

// The price is paid with the token Tok_1.
TEST_F(WidgetTest, LevelUpStopsAtTheHighestLevel) {
  const std::string id = "Dialog_MajiaHeroLevelupInfo";
  service<Resources>().add(std::make_unique<FolderSource>("content/GameAssets/FirstLoad/Shader.archive"));
  declare(id, {.isClickMaskClose = true});
  screens[id] = *readFile("content/GameAssets/GameUI/" + id + ".template.json");
  PlayerInfo::Pd().SetLevel(80);
  const auto hero = HeroDataHelper::NewHeroData("Her_yunque", 1, 0, 0);
  hero->GUID = 7;
  GameData::PlayerHeroData::Instance().Load({7}, {hero});

  const auto open = [&] {
    manager().Close(id);
    frames(5);
    manager().Show(id, int64_t{7});
    frames(5);
    return manager().Get<Dialog_MajiaHeroLevelupInfoScript>(id);
  };
  PlayerInfo::Pd().SetTok("Tok_1", 0);
  auto shown = open();
  ASSERT_TRUE(shown);
  const int32_t price = shown->GetLevelupResourceValue(1);
  EXPECT_GT(price, 0);
  EXPECT_FALSE(shown->OkButton->IsButtonEnable);
  PlayerInfo::Pd().SetTok("Tok_1", price);
  shown = open();
  EXPECT_TRUE(shown->OkButton->IsButtonEnable);
  EXPECT_NE(shown->Text_MaxHpAdd->text, "0");

  hero->Level = 99;  // above the highest level in the tables
  shown = open();
  EXPECT_TRUE(shown->Text_MaxLevelTips->active());
  EXPECT_FALSE(shown->LevelUpGroup->active());

  manager().Close(id);
  frames(5);
  manager().Show(id, int64_t{8});
  frames(5);
  EXPECT_FALSE(manager().IsShow(id));
}

}  // namespace
}  // namespace Ostra
