#pragma once

#include <array>
#include <memory>
#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class HeroData;
class ItemBoxScript;

// Shows the next level of a hero, with its stats and its price. Only the edition of the game for reviewers uses this
// dialog. The argument of the dialog is the id of the hero.
class Dialog_MajiaHeroLevelupInfoScript : public KvLib::BaseWidget {
public:
  // Set by the template.
  Ref<Object> Text_MaxLevelTips;  // shown instead of LevelUpGroup at the highest level
  Ref<Object> LevelUpGroup;
  Ref<Text> Text_CurLevel, Text_NextLevel;
  Ref<Image> Image_MaxHp, Image_SecondAttack, Image_Technique, Image_SecondCityAttack, Image_Defence;
  Ref<Text> Text_MaxHp, Text_SecondAttack, Text_Technique, Text_SecondCityAttack, Text_Defence;
  Ref<Text> Text_MaxHpAdd, Text_SecondAttackAdd, Text_TechniqueAdd, Text_SecondCityAttackAdd, Text_DefenceAdd;
  Ref<Object> Rect_ResourceGroup;
  Ref<GameButton> OkButton, Button_Back;

  int32_t GetLevelupResourceValue(int32_t levels) const;
  void OnClickLevelupButton();
  void OnClickBack() { CloseThis(); }
  void OnClickShowMes();

  void Open() override;

protected:
  void Close() override;

private:
  struct StatWidgets {
    const char* name;
    Ref<Image> image;
    Ref<Text> value, gain;
  };
  std::array<StatWidgets, 5> stats() const;

  void show();
  void SetHeroInfo();
  void setResource();
  int32_t levelCap() const;
  void handleOnUpGrade(const int32_t& answer);
  void handleOnCloseUIAfter(std::string uiID);

  std::shared_ptr<HeroData> hero_;
  std::string costKind_;
  Ref<ItemBoxScript> costIcon_;
};

}  // namespace Ostra
