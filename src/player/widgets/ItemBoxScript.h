#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/RectTransform.h"
#include "reflection/NotNull.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "ui/widgets/GameButton.h"
#include "widgets/ItemBoxView.h"

namespace Ostra {

class EquipmentModel;
class HeroData;
class ItemBase;
class SoldierModel;

// What an item box shows beside the icon.
struct ItemBoxOptions {
  bool isShowName = true;
  ItemBoxNumShowType numShow = ItemBoxNumShowType::ShowHasNum;  // only for costs and rewards
  bool isShowLineOrLuck = false;  // marks a hero that is in the attack lineup, or that a fate of the lineup requires
  bool isShowStar = true;         // the stars and breakthroughs of a HeroData
  bool isButton = true;           // false: a tap on a HeroData, SoldierModel or EquipmentModel does nothing
};

// A square box that shows an item, a hero or anything else that the player can own, get or pay. Example:
//
//   box->SetData("Ite_AP_1", "Ite", 3);
//   box->SetData(hero, {.isShowName = false});
//
// A tap opens the details, unless OnClickItem is set. ItemBoxScript_Kinds.cpp defines what is shown for each kind.
class ItemBoxScript : public Component {
public:
  using NumShow = ItemBoxNumShowType;
  using View = std::optional<ItemBoxViewParam>;  // none: the tables don't have the item, and the box doesn't change

  // Set by the template.
  Ref<GameButton> Button;
  Ref<Image> Image_1, Image_2, Image_3, Image_4, Image_5;
  Ref<Object> Image_AddBG;
  Ref<Image> Image_Add, Image_LeftBottom, Image_LeftUp, Image_Select;
  Ref<Object> Image_MiddleTextBackground;
  Ref<Image> Image_StarBackground, Image_Attr;
  std::vector<Ref<Image>> Image_Stars;      // five silver stars, and five golden stars over them
  std::vector<Ref<Image>> Image_TupoLevel;  // marks of breakthroughs
  Ref<Text> Text_Middle, Text_LeftUp, Text_RightBottom, Text_Bottom, Text_Attr;
  Ref<RectTransform> Text_BottomPos;
  Ref<Image> Image_HeroInBattle, Image_LuckSign;

  Callback<Ref<ItemBoxScript>> OnClickItem;

  // Returns a box that was created in advance, or a new one.
  static Ref<ItemBoxScript> GetItemBox(Ref<Object> parent);

  // --- Show something.

  // `group` is the kind in costs and rewards, such as "Ite", "Her" or "Tok".
  void SetData(const std::string& listID, const std::string& group, int32_t num, bool isShowName = true,
      NumShow numShow = NumShow::ShowHasNum, int32_t showLevel = 0, int32_t need = 0, bool isShowLineOrLuck = false);
  void SetData(const QDNWDef::DefReq& value, const ItemBoxOptions& options = {});
  void SetData(const ReqOneInfo& value, const ItemBoxOptions& options = {});
  void SetData(const ReqBaseData& value, const ItemBoxOptions& options = {});
  void SetData(const std::shared_ptr<HeroData>& value, const ItemBoxOptions& options = {});
  void SetData(const std::shared_ptr<SoldierModel>& value, const ItemBoxOptions& options = {});
  void SetData(const std::shared_ptr<EquipmentModel>& value, const ItemBoxOptions& options = {});
  // Shows the hero without stars, breakthroughs and the mark of the lineup. A tap does nothing.
  void ShowPortrait(const std::shared_ptr<HeroData>& hero, bool isShowName = false);

  // Scripts pass all options in a fixed order.
  void SetData(const std::string& listID, ShowItemType kind, int32_t num, int32_t need, bool isShowName,
      NumShow numShow, int32_t showLevel, bool isShowLineOrLuck);
  void SetData(const QDNWDef::DefReq& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck);
  void SetData(const ReqOneInfo& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck);
  // If `num` is -1, the box shows the number `value.Num`.
  void SetData(
      const ReqBaseData& value, bool isShowName, NumShow numShow, int32_t num, int32_t need, bool isShowLineOrLuck);
  void SetData(const NotNull<ItemBase>& value, NumShow numShow, bool isShowName);
  // `level`, `star` or `tupoLevel` -1: the hero's own value.
  void SetData(const NotNull<HeroData>& value, int32_t level, int32_t star, int32_t tupoLevel, bool isButton,
      bool isShowName, bool isShowStar, bool isShowLineOrLuck);
  void SetData(const NotNull<SoldierModel>& value, bool isShowMiddle, bool isShowName, bool isButton, int32_t num,
      int32_t need, NumShow numShow);
  void SetData(int32_t level, const NotNull<SoldierModel>& value, bool isShowMiddle, bool isShowName, bool isButton,
      int32_t num, int32_t need, NumShow numShow);
  void SetData(const NotNull<EquipmentModel>& value, int32_t showLevel, bool isShowName, bool isShowMiddle,
      bool isButton, int32_t starPlus);

