#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/IconType.h"

namespace Ostra {

// Shows an amount that was gained, such as "+300", beside its icon for two seconds. A second amount replaces the first
// one and disappears at the same time.
class AddNum : public Component {
public:
  Ref<Image> Image_Icon;
  Ref<Text> Text_Num;

  bool IsShow() const { return object().active(); }
  void PlayAni(IconType iconType, const std::string& icon, int32_t num);

  void onFrame() override;

private:
  float age_ = 0;
  vec3 place_{0};
};

}  // namespace Ostra
