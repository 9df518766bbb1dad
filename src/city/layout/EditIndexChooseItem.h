#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "layout/Layouts.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// An entry in the list of layouts, with a small map and its state. The player may not have saved a layout there yet.
class EditIndexChooseItem : public Component {
public:
  int32_t Index = 0;
  Ref<GameButton> Button_Choose, Button_Paste;
  Ref<Text> Text_Index, Text_Using, Text_Editing;
  Ref<Object> Image_EmptyBG, Image_Checkmark, Image_Using, Image_Editing, Image_Source;
  Ref<RectTransform> BuildIconList;  // the map, with an icon for each building
  Ref<Object> BuildTinyIcon;         // template of the icons

  void RefreshInfo();
  void SetSelectState(bool state) { Image_Checkmark->setActive(state); }
  // `state` true: the player is copying the layout `source`, and can paste it over any other layout.
  void SetCopyState(bool state, int32_t source);

private:
  void showBuildings(const Layouts::Layout& layout);
  void label(Ref<Object> badge, Ref<Text> text, const char* id);
  static vec2 getPos(int32_t x, int32_t y);
};

}  // namespace Ostra
