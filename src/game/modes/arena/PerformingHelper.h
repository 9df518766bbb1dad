#pragma once

#include <functional>

#include "core/Singletons.h"
#include "heroes/LineupData.h"

namespace Ostra {

class HeroData;

// The player's lineup for the drill, which must contain as many different heroes as the season demands. After each
// change, the lineup is sent to the server if it is complete. The server ignores it if the season forbids a hero.
class PerformingHelper : public Singleton<PerformingHelper> {
public:
  static constexpr BattleLineupType battleLineupType = BattleLineupType::Performing;

  // Fills the lineup with the strongest heroes that the season allows. If the player has too few of them, only shows a
  // message.
  void OneKeyHeroPalying();
  void HeroPlaying(const GameData::LineupHero& entry);  // adds a hero, if the lineup isn't complete
  // Swaps two heroes. If heroId1 isn't in the lineup, it replaces heroId2. If heroId2 is below 1, moves heroId1 to the
  // slot targetIndex.
  void HeroReplace(int64_t heroId1, int64_t heroId2, int32_t targetIndex);
  std::vector<GameData::LineupHero> HeroFormList() const;
  // Returns the heroes that the player can choose for this slot, the strongest first. Leaves out the heroes of the
  // lineup, copies of the heroes in its other slots, and heroes that the season doesn't allow.
  std::vector<std::shared_ptr<HeroData>> heroesFor(int32_t attackIndex) const;
  int32_t HeroNum() const;  // number of heroes that the season demands; 0: the season isn't known yet
  // Returns the player's heroes that `fits` accepts, the strongest first. Of several copies of a hero, only the
  // strongest is included.
  static std::vector<std::shared_ptr<HeroData>> strongest(
      BattleLineupType lineup, const std::function<bool(const HeroData&)>& fits);
  bool isComplete() const { return HeroNum() > 0 && std::ssize(HeroFormList()) == HeroNum(); }
  bool isReady() const;  // complete, and the season allows all of its heroes

private:
  void submit() const;
};

}  // namespace Ostra
