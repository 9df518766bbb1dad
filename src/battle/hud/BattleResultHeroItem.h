#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"

namespace Ostra {

namespace GameBattle {
struct HeroBattleStatistical;
}
struct MasteryExperienceGain;

// Shows on the result screen what a hero did in a battle, and how much experience it gained. The experience counts up.
class BattleResultHeroItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_Icon;
  Ref<Text> Text_Done, ExpAddText, LevelText, ExpText;
  Ref<Image> ExpBar;                        // progress to the next level
  std::vector<Ref<Object>> LevelUpEffects;  // shown when the hero reaches a new level

  void Show(const GameBattle::HeroBattleStatistical& hero, const MasteryExperienceGain& lesson);
  void Init(int32_t expAdd, int32_t oldExp, int32_t curMaxExp, int32_t oldLevel);

private:
  Routine count();
  void showGainedExperience();
  void showStep(float exp);

  int32_t ExpAdd = 0, OldExp = 0, MaxExp = 0, Level = 0, NewLevel = 0;
};

// Shows the heroes of one side on the result screen. Heroes that the attacker never deployed are left out. It reads the
// data of the battle that has just ended.
class BattleResultHeroes : public Component, public NeedsAllReferences {
public:
  Ref<BattleResultHeroItem> HeroItem;  // template from which the items are created
  bool AreDefenders = false;

  void onStart() override;

private:
  void fill();
};

}  // namespace Ostra
