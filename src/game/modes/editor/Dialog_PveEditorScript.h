#pragma once

#include "canvas/Text.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// The dialog of the stage editor that sets when the selected building or hero appears in the battle. It also saves the
// stage and switches the camera.
class Dialog_PveEditorScript : public KvLib::BaseWidget {
public:
  Ref<GameButton> Button_Close, Button_ChangeMap, Button_SaveScene, Button_ChangeCamera;
  Ref<Text> Text_CurLoad;       // name of the opened stage
  Ref<Text> Text_CameraName;    // The designer types the name of a template in CameraPrefab/.
  // The designer types the seconds until the selected building or hero appears in the battle.
  Ref<Text> Text_ModeScale;
  Ref<Text> Text_CurModeScale;  // shows the current setting: the seconds until the selected building or hero appears

  void Open() override;

protected:
  void init() override;
  void Close() override;

private:
  // Sets the typed number as the time at which the selected building or hero appears. Ignores negative numbers and
  // texts that aren't numbers.
  void takeTypedTime() const;
};

}  // namespace Ostra
