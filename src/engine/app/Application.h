#pragma once

#include <functional>
#include <string>

#include "world/Event.h"

namespace Ostra {

// The interface between the operating system and the program.
class Application {
public:
  Event<bool> focusChanged;  // components receive it through onFocus
  Event<> exiting;           // before the world ends
  bool quitting = false;     // true: the main loop ends after this frame
  int targetFrameRate = 60;  // frames per second; -1: unlimited
  bool keepsScreenOn = false;

  void setFocus(bool focused);
  void quit();

  // Opens the address in the system's browser. Only web addresses are accepted, because other addresses could start
  // programs or open files.
  void openAddress(const std::string& address);
  std::function<bool(const std::string& address)> browser;  // replaced by tests; empty: the system's browser

  // Returns the text that was copied last, in the game or in another program.
  std::string clipboard() const;
  void setClipboard(const std::string& text);

  // Calls the method with `text` on each component of the named object that has such a method. Returns false and logs
  // if there is none.
  bool message(const std::string& object, const std::string& method, const std::string& text);

private:
  std::string copied_;  // used while there is no window
};

}  // namespace Ostra
