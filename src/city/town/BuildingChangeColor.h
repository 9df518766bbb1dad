#pragma once

#include <memory>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Changes the colour and the transparency of one part of a building's model.
class BuildingChangeColor : public Component {
public:
  enum class Type : int32_t { Normal, Shadow };  // shadows aren't tinted

  Type m_type = Type::Normal;

  // `isTrue` true: tints this part of the building; false: restores the original colours.
  void ChangeColor(Color color, bool isTrue);
  void ChangeAlpha(float alpha);  // 0: hides this part of the building
  void ResetAlpha();
  void SetDisappear(float time, float delay);  // fades out within `time` seconds, after `delay` seconds
  void changeColor();                          // shows for half a second that the building was hit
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
