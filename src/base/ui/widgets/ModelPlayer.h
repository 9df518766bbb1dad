#pragma once

#include <vector>

#include "animation/Animation.h"
#include "assets/AssetType.h"

namespace Ostra {

// Shows a hero, a unit or a building in a screen. The player turns it by dragging, and a tap lets it strike.
class ModelPlayer : public Component {
public:
  Ref<Object> ModelPoss;      // the model stands there
  Ref<Object> ModelTransImg;  // where it is touched
  bool couldRotate = false;
  float m_fTransXSpeed = 12;  // degrees for ten pixels

  // The same name once more changes nothing.
  void InitInfo(AssetType assetType, const std::string& assetName, vec3 position, vec3 scale, vec3 angle, bool rotate,
      bool hideEffect);
  Ref<Object> ModelObj() const { return modelObj_; }
  void HideEffect();  // all particles

  void PlayModelAnimation();
  void ResetModelAnimState() { isShowAnim_ = false; }
  void OnModelEnter(Ref<Object>) { isTranslate_ = couldRotate; }
  void OnModelExit(Ref<Object>) { isTranslate_ = false; }
  void OnClickModel(Ref<Object>);
  void Cheer();

  void onFrame() override;

private:
  void listen(bool rotate);

  Ref<Object> modelObj_;
  std::string lastAssetName_;
  std::vector<Ref<Animation>> animationList_;
  bool isTranslate_ = false;  // a drag turns it
  bool isShowAnim_ = false;   // it strikes
};

}  // namespace Ostra
