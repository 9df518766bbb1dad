#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"

namespace Ostra {

namespace GameBattle {
struct HeroBattleStatistical;
}
struct MasteryGain;

// What a battle was to a hero, for its result: what he did, and what he learnt, counted up before the player's eyes.
class BattleResultHeroItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_Icon;
  Ref<Text> Text_Done, ExpAddText, LevelText, ExpText;
  Ref<Image> ExpBar;                        // up to his next level
  std::vector<Ref<Object>> LevelUpEffects;  // when he reaches it

  void Show(const GameBattle::HeroBattleStatistical& hero, const MasteryGain& lesson);
  void Init(int32_t expAdd, int32_t oldExp, int32_t curMaxExp, int32_t oldLevel);

private:
  Routine count();
  void tellGain();
  void showStep(float exp);

  int32_t ExpAdd = 0, OldExp = 0, MaxExp = 0, Level = 0, NewLevel = 0;
};

// All of a side who fought, in a row. It fills itself from the battle that has just ended.
class BattleResultHeroes : public Component, public NeedsAllReferences {
public:
  Ref<BattleResultHeroItem> HeroItem;  // what each is made from
  bool AreDefenders = false;

  void onStart() override;

private:
  void fill();
};

}  // namespace Ostra
