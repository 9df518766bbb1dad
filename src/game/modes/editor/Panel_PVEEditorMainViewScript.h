#pragma once

#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// The buttons of the stage editor that open its dialogs.
class Panel_PVEEditorMainViewScript : public KvLib::BaseWidget {
public:
  Ref<GameButton> Button_Console, Button_Expand;

protected:
  void init() override;
};

}  // namespace Ostra
