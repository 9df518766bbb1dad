#pragma once

#include <string>

#include "assets/IconType.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "canvas/Track.h"
#include "town/BuildingBubble.h"
#include "town/BuildingInfo.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class CanvasGroup;

// The bubble over a building. It shows one thing at a time: something to take, how far the work is, or a few words.
class Panel_BuildTopInfo : public BuildingBubble {
public:
  Ref<CanvasGroup> CanvasGroupInfo;
  Ref<GameButton> Button_Unit;  // something to take, or a way to a screen
  Ref<Image> Image_Icon;
  Ref<Slider> Rect_Slider_Unit;  // how far the work is
  Ref<Image> Image_Work;         // at what
  Ref<Text> Text_Title;
  Ref<GameButton> GameButton_Free;  // ends it for nothing
  Ref<GameButton> Rect_Status_Unit;
  Ref<Text> Text_StatusInfo;
  Ref<Image> Image_Baoxiang;  // a chest beside the words

  enum class Look : int32_t { Plain, Finished, Urgent };  // of a few words
  struct Icon {
    IconType set = {};
    std::string name;  // empty: none
    friend bool operator==(const Icon&, const Icon&) = default;
  };

  int32_t PanelState = 0;  // what it shows now; 0: nothing
  int32_t PanelStateT = 0;

  bool IsShow() const;
  Rect Area() const;                            // what it covers now, from its place
  bool MayWait() const { return isClearing_; }  // other bubbles come first
  bool DoClickEvent() override;
  void SetForcibleClose(bool state) override;
  void RefreshEmppty() override;

  // Each does nothing while the state stays the same.
  void RefreshBubbleButton(int32_t state, int32_t flagState, const std::string& tokenIcon, Callback<> action);
  void RefreshBubbleShortcut(int32_t state, const Icon& icon, const std::string& screen);
  void RefreshBubbleStatus(int32_t state, const std::string& textId, Callback<> action, Look look, bool hasChest);
  void RefreshBubbleSilder(Ref<BuildingInfo> info, int32_t state);
  // Of the work that is shown.
  void RefreshBubbleButtonProgress(const Icon& icon, const std::string& title, float progress, bool canFree);

  void onCreated() override;

private:
  void begin(int32_t state, int32_t flagState, const Component& part);
  void showButton(const Icon& icon, Color color, float scale);
  void hideAll();

  Callback<> clickEvent_;   // of a tap on the building
  Callback<> buttonEvent_;  // of one on the bubble
  Icon work_;
  bool isClearing_ = false;  // the button only clears an obstacle away
  Ref<BuildingInfo> building_;
};

}  // namespace Ostra
