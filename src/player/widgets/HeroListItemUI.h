#pragma once

#include <memory>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

struct ArenaHeroData;
class HeroData;
class ItemBoxScript;

// A row in a list of heroes. The list sets `curHeroData` and the fields below it, then calls InitHeroItemInfo.
class HeroListItemUI : public Component {
public:
  // Decides what a click does, and whether the row marks heroes of the attack lineup or chosen heroes.
  enum Mode : int32_t { ShowDetails, OnlyLook, ChooseForAltar };

  // Set by the template. It may omit Image_AttacK, Image_Defence and Image_Arena, but only all three together.
  Ref<Image> Image_Icon, Image_Quality, Image_QualityTop, Image_Career, Image_StarBg;
  Ref<Object> Image_StarObj, Rect_StarTrans;
  Ref<Text> Text_Name, Text_Level;
  Ref<Object> Image_Lock, Rect_NewGetObj, Rect_UnableObj;
  Ref<Text> Text_HeroState;  // its parent object is the frame around the text
  Ref<Object> Image_Attack;
  Ref<GameButton> Button_Event;
  Ref<Object> Image_AttacK, Image_Defence, Image_Arena;
  Ref<ItemBoxScript> itembox;  // only for an ArenaHeroData; created if it is missing

  std::shared_ptr<HeroData> curHeroData;
  std::vector<std::shared_ptr<HeroData>> curHeroDataList;
  int32_t curHeroModelIndex = 0;
  int32_t m_nType = ShowDetails;
  int32_t m_nAltarState = 0;  // for the mode ChooseForAltar; 0: the hero is chosen, other values: it isn't

  // Shows curHeroData.
  void InitHeroItemInfo();
  void InitHeroItemInfo(const ArenaHeroData& hero);  // shows the hero in an item box
  void OnUIEvent_Button_HeroItemClick();

private:
  void showLineups();
};

}  // namespace Ostra
