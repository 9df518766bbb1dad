#include "net/ErrorDialog.h"

#include "core/HandOvers.h"

namespace Ostra {

void showErrorDialog(std::string title, std::string content, std::string button) {
  World::current().clock.setTimeScale(1);  // a battle may have stopped it, and with it all timers
  handOvers().alert({
      .title = std::move(title),
      .content = std::move(content),
      .onConfirm = [] { handOvers().logoutAndReloadLoginScene(); },
      .button = std::move(button),
      .closingConfirms = true,
  });
}

}  // namespace Ostra
