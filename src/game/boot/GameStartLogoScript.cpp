#include "boot/GameStartLogoScript.h"

#include "core/EventHelper.h"

namespace Ostra {

void GameStartLogoScript::Show(const Callback<>& onShowFinished) { start(show(onShowFinished)); }

Routine GameStartLogoScript::show(Callback<> onShowFinished) {
  // Seconds until the next logo appears, or until `onShowFinished` is called after the last one.
  constexpr float kFirst = 1.8f, kOther = 2.3f, kLast = 2;
  for (size_t i = 0; i < ShowAnimations.size(); ++i) {
    ShowAnimations[i]->object().setActive(true);
    ShowAnimations[i]->play();
    co_await seconds(i + 1 == ShowAnimations.size() ? kLast : i == 0 ? kFirst : kOther);
  }
  EventHelper::Do(onShowFinished);
}

const MemberTable<GameStartLogoScript> kGameStartLogoScript =
    Members<&GameStartLogoScript::ShowAnimations, &GameStartLogoScript::Show>{};

}  // namespace Ostra
