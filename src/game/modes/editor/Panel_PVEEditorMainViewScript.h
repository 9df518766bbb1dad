#pragma once

#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// Over a stage that is being drawn: the way to what else can be done.
class Panel_PVEEditorMainViewScript : public KvLib::BaseWidget {
public:
  Ref<GameButton> Button_Console, Button_Expand;

protected:
  void init() override;
};

}  // namespace Ostra
