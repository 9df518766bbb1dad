#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/SliderBase.h"
#include "canvas/Text.h"
#include "core/IconType.h"
#include "town/BuildingBubble.h"
#include "town/BuildingInfo.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class CanvasGroup;

// The bubble over a building. It shows one thing at a time, such as a resource to collect, the progress of construction
// or a short text.
class Panel_BuildTopInfo : public BuildingBubble {
public:
  Ref<CanvasGroup> CanvasGroupInfo;
  Ref<GameButton> Button_Unit;  // collects a resource, opens a screen or selects an obstacle
  Ref<Image> Image_Icon;
  Ref<Slider> Rect_Slider_Unit;  // progress of the work
  Ref<Image> Image_Work;         // icon of the product or of the tactic
  Ref<Text> Text_Title;
  Ref<GameButton> GameButton_Free;  // finishes the work for free
  Ref<GameButton> Rect_Status_Unit;
  Ref<Text> Text_StatusInfo;
  Ref<Image> Image_Baoxiang;  // a chest beside the text

  enum class TextColour : int32_t { Plain, Finished, Urgent };  // background colour of a short text
  struct Icon {
    IconType set = {};
    std::string name;  // empty: no icon
    friend bool operator==(const Icon&, const Icon&) = default;
  };

  int32_t PanelState = 0;   // current state; each kind of building defines its own numbers; 0: the bubble is hidden
  int32_t PanelStateT = 0;  // 1: the player has no room for the resource, so its icon is transparent

  bool IsShow() const;
  bool DoClickEvent() override;
  void SetForcibleClose(bool state) override;
  void RefreshEmppty() override;

  // Each of these functions shows one kind of bubble and sets PanelState to `state`. If the bubble already has this
  // state, the function does nothing. RefreshBubbleButton also compares `flagState` with PanelStateT.
  void RefreshBubbleButton(int32_t state, int32_t flagState, const std::string& tokenIcon, Callback<> action);
  void RefreshBubbleShortcut(int32_t state, const Icon& icon, const std::string& screen);
  void RefreshBubbleStatus(
      int32_t state, const std::string& textId, Callback<> action, TextColour colour, bool hasChest);
  void RefreshBubbleSilder(Ref<BuildingInfo> info, int32_t state, int32_t pos);  // `pos`: height above the building
  // Updates the progress that RefreshBubbleSilder started to show.
  void RefreshBubbleButtonProgress(const Icon& icon, const std::string& title, float progress, bool canFree);

  // Shows a button with this picture, whatever the state was.
  void ShowPicture(int32_t state, const std::shared_ptr<Sprite>& picture, Callback<> action);

  void onCreated() override;

private:
  void showPart(int32_t state, int32_t flagState, const Component& part);
  void showButton(const std::shared_ptr<Sprite>& picture, Color color, float scale);
  void hideAll();

  Callback<> clickEvent_;   // called when the player taps the building
  Callback<> buttonEvent_;  // called when the player taps the bubble
  Icon productIcon_;
  Ref<BuildingInfo> building_;
};

}  // namespace Ostra
