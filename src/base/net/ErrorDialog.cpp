#include "net/ErrorDialog.h"

#include "core/Hooks.h"

namespace Ostra {

void showErrorDialog(std::string title, std::string content, std::string button) {
  World::current().clock.setTimeScale(1);  // a battle may have set the time scale to 0, which also stops all timers
  hooks().alert({
      .title = std::move(title),
      .content = std::move(content),
      .onConfirm = [] { hooks().logoutAndReloadLoginScene(); },
      .button = std::move(button),
      .closingConfirms = true,
  });
}

}  // namespace Ostra
