#pragma once

#include <functional>

#include "core/Singletons.h"
#include "heroes/LineupData.h"

namespace Ostra {

class HeroData;

// The lineup for the drill: as many heroes as the season wants, each of another kind. The service hears of it when it
// is complete, and then of each change.
class PerformingHelper : public Singleton<PerformingHelper> {
public:
  static constexpr BattleLineupType battleLineupType = BattleLineupType::Performing;

  void OneKeyHeroPalying();  // the strongest of each kind
  void HeroPlaying(const GameData::LineupHero& entry);
  void HeroReplace(int64_t heroId1, int64_t heroId2, int32_t targetIndex);  // without a second one the first moves
  std::vector<GameData::LineupHero> HeroFormList() const;
  std::vector<std::shared_ptr<HeroData>> heroesFor(int32_t attackIndex) const;  // who may come there, or relieve
  int32_t HeroNum() const;  // that the season wants; 0 before the service said it
  // The player's best hero of each kind that fits, the strongest first.
  static std::vector<std::shared_ptr<HeroData>> strongest(
      BattleLineupType lineup, const std::function<bool(const HeroData&)>& fits);
  bool isComplete() const { return HeroNum() > 0 && std::ssize(HeroFormList()) == HeroNum(); }
  bool isReady() const;  // and this season bars none of them

private:
  void submit() const;
};

}  // namespace Ostra
