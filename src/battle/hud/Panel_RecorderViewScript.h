#pragma once

#include "canvas/Image.h"
#include "core/KvEventManager.h"
#include "objects/Template.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/ScrollNumberAnim.h"

namespace Ostra {

// Shows the attacker or the defender of a replayed battle, with the changes of their honour and resources.
class RecorderSide : public Component, public NeedsAllReferences {
public:
  Ref<Text> Text_Title, Text_Name, Text_ClanName, Text_Honor, Text_HonorChange, Text_Res;
  Ref<Object> Rect_HeadGroup;
  Ref<Image> Image_HonorIcon, Image_StageIcon, Image_Gold, Image_Food;
  Ref<ScrollNumberAnim> Text_Gold, Text_Food;
  Ref<Object> Rect_Res;

  struct Player {
    std::string title, head, name, clan;
    int32_t level = 0, honor = 0;
    std::string change;  // honour that was won or lost in this battle
  };
  void Show(const Player& player);
  void CountTo(int32_t gold, int32_t food, float time);
};

// The screen of a replay. It shows both players and the loot, and has buttons to change the speed and to leave.
class Panel_RecorderViewScript : public KvLib::BaseWidget {
public:
  Ref<RecorderSide> Defender, Attacker;
  Ref<GameButton> Button_RecorderAccelerate, Button_Pause, Button_Return;
  Ref<Text> Text_RecorderAccelerate, Text_Pause, Text_Return;
  // Marks on the buttons for the speed and the pause. One mark of each pair is visible.
  Ref<Object> Image_RecorderAccelerateNormal, Image_RecorderAccelerateFast, Image_PauseNormal, Image_PauseFast;

  void Open() override;

protected:
  void setParam(const Value& state) override;  // shows the screen; state 2: without the loot, 3: with the loot
  void Close() override;

private:
  void hide(const ValueList&) { SetActive(false); }
  void EnterBattle(const ValueList&) { setParam(3); }
  void OnPlunderResChange(const ValueList& args);
  void Reset(const ValueList&) { setSpeed(1); }
  void UpdateViewByState(int32_t state);
  void OnClickRecorderAccelerate();
  void OnClickPauseRecorder();
  void setSpeed(float timeScale);

  Subscription news_;
  float bakTimeScale = 1;  // speed to which the game returns after a pause
};

}  // namespace Ostra
