#pragma once

#include "canvas/Text.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// When the selected building or hero comes into the battle, and from where the stage is looked at.
class Dialog_PveEditorScript : public KvLib::BaseWidget {
public:
  Ref<GameButton> Button_Close, Button_ChangeMap, Button_SaveScene, Button_ChangeCamera;
  Ref<Text> Text_CurLoad;       // the stage that is being drawn
  Ref<Text> Text_CameraName;    // as the designer types it: a template of CameraPrefab/
  Ref<Text> Text_ModeScale;     // the seconds that he types
  Ref<Text> Text_CurModeScale;  // those that hold

  void Open() override;

protected:
  void init() override;
  void Close() override;
};

}  // namespace Ostra
