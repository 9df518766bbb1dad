#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/Hook.h"
#include "values/Callback.h"
#include "values/Value.h"
#include "world/Global.h"

namespace Ostra {

class Object;
class Sprite;
enum class IconType : int32_t;
namespace GameLib::KvUnit {
class Unit;
}

// The hooks of src/base. Call them like this: hooks().alert(...).
struct Hooks {
  // Parameters of dialogs. Pass texts in the player's language: ids of texts aren't looked up.
  struct Alert {
    std::string title, content;
    Callback<> onConfirm;
    std::string button;            // text of the button; empty: the dialog's default text
    bool closingConfirms = false;  // true: closing the dialog without its button also calls onConfirm
    // True: the alert also shows the time until the player can log in again.
    bool isBeAgainst = false;
  };
  Hook<void(const Alert&)> alert{"a dialog with one button"};

  struct Confirm {
    std::string title, content;
    Callback<bool> onAnswer;  // the argument is true for OK, and false for Cancel
    std::string okButton, cancelButton;
  };
  Hook<void(const Confirm&)> confirm{"a dialog with OK and Cancel"};

  Hook<void(const std::string& text)> driftAlert{"a floating message"};
  // Opens (true) or closes (false) a request for the wait mask. The mask blocks touches while a request is open.
  Hook<void(bool open)> setWaitMaskActive{"the wait mask"};
  Hook<void(const std::string& screen, const ValueList& parameters)> show{"opening a screen"};

  // Returns to the login scene after an error or when the session has ended.
  Hook<void()> logoutAndReloadLoginScene{"logging out"};

  Hook<void(int64_t milliseconds)> loginCoolDown{"the countdown until the server lets the player in again"};

  // Called when the player presses the back key. The game then closes a window or leaves a view. If there is nothing to
  // leave, it usually asks the player whether to quit.
  Hook<void()> quitChannel{"quitting the game with the back key"};

  // Called when a hit effect on a unit ends. The game assigns no function, because it doesn't count these effects.
  Hook<void(Ref<Object> unit)> hitEffectEnded{"counting the hit effects on a unit"};

  Hook<std::shared_ptr<Sprite>(IconType set, const std::string& name)> iconSprite{"the sprites of icons"};

  // Returns a random number for a unit, from 0 to below 1. Raids record it, so that a replay uses the same number.
  Hook<float(int64_t recordId, const std::string& tag)> recordedRandom{"recorded random values", 0.0f};
  // Returns the id of a unit in the battle's record; none if no function is assigned.
  Hook<std::optional<int64_t>(const GameLib::KvUnit::Unit& unit)> recordId{"record ids of units"};
};

inline Hooks& hooks() { return service<Hooks>(); }

}  // namespace Ostra
