#pragma once

#include "canvas/Text.h"
#include "ui/UTweener.h"

namespace Ostra {

// One line of the messages that float up and fade, moved on by each one that follows.
class DriftMessageItem : public Component {
public:
  Ref<Image> Image_BG;
  Ref<Text> Text_MessageInfo;
  Ref<UTweenAlpha> Alpha;
  Ref<UTweenPosition> Position;
  int32_t space = 30;  // from line to line
  float durationTime = 0.3f;

  void InitInfo(const std::string& info);
  void MoveToNextLine();
  void MoveToEnd();  // up and away
  void OnFinish() { destroy(object()); }

private:
  void move(float endAlpha);

  int32_t lineNum_ = 0;
  vec3 startPos_{0};
};

}  // namespace Ostra
