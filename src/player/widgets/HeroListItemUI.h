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

// One row of a hero list. The list fills the fields at the end, then calls InitHeroItemInfo.
class HeroListItemUI : public Component {
public:
  enum Mode : int32_t { ShowDetails, OnlyLook, ChooseForAltar };  // what a click does

  // Set by the template. The marks of lineups may be missing.
  Ref<Image> Image_Icon, Image_Quality, Image_QualityTop, Image_Career, Image_StarBg;
  Ref<Object> Image_StarObj, Rect_StarTrans;
  Ref<Text> Text_Name, Text_Level;
  Ref<Object> Image_Lock, Rect_NewGetObj, Rect_UnableObj;
  Ref<Text> Text_HeroState;  // in a frame of its own
  Ref<Object> Image_Attack;
  Ref<GameButton> Button_Event;
  Ref<Object> Image_AttacK, Image_Defence, Image_Arena;
  Ref<ItemBoxScript> itembox;  // of arena rows; one is made when it is missing

  std::shared_ptr<HeroData> curHeroData;
  std::vector<std::shared_ptr<HeroData>> curHeroDataList;
  int32_t curHeroModelIndex = 0;
  int32_t m_nType = ShowDetails;
  int32_t m_nAltarState = 0;  // 0: it is the chosen one

  void InitHeroItemInfo();
  void InitHeroItemInfo(const ArenaHeroData& hero);  // in an item box
  void OnUIEvent_Button_HeroItemClick();

private:
  void showLineups();
};

}  // namespace Ostra
