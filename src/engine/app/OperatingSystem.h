#pragma once

#include <functional>
#include <string>

#include "world/Event.h"

namespace Ostra {

// The interface between the operating system and the program.
class OperatingSystem {
public:
  // True: the program got the focus; false: it lost it. Components receive this through onFocus.
  Event<bool> focusChanged;
  Event<> exiting;           // raised by quit(), while the world still exists
  bool quitting = false;     // true: the main loop ends after this frame
  int targetFrameRate = 60;  // frames per second; -1: the default of 60
  bool keepsScreenOn = false;

  void setFocus(bool focused);
  void quit();

  // Opens the address in the system's browser. Only web addresses are accepted, because other addresses could start
  // programs or open files.
  void openAddress(const std::string& address);
  // Opens an address. Tests replace this function. Empty: the system's browser opens the address.
  std::function<bool(const std::string& address)> browser;

  // Returns the text that was copied last, in the game or in another program.
  std::string clipboard() const;
  void setClipboard(const std::string& text);

  // Calls the method with `text` on each component of the named object that has such a method. Returns false and logs
  // if there is none.
  bool message(const std::string& object, const std::string& method, const std::string& text);

private:
  std::string copied_;  // the clipboard's text while there is no window
};

}  // namespace Ostra
