#pragma once

#include <memory>
#include <string>

#include "world/Event.h"

namespace Ostra {

class Texture;

// Draws the world to a window or to an offscreen surface. Also passes the input of mouse, fingers and keys to the class
// Input.
class Window {
public:
  enum class Kind { Shown, Offscreen };

  // The size is in pixels, unless the desktop is scaled: then the picture has more pixels. If the screen is too small,
  // a shown window opens smaller. The window sets the world's ScreenSize, also when it is resized. If the Platform is a
  // phone, players can't resize the window.
  Window(const std::string& title, int width, int height, Kind kind = Kind::Shown);
  ~Window();
  Window(const Window&) = delete;

  std::shared_ptr<Texture> picture() const;  // the world in its current state
  void draw();       // draws now; for an offscreen window, also waits until the picture is complete
  bool drawIfDue();  // called in the drawing stage of a shown window; returns whether it has drawn
  bool hasGraphicsCard() const;              // false: the processor draws

private:
  void readInput();
  void updateScreenSize();

  struct Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace Ostra
