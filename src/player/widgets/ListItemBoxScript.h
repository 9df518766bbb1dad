#pragma once

#include <memory>
#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "reflection/NotNull.h"
#include "state/FragmentModel.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class EquipmentModel;
class HeroData;
class SoldierFragmentModel;
class SoldierModel;

enum class ShowBanquetType : int32_t { None, ShowHasBanquet, ShowNotFillLevel };

// A card that shows a hero, a soldier or a piece of equipment in lists and books. Example:
//
//   card->InitListItemBox(hero);
//   card->OnClickListItem = ...;
//
// Each overload of InitListItemBox hides the marks that its kind of card doesn't use. The marks from Rect_FullFrags to
// Image_Select, and Image_xbg, are an exception: they stay unchanged unless the overload sets them.
class ListItemBoxScript : public Component {
public:
  // Set by the template.
  Ref<GameButton> Button_Event;
  Ref<Image> Image_QualityBg, Image_Icon, Image_QualityTop;
  Ref<Text> Text_Level;
  // Image_Attack, Image_Defence and Image_Arena mark the lineups that the hero is in.
  Ref<Object> Rect_NewTip, Rect_SignList, Image_Attack, Image_Defence, Image_Arena;
  Ref<Object> Image_MiddleTextBackground;
  // These marks show whether the player has enough fragments: yes, only together with universal fragments, or no.
  Ref<Object> Rect_FullFrags, Rect_CanCompose, Rect_NotCan;
  Ref<Object> Rect_HasBanquet, Image_HasBanquet, Rect_NotPlaying, Image_CombatPower, Image_Select;
  Ref<Text> Text_CombatPower, Text_NtFillLevelText, Text_MiddleText;
  Ref<Image> Image_Career;
  Ref<Object> Rect_StarTrans, Rect_TupoLevelTrans;
  Ref<Image> Image_Lock, Image_Fragment;
  Ref<Text> Text_Name, Text_Num;
  std::vector<Ref<Image>> Images_SiliverStars, Images_GoldStars, Images_RedStars;
  Ref<Object> Image_xbg;  // marks heroes that every player should have
  Ref<Image> Image_HeroInBattle, Image_LuckSign;

  Callback<Ref<ListItemBoxScript>> OnClickListItem;
  Value RefObj;          // any object of the caller; for fragments of soldiers and equipment: the fragment
  Value FragmentRefObj;  // for fragments of a hero: the HeroFragmentModel

  static int32_t AddPartyFillLevel();  // the level that heroes need for banquets
  static Ref<ListItemBoxScript> GetListItemBox(Ref<Object> parent);

  void InitListItemBox(const NotNull<HeroData>& hero, Value refObj = {}, bool isShowMiddle = false,
      ShowBanquetType banquet = ShowBanquetType::None, bool isNotPlaying = false, bool isShowLineupOrLuck = false,
      const std::vector<std::shared_ptr<HeroData>>& excluded = {});
  void InitListItemBox(const std::string& heroListID, Value refObj, bool isShowLineupOrLuck);
  void InitListItemBox(const NotNull<HeroFragmentModel>& fragment, Value refObj = {}, bool isShowMiddle = false,
      bool isShowLineupOrLuck = false);
  void InitListItemBox(const NotNull<SoldierModel>& soldier, Value refObj);
  void InitListItemBox(const NotNull<SoldierFragmentModel>& fragment);
  // `isShowMiddle` is ignored. The card shows the name of the hero that wears the equipment.
  void InitListItemBox(const NotNull<EquipmentModel>& equipment, Value refObj, bool isShowMiddle);
  void InitListItemBox(const NotNull<EquipmentFragmentModel>& fragment);

  void SetShowLineupOrLuck(
      const std::string& heroListID, bool isShown, const std::vector<std::shared_ptr<HeroData>>& excluded = {});
  static void SetNum(Ref<Text> text, int32_t num, int32_t need);
  void SetFragmentStatus(const FragmentModel& fragment);
  void ShowHeroCombatPower(const std::string& value);
  void SetSelcet(bool isSelected) { Image_Select->setActive(isSelected); }
  void SetScale(float value) { transform().setLocalScale(vec3(value)); }

  void onStart() override;

private:
  struct CardContent;
  void show(const CardContent& content);
  void showBanquet(ShowBanquetType banquet);
};

}  // namespace Ostra
