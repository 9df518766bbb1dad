#pragma once

#include "canvas/Text.h"
#include "ui/UTweener.h"

namespace Ostra {

// A message that floats upwards and fades out.
class DriftMessageItem : public Component {
public:
  Ref<Image> Image_BG;
  Ref<Text> Text_MessageInfo;
  Ref<UTweenAlpha> Alpha;
  Ref<UTweenPosition> Position;
  int32_t space = 30;  // height of a line
  float durationTime = 0.3f;

  void InitInfo(const std::string& info);
  void MoveToNextLine();
  void MoveToEnd();  // moves the message up, fades it out and destroys it
  void OnFinish() { destroy(object()); }

private:
  void move(float endAlpha);

  int32_t lineNum_ = 0;
  vec3 startPos_{0};
};

}  // namespace Ostra
