#pragma once

#include <string>
#include <vector>

#include "canvas/Text.h"

namespace Ostra {

// The banner at the top of the screen, which shows announcements of the server one after another.
class TopUnit : public Component {
public:
  Ref<Object> UIG;  // slides in and out; UIG and the text need a UTweenPosition
  Ref<Object> TopFadeInTarget, TopFadeOutTarget;
  Ref<Object> Rect_TextFadeOut;  // the text waits here, outside the visible area, before it scrolls
  Ref<Text> Text_MoveText;
  std::vector<Ref<Object>> path;  // where the text enters the banner, and where it leaves the banner

  static void Listen();  // call it at start-up, so that no announcement is lost
  void AnimationEnd();   // called when the text has scrolled through the banner
  bool isPlaying() const { return isPlaying_; }

  // Converts {r:255,g:128,b:0} to ff8000.
  static std::string getColor(const std::string& text);

  void onCreated() override;
  void onStart() override { begin(); }

private:
  void TopFadeIn();
  void TopFadeOut();
  void TextMove();
  void begin();
  void showNext();

  bool isPlaying_ = false;
};

}  // namespace Ostra
