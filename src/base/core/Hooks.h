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

// All that this story asks of those above it, in one place. Read it as hooks().alert(...).
struct Hooks {
  // Dialogs: the texts are ready to be shown.
  struct Alert {
    std::string title, content;
    Callback<> onConfirm;
    std::string button;            // empty: the dialog's own text
    bool closingConfirms = false;  // closing it another way counts as the button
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

  // Back to the login scene, after an error or when the session is lost.
  Hook<void()> logoutAndReloadLoginScene{"logging out"};

  Hook<void(int64_t milliseconds)> loginCoolDown{"the countdown until the server lets the player in again"};

  // At each press of the back key.
  Hook<void()> quitChannel{"the channel's way to quit"};

  Hook<void(Ref<Object> unit)> hitEffectEnded{"counting the hit effects on a unit"};

  Hook<std::shared_ptr<Sprite>(IconType set, const std::string& name)> iconSprite{"the sets of icons"};

  // The recorded draw of a unit, from 0 to 1, so that a replay makes the same one.
  Hook<float(int64_t recordId, const std::string& tag)> recordedRandom{"recorded random values", 0.0f};
  // Under which id the record knows a unit; none when it is no battle object.
  Hook<std::optional<int64_t>(const GameLib::KvUnit::Unit& unit)> recordId{"record ids of units"};
};

inline Hooks& hooks() { return service<Hooks>(); }

}  // namespace Ostra
