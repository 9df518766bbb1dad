#pragma once

#include <optional>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"

namespace Ostra {

// The icon of an entry in a cost or reward. No screen of the client uses it; it is offered to scripts.
class ReqItem : public Component {
public:
  // Set by the template. Icon, Empty and Text_EmptyName are optional.
  Ref<Object> Icon, Empty;
  Ref<Image> Image_IconBottom, Image_Icon, Image_IconTop, Image_Career, Image_LvBG, Image_WenHao, Image_EmptyIcon;
  Ref<Text> Text_Num, Text_Name, Text_LvNum, Text_EmptyName;
  float preWidth = 100, preHeight = 115;  // size at scale 1

  void InitInfo(
      const std::string& group, const std::string& codename, int32_t num, bool showName, bool isEnough, int32_t level);
  void InitInfo(const ReqOneInfo& info, bool showName);
  void InitInfo(const QDNWDef::DefReq& req, bool showName);
  // Shows an empty slot for an item of this kind. If `group` is empty, shows a question mark, and `codename` is the id
  // of the text for it.
  void InitEmptyInfo(const std::string& group, const std::string& codename, int32_t num, bool showName);
  void InitEmptyInfo(const ReqOneInfo& info, bool showName);

  const std::optional<ReqBaseData>& baseData() const { return baseData_; }  // the displayed entry

  void SetNameActive();  // hides the name
  void SetScaleInfo(float scale);
  void SetNameSacleInfo(int32_t fontSize, float position);
  void SetNameRect(float width, float height);
  void SetTextNumSacleInfo(int32_t fontSize, float x, float y, float z);
  void Setinfo();  // opens the details

private:
  void showFilled(bool isFilled);
  void showQuality();
  void showCareer();
  void showNum(bool isEnough);
  void showLevel(int32_t level);
  void showName(const std::string& textId, bool isShown);
  void setNamePositions(float below = 0);

  std::optional<ReqBaseData> baseData_;
  int32_t namefont_ = 20;
  float namePosY_ = -18;
};

}  // namespace Ostra
