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

// A player's figure as it looks at a rank of the feats: the body of the rank's title, with the head that he has chosen.
class FeatImageItem : public Component {
public:
  Ref<RawImage> Image_Body, Image_Head, Image_Hair;
  Ref<Object> Go_Name, Go_Now;
  Ref<Text> Text_FeatName;
  std::vector<Ref<UTweenScale>> TweenScale;

  const Feat_levelTableItem* FeatTabItem = nullptr;
  const title_iconTableItem* TitleTabItem = nullptr;
  const head_iconTableItem* HeadTabItem = nullptr;
  bool IsMySelf = false;  // it follows the player's own head and title

  // Whether the name and the mark of the present rank show is left to the screen, whatever is said here. Texts that the
  // tables don't know stand for the first title and head.
  void InitFeatImage(const Feat_levelTableItem& featTab, const head_iconTableItem& headTab, bool isShowName,
      bool isShowNow, bool isMySelf);
  void InitFeatImage(const title_iconTableItem& titleTab, const head_iconTableItem& headTab, bool isShowName,
      bool isShowNow, bool isMySelf, bool isGray);
  void InitFeatImage(const std::string& titleID, const std::string& headID, bool isShowName, bool isShowNow,
      bool isMySelf, bool isGray);
  // Of who has no rank yet, and chooses his name.
  void SetNameInitFeatImage(const std::string& headID, bool isShowName, bool isShowNow, bool isMySelf, bool isGray);

  void SetScale(float scale);  // grows or shrinks to that
  void UpdateHead();

  void onStart() override;
  void onDestroyed() override;

private:
  void showPictures();
};

}  // namespace Ostra
