#pragma once

#include <memory>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// On each part that is seen of a building: tints it, lets one see through it, and fades it out.
class BuildingChangeColor : public Component {
public:
  enum class Type : int32_t { Normal, Shadow };  // shadows aren't tinted

  Type m_type = Type::Normal;

  void ChangeColor(Color color, bool isTrue);  // false: its own colours again
  void ChangeAlpha(float alpha);               // 0 hides it
  void ResetAlpha();
  void SetDisappear(float time, float delay);  // both in seconds
  void changeColor();                          // it was hurt: a flash
  void resetColor();

  void onCreated() override;
  void onFrame() override;

private:
  Routine flash();

  Ref<Renderer> renderer_;
  std::vector<std::shared_ptr<Material>> materials_;  // that it was made with, and their colours
  std::vector<Color> colors_;
  float dieTime_ = 0, disappearTime_ = 0;
  bool isDisappearing_ = false;
};

}  // namespace Ostra
