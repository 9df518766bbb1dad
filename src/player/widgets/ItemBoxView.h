#pragma once

#include <optional>
#include <string>

#include "core/IconType.h"
#include "heroes/HeroFateHelper.h"
#include "tables/TableHelper.h"
#include "values/Geometry.h"
#include "values/Value.h"

// The images and texts of an item box. Images and texts that a view doesn't set are hidden.
namespace Ostra {

// How a box shows the number of an item. ShowHasNum: "x3" in white, ShowHasNumColor: "x3" in green or red,
// ShowHasNumAndNeedNum: "3/5".
enum class ItemBoxNumShowType : int32_t { Hide, ShowHasNum, ShowHasNumColor, ShowHasNumAndNeedNum };

struct ItemBoxRectTransform {
  vec3 AnchoredPosition3D{0};
  vec2 SizeDelta{100};
  vec3 AnchorMax{0.5f, 0.5f, 0}, AnchorMin{0.5f, 0.5f, 0}, Pivot{0.5f, 0.5f, 0};
  vec3 LocalScale{1};
};

struct ItemBoxImageParam {
  Ostra::IconType IconType{};
  std::string IconName;
  bool IsButton = false;  // receives touches
  std::optional<ItemBoxRectTransform> RectTransform;
};

struct ItemBoxTextParam {
  std::optional<std::string> Text;  // none: setRightBottomText and setBottomText keep the text
  bool ChangeColor = true;
  Ostra::Color Color;
  int32_t Size = 18;  // font size for setRightBottomText and setBottomText; -1: unchanged
};

// The data for a tap on the box.
struct ItemBoxData {
  ShowItemType ItemType{};
  Value RefObj;  // any object of the caller
  std::string ListID;
};

struct ItemBoxAddShowType {
  ItemBoxNumShowType itemBoxNumShowType{};
  int32_t num = 0, needNum = 0;
};

struct ItemBoxViewParam {
  std::optional<ItemBoxImageParam> Image_1, Image_2, Image_3, Image_4, Image_5;  // from back to front
  std::optional<ItemBoxImageParam> Image_LeftBottom, Image_LeftUp, Image_StarBackground, Image_Attr;
  int8_t StarNum = -1, TupoLevel = 0;
  std::optional<ItemBoxTextParam> Text_LeftUp, Text_RightBottom, Text_Bottom, MiddleText, Text_Attr;
  HeroFateHelper::HeroLineOrFateType ShowLineUpOrLuckType{};
  ItemBoxData BoxData;
  std::optional<ItemBoxAddShowType> showAddType;  // none: the plus sign doesn't change
};

}  // namespace Ostra
