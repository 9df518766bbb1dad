#pragma once

#include <memory>
#include <string>

#include "ui/widgets/GameButton.h"

namespace Ostra {

class Panel_BuildTopInfo;
class Sprite;

// A bubble of the PaoPaoManager. The bubble itself is an overlay like those of the buildings; this component marks its
// place in the city. While the object is inactive, the bubble is hidden.
class PaoPaoCell : public Component {
public:
  Ref<GameButton> Button_Unit;  // null before Init()

  void Init(Callback<const std::string&> onClick);  // `onClick` gets the name of this object
  void SetSprite(const std::shared_ptr<Sprite>& sprite);
  void OnClickFunButton();

private:
  Ref<Panel_BuildTopInfo> bubble_;
  Callback<const std::string&> onClick_;
};

}  // namespace Ostra
