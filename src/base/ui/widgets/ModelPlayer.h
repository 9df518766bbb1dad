#pragma once

#include <vector>

#include "animation/Animation.h"
#include "assets/AssetType.h"

namespace Ostra {

// Shows a model of a hero, unit or building on a screen. It can let the player rotate the model by dragging, and play
// the attack animation after a tap.
class ModelPlayer : public Component {
public:
  Ref<Object> ModelPoss;      // parent of the model
  Ref<Object> ModelTransImg;  // the area that receives touches
  bool couldRotate = false;
  float m_fTransXSpeed = 12;  // rotation in degrees for each ten pixels of a drag

  // Shows a model. Has no effect if the previous call had the same name.
  void InitInfo(AssetType assetType, const std::string& assetName, vec3 position, vec3 scale, vec3 angle, bool rotate,
      bool hideEffect = false);
  Ref<Object> ModelObj() const { return modelObj_; }
  void HideEffect();  // hides all particles

  void PlayModelAnimation();
  void ResetModelAnimState() { isShowAnim_ = false; }
  void OnModelEnter(Ref<Object>) { isRotating_ = couldRotate; }
  void OnModelExit(Ref<Object>) { isRotating_ = false; }
  void OnClickModel(Ref<Object>);
  void Cheer();

  void onFrame() override;

private:
  void listen(bool rotate);

  Ref<Object> modelObj_;
  std::string lastAssetName_;
  std::vector<Ref<Animation>> animationList_;
  bool isRotating_ = false;  // true: a drag rotates the model
  bool isShowAnim_ = false;  // true for a while after a tap: further taps are ignored
};

}  // namespace Ostra
