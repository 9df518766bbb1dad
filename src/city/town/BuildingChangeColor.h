#pragma once

#include <memory>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Changes the colour and the transparency of a mesh, such as a part of a building or a mark on the ground.
class BuildingChangeColor : public Component {
public:
  enum class Type : int32_t { Normal, Shadow };  // BuildingManager::ColorTo doesn't tint shadows

  Type m_type = Type::Normal;

  // `isTrue` true: tints the mesh; false: restores the original colours.
  void ChangeColor(Color color, bool isTrue);
  void ChangeAlpha(float alpha);  // 0: hides the object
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
