#pragma once

#include <memory>
#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/DefInstance.h"
#include "tables/TableHelper.h"

namespace Ostra {

class ItemBoxScript;

// Shows an item in screens that have their own layout, such as the cards of a recruitment. A template may omit some of
// the images and texts.
class IconItem : public Component {
public:
  Ref<Image> Image_effect, Image_Bg, Image_Icon, Image_Frame, Image_Type;
  Ref<Text> Text_Num, Text_Name;
  Ref<Image> Image_Name;  // the hero's name as a picture; used if there is no Text_Name
  Ref<Image> Image_HeroInBattle, Image_LuckSign;

  std::string ListID;
  Ostra::ShowItemType ShowItemType{};

  // Shows the item in an item box. The template must have Image_Bg. `isShowEffectImage` is ignored.
  void Init(QDNWDef::DefReq& req, bool isShowEffectImage, bool isActionEnable);
  struct Marks {
    bool isShowEffectImage = false;   // the glow for the item's quality
    bool isShowFragment = false;      // the mark of a fragment instead of the career or the kind of equipment
    bool isShowLineupOrLuck = false;  // see SetShowLineupOrLuck
  };
  // Shows the item with the images of this component.
  void Init(const std::string& codename, int32_t num, const Marks& marks);
  static Ostra::ShowItemType Set(const QDNWDef::DefBase& reward);
  // Marks a hero that is in the attack lineup, or that a fate of the lineup requires.
  void SetShowLineupOrLuck(const std::string& heroListID, bool isShown);

  void onStart() override;

private:
  // For scripts.
  void init(QDNWDef::DefReq req, bool isShowEffectImage, bool isActionEnable) {
    Init(req, isShowEffectImage, isActionEnable);
  }
  void init(
      const std::string& codename, int32_t num, bool isShowEffectImage, bool isShowFragment, bool isShowLineupOrLuck) {
    Init(codename, num, {isShowEffectImage, isShowFragment, isShowLineupOrLuck});
  }
  void showType(const std::string& codename, const std::shared_ptr<QDNWDef::DefBase>& definition, bool isShowFragment);
  void showName(const QDNWDef::DefBase& definition);
  static const MemberTable<IconItem> kMembers;

  Ref<ItemBoxScript> itemBox_;
};

}  // namespace Ostra
