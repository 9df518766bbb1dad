#pragma once

#include <memory>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Tints a part of a building's model, makes it transparent, or fades it out.
class BuildingChangeColor : public Component {
public:
  enum class Type : int32_t { Normal, Shadow };  // shadows aren't tinted

  Type m_type = Type::Normal;

  void ChangeColor(Color color, bool isTrue);  // tints the part; `isTrue` false: restores the original colours
  void ChangeAlpha(float alpha);               // 0: hides the part
  void ResetAlpha();
  void SetDisappear(float time, float delay);  // fades the part out within `time` seconds, after `delay` seconds
  void changeColor();                          // lets the part flash, because the building was hit
  void resetColor();

  void onCreated() override;
  void onFrame() override;

private:
  Routine flash();

  Ref<Renderer> renderer_;
  std::vector<std::shared_ptr<Material>> materials_;  // original materials and their colours
  std::vector<Color> colors_;
  float dieTime_ = 0, disappearTime_ = 0;
  bool isDisappearing_ = false;
};

}  // namespace Ostra
