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

// All hooks of this library in one place. Call them like this: hooks().alert(...).
struct Hooks {
  // Dialogs. The texts are ready for display.
  struct Alert {
    std::string title, content;
    Callback<> onConfirm;
    std::string button;            // empty: the dialog's default
    bool closingConfirms = false;  // closing the dialog in another way also confirms
    bool isBeAgainst = false;      // the player's city was attacked
  };
  Hook<void(const Alert&)> alert{"a dialog with one button"};

  struct Confirm {
    std::string title, content;
    Callback<bool> onAnswer;  // true for OK
    std::string okButton, cancelButton;
  };
  Hook<void(const Confirm&)> confirm{"a dialog with OK and Cancel"};

  Hook<void(const std::string& text)> driftAlert{"a floating message"};
  Hook<void(bool open)> setWaitMaskActive{"the wait mask: requests are counted, it shows while any is open"};
  Hook<void(const std::string& screen, const ValueList& parameters)> show{"opening a screen"};

  // Returns to the login scene after an error or when the session has ended.
  Hook<void()> logoutAndReloadLoginScene{"logging out"};

  Hook<void(int64_t milliseconds)> loginCoolDown{"the countdown until the server lets the player in again"};

  // Called when the back key is pressed.
  Hook<void()> quitChannel{"the channel's way to quit"};

  Hook<void(Ref<Object> unit)> hitEffectEnded{"counting the hit effects on a unit"};

  Hook<std::shared_ptr<Sprite>(IconType set, const std::string& name)> iconSprite{"the sets of icons"};

  // Returns a recorded random number of a unit, from 0 to 1, so that a replay uses the same number.
  Hook<float(int64_t recordId, const std::string& tag)> recordedRandom{"recorded random values", 0.0f};
  // Returns the id of a unit in the record; none if it isn't a battle object.
  Hook<std::optional<int64_t>(const GameLib::KvUnit::Unit& unit)> recordId{"record ids of units"};
};

inline Hooks& hooks() { return service<Hooks>(); }

}  // namespace Ostra
