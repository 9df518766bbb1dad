#pragma once

#include <optional>
#include <string>

#include "assets/IconType.h"
#include "heroes/HeroFateHelper.h"
#include "tables/TableHelper.h"
#include "values/Geometry.h"
#include "values/Value.h"

// What an item box shows: a record that names every picture and text of it. Who leaves one out hides it.
namespace Ostra {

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
  bool IsButton = false;  // touches meet it
  std::optional<ItemBoxRectTransform> RectTransform;
};

struct ItemBoxTextParam {
  std::optional<std::string> Text;  // without one, a text that is there stays
  bool ChangeColor = true;
  Ostra::Color Color;
  int32_t Size = 18;  // -1: as it is
};

// What a tap needs to know.
struct ItemBoxData {
  ShowItemType ItemType{};
  Value RefObj;  // the caller's own
  std::string ListID;
};

struct ItemBoxAddShowType {
  ItemBoxNumShowType itemBoxNumShowType{};
  int32_t num = 0, needNum = 0;
};

struct ItemBoxViewParam {
  std::optional<ItemBoxImageParam> Image_1, Image_2, Image_3, Image_4, Image_5;  // from the lowest up
  std::optional<ItemBoxImageParam> Image_LeftBottom, Image_LeftUp, Image_StarBackground, Image_Attr;
  int8_t StarNum = -1, TupoLevel = 0;
  std::optional<ItemBoxTextParam> Text_LeftUp, Text_RightBottom, Text_Bottom, MiddleText, Text_Attr;
  HeroFateHelper::HeroLineOrFateType ShowLineUpOrLuckType{};
  ItemBoxData BoxData;
  std::optional<ItemBoxAddShowType> showAddType;  // without it the sign stays as it was
};

}  // namespace Ostra
