#pragma once

#include <string>
#include <vector>

#include "canvas/Text.h"

namespace Ostra {

// The banner at the top of the screen: what the server announces to everybody scrolls through it, one text after
// another. What nobody could read to its end waits for the next banner.
class TopUnit : public Component {
public:
  Ref<Object> UIG;  // slides in and out; it and the text have a UTweenPosition
  Ref<Object> TopFadeInTarget, TopFadeOutTarget;
  Ref<Object> Rect_TextFadeOut;  // where the text waits
  Ref<Text> Text_MoveText;
  std::vector<Ref<Object>> path;  // from the first to the second

  static void Listen();  // from the start of the client on
  void AnimationEnd();   // a text has passed
  bool isPlaying() const { return isPlaying_; }

  // {r:255,g:128,b:0} as ff8000.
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
