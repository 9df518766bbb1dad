#pragma once

#include <memory>
#include <string>

#include "values/Event.h"

namespace Ostra {

class Texture;

// What the world is drawn on: a window, or a surface without a display. As long as it exists, mouse, fingers and keys
// reach Input, and a shown one draws after each frame, as long as somebody can see it.
class Window {
public:
  enum class Kind { Shown, Offscreen };

  // Sizes in pixels; the window can be resized, and the screen of the world follows.
  Window(const std::string& title, int width, int height, Kind kind = Kind::Shown);
  ~Window();
  Window(const Window&) = delete;

  std::shared_ptr<Texture> picture() const;  // of the world as it is now
  void draw();                               // the same for nobody: what a frame costs
  bool drawIfDue();                          // what a shown one does by itself; whether it drew
  bool hasGraphicsCard() const;              // without one, the processor works for each pixel

private:
  void readInput();
  void takeSize();

  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace Ostra