  void SetItemBoxView(const View& view);

  // --- Change what it shows.

  // The text at the bottom right, which shows the number.
  void setRightBottomText(const std::optional<ItemBoxTextParam>& text);
  void setRightBottomTextFontSize(int32_t fontSize) { Text_RightBottom->fontSize = static_cast<float>(fontSize); }
  void setBottomText(const std::optional<ItemBoxTextParam>& text);  // the text at the bottom, which shows the name
  void setStar(int8_t starNum);
  void setTupoLevel(int8_t level);
  void setMiddleText(const std::optional<ItemBoxTextParam>& text);
  void setAddType(const ItemBoxAddShowType& type);
  void SetLineupOrLuck(HeroFateHelper::HeroLineOrFateType type);
  // Shows an image in the box. If `isSetRectTransform` is true, also sets the position and the size of the image. If
  // `param` is none, hides the image.
  static void SetImage(Ref<Image> image, const std::optional<ItemBoxImageParam>& param, bool isSetRectTransform);
  static void setRectTransform(RectTransform& rect, const ItemBoxRectTransform& param);

  void SetSelect(bool value) { Image_Select->object().setActive(value); }
  void SetActionEnable(bool value) { Button->setEnabled(value); }
  void SetNameRect(float x, float y, float z) { Text_BottomPos->setAnchoredPosition3D({x, y, z}); }
  void SetBottomState(bool state) { Image_1->object().setActive(state); }
  void SetTopState(bool state) { Image_2->object().setActive(state); }
  void SetScale(float value) { transform().setLocalScale(vec3(value)); }

  ShowItemType ItemType() const { return boxData_.ItemType; }
  const std::string& RefListID() const { return boxData_.ListID; }
  const Value& RefObj() const { return boxData_.RefObj; }
  void RefObj(Value object) { boxData_.RefObj = std::move(object); }

  void handleOnEnableClick();
  // Opens the details dialog for this kind of item.
  static void ShowDetails(ShowItemType kind, const std::string& listID, int32_t showType);
  void onCreated() override;

  // --- The view of each kind.

  static View GetItemParam(const std::string& listID, ShowItemType kind, int32_t num, int32_t need, bool isShowName,
      NumShow numShow, int32_t showLevel, bool isShowAttr, bool isShowLineOrLuck);
  static View GetItemParam(const std::string& listID, const std::string& group, int32_t num, int32_t need,
      bool isShowName, NumShow numShow, int32_t showLevel, bool isShowLineOrLuck);
  static View GetItemParam(
      const ReqBaseData& value, NumShow numShow, bool isShowName, int32_t num, int32_t need, bool isShowLineOrLuck);
  static View ItemBaseToParam(const QDNWDef::DefReq& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck);
  static View ItemBaseToParam(const ReqOneInfo& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck);

  static View ToItemParam(const std::string& listID, Value refObj, NumShow numShow, int32_t num, int32_t need,
      bool isFragment, bool isShowName);
  static View ToTokenParam(
      const std::string& listID, Value refObj, NumShow numShow, int32_t num, int32_t need, bool isShowName);
  static View ToHeroParam(const std::string& listID, Value refObj, int32_t level, int8_t starNum, int8_t tupoLevel,
      const std::string& middleText, NumShow numShow, int32_t num, int32_t need, bool isFragment, bool isShowName,
      bool isButton, bool isShowStar, bool isShowLineOrLuck);
  static View ToUnitParam(const std::string& listID, Value refObj, int32_t level, const std::string& middleText,
      NumShow numShow, int32_t num, int32_t need, bool isFragment, bool isShowName, bool isButton);
  static View ToEquipParam(const std::string& listID, Value refObj, int32_t level, int8_t starNum,
      const std::string& middleText, NumShow numShow, int32_t num, int32_t need, bool isFragment, bool isShowName,
      bool isButton);
  static View ToArmParam(const std::string& listID, Value refObj, int32_t num, int32_t need, NumShow numShow,
      bool isShowName, bool isFragment, bool isButton);
  static View ToPstParam(const std::string& listID, Value refObj, int32_t num, int32_t need, NumShow numShow,
      bool isShowName, bool isShowAttr, bool isButton);
  static View ToTitleParam(const std::string& listID, const std::string& headListID, bool isButton);

  static ItemBoxAddShowType ToShowAddType(NumShow numShow, int32_t num, int32_t need) { return {numShow, num, need}; }
  static std::string getNumText(NumShow numShow, int32_t num, int32_t need);
  static std::string getLevelText(int32_t level);

private:
  void setFixedSprites();

  static const MemberTable<ItemBoxScript> kMembers;

  ItemBoxData boxData_;
  bool init_ = false;  // the images that never change are set
};

}  // namespace Ostra
