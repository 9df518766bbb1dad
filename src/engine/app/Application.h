#pragma once

#include <functional>
#include <string>

#include "values/Event.h"

namespace Ostra {

// What the outside world tells the running program.
class Application {
public:
  Event<bool> focusChanged;  // components hear the same through onFocus
  Event<> exiting;           // before the world ends
  bool quitting = false;     // the main loop ends after this frame
  int targetFrameRate = 60;  // -1: as fast as it goes
  bool keepsScreenOn = false;

  void setFocus(bool focused);
  void quit();

  // In the system's browser. The web alone: other addresses would start programs or open files.
  void openAddress(const std::string& address);
  std::function<bool(const std::string& address)> browser;  // for tests; none: the system's

  // What was copied, here or in another program.
  std::string clipboard() const;
  void setClipboard(const std::string& text);

  // Calls a method with one text on each component of the named object that offers it. False, and logged, when nobody
  // does.
  bool message(const std::string& object, const std::string& method, const std::string& text);

private:
  std::string copied_;  // while there is no window
};

}  // namespace Ostra
