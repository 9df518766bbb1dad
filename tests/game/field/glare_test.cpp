#include "OpponentTest.h"
#include "app/Window.h"
#include "camera/CameraMove.h"
#include "drawing/PictureFile.h"
#include "objects/ObjectSearch.h"
#include "scenes/Daylight.h"
#include "state/LocalGameData.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// Returns the share of the picture, from 0 to 1, that is so bright that nothing can be recognised there.
float glareOf(const Texture& picture) {
  constexpr float kBright = 0.92f;
  int bright = 0;
  for (int y = 0; y < picture.height(); ++y)
    for (int x = 0; x < picture.width(); ++x) {
      const Color color = picture.pixel(x, y);
      bright += std::min({color.r, color.g, color.b}) > kBright;
    }
  return static_cast<float>(bright) / static_cast<float>(picture.width() * picture.height());
}

// All heroes use their skills as soon as possible. OSTRA_PICTURES=FOLDER saves the pictures in this folder.
TEST_F(OpponentTest, SkillEffectsDontHideTheFighters) {
  constexpr float kMost = 0.1f;
  const char* const folder = std::getenv("OSTRA_PICTURES");
  enterCity();
  GameData::AutoSkillData::Instance().SetBattleAllAutoSkill(
      BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_ALL);
  search();
  BattleManager::Instance().StartBattle();
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  openCards();
  battle()->DropUnit(battleUnits().AllEnemys.front()->transform().position() + vec3(-6, 0, 0));
  for (int moment = 0; moment < 6; ++moment) {
    *Daylight::Hour = moment % 2 ? 21 : 13;
    findComponent<Daylight>()->shineAt(**Daylight::Hour);
    wait(2);
    if (!battleUnits().Players.empty()) CameraMove::Instance()->CenterTarget(battleUnits().Players.front()->object());
    wait(1);
    const auto picture = Window("Ostra", 1136, 640, Window::Kind::Offscreen).picture();
    ASSERT_TRUE(picture);
    EXPECT_LT(glareOf(*picture), kMost) << moment;
    if (folder) replaceFile(std::filesystem::path(folder) / fmt::format("fight-{}.png", moment), writePng(*picture));
  }
}

}  // namespace
}  // namespace Ostra
