#pragma once

#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"

namespace Ostra {

class UTweenScale;
struct Feat_levelTableItem;
struct head_iconTableItem;
struct title_iconTableItem;

// The picture of a player at an official rank. It combines the body for the rank's title with the head that the player
// has chosen.
class FeatImageItem : public Component {
public:
  Ref<RawImage> Image_Body, Image_Head, Image_Hair;
  Ref<Object> Go_Name, Go_Now;
  Ref<Text> Text_FeatName;
  std::vector<Ref<UTweenScale>> TweenScale;

  const Feat_levelTableItem* FeatTabItem = nullptr;
  const title_iconTableItem* TitleTabItem = nullptr;
  const head_iconTableItem* HeadTabItem = nullptr;
  bool IsMySelf = false;  // true: the picture shows the player, and UpdateHead updates the picture

  // `isShowName` and `isShowNow` have no effect: the screen shows the name and the mark of the current rank. If a table
  // has no row for `titleID` or `headID`, the first title or head is shown.
  void InitFeatImage(const Feat_levelTableItem& featTab, const head_iconTableItem& headTab, bool isShowName,
      bool isShowNow, bool isMySelf);
  void InitFeatImage(const title_iconTableItem& titleTab, const head_iconTableItem& headTab, bool isShowName,
      bool isShowNow, bool isMySelf, bool isGray);
  void InitFeatImage(const std::string& titleID, const std::string& headID, bool isShowName = false,
      bool isShowNow = false, bool isMySelf = false, bool isGray = false);
  // Shows the picture of a new player during the choice of a name. The player has no rank yet.
  void SetNameInitFeatImage(const std::string& headID, bool isShowName, bool isShowNow, bool isMySelf, bool isGray);

  void SetScale(float scale);  // animates the scale to this value
  void UpdateHead();

  void onStart() override;
  void onDestroyed() override;

private:
  void showPictures();
};

}  // namespace Ostra
