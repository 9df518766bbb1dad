#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/Hook.h"
#include "values/Geometry.h"

namespace Ostra {

class BattleScene;
class HeroData;

// A short message on the battle screen.
struct BattleTip {
  enum class Type : int32_t { Normal, Qizi, HeroHead };  // icon beside the text: none, a flag, the face of `hero`
  std::string text;
  std::string sound = "SOUND_EFFECT_BATTLE_PROMPT_POSITIVE";
  Type type = Type::Normal;
  bool stays = false;  // true: only this message is shown, until CloseTips is called
  std::shared_ptr<HeroData> hero;
  float lift = 0;  // pixels by which the message appears above its usual place
};

// Functions of the battle screen that the battle calls. The user interface implements them.
struct BattleScreenHooks {
  // Create: the screen is hidden. Init: the battle has just been loaded. SearchEnemy: the player views the opponent's
  // city. Battle: the fight is running.
  enum class State : int32_t { Create = -1, Init, SearchEnemy, Battle };

  Hook<void(State state)> UpdateViewState{"updating the battle screen"};
  Hook<void(const BattleTip& tip)> ShowTips{"showing messages in a battle"};
  Hook<void()> CloseTips{"closing messages in a battle"};
  // Creates the touch controls and the aiming for a battle.
  Hook<void(BattleScene& scene)> OpenControls{"the touch controls of a battle"};
  Hook<void(bool show)> ShowSkipButton{"the button that skips the attack on a gate"};
  Hook<vec3()> GetShootPos{"the position from which catapults and tactics shoot", vec3(0)};
  // Gives the player the points for tactics that are due when `percent` of the city is destroyed.
  Hook<void(int32_t percent)> DestroyedMore{"points for destroyed buildings"};
};
inline BattleScreenHooks& battleScreen() { return service<BattleScreenHooks>(); }

}  // namespace Ostra
