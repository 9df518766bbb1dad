#pragma once

#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/IconType.h"
#include "tables/TableHelper.h"
#include "ui/widgets/GameButton.h"

// Rows with the statistics of a player. Screens fill them by index. An index without a row is ignored.
namespace Ostra {

// An icon with a number. A tap opens the details.
class PlayerIconItem : public Component {
public:
  Ref<Image> Image_Icon;
  Ref<Text> Text_Num;
  Ref<GameButton> Image_Button;  // may be missing

  void SetInfo(IconType set, const std::string& icon, const std::string& num, const std::string& id);
  void RefreshNum(const std::string& num);  // formats whole numbers; shows any other text unchanged
  void ShowMes();

private:
  std::string listID_;
  ShowItemType iconType_ = ShowItemType::Token;
};

class PlayerTextItem : public Component {
public:
  Ref<Text> Text_Title, Text_Num;

  void SetInfo(const std::string& title, const std::string& num);
  void SetInfo(const std::string& num) { Text_Num->text = num; }
};

class PlayerAttackInfo : public Component {
public:
  std::vector<Ref<PlayerTextItem>> AttackTitleInfo;
  std::vector<Ref<Text>> InStarNum;

  void SetAttackTitle(int32_t index, const std::string& title, const std::string& num);
  void SetInStar(int32_t index, const std::string& num);
};

class PlayerDefenseInfo : public Component {
public:
  std::vector<Ref<PlayerTextItem>> DefenseTitleInfo;
  std::vector<Ref<Text>> InLevelNum;

  void SetDefenseTitle(int32_t index, const std::string& title, const std::string& num);
  void SetInLevel(int32_t index, const std::string& num);
};

class PlayerPlunderInfo : public Component {
public:
  std::vector<Ref<PlayerTextItem>> PlunderInfo;
  std::vector<Ref<PlayerIconItem>> PlunderAllRes, PlunderSingleRes;

  void SetPlunderInfo(int32_t index, const std::string& title, const std::string& num);
  void SetPlunderAllRes(
      int32_t index, IconType set, const std::string& icon, const std::string& num, const std::string& id);
  void SetPlunderSingleRes(
      int32_t index, IconType set, const std::string& icon, const std::string& num, const std::string& id);
};

}  // namespace Ostra
