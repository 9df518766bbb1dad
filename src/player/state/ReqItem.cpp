#include "state/ReqItem.h"

#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "core/GameColors.h"
#include "objects/RectTransform.h"
#include "state/EquipmentModel.h"
#include "tables/CareerTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

namespace {

// Hides the image if the set has no such icon.
void show(Ref<Image> image, IconType set, const std::string& name) {
  image->sprite = name.empty() ? nullptr : AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(set, name);
  image->object().setActive(image->sprite != nullptr);
}

template <class T>
void setPosition(Ref<T> part, vec3 position) {
  part->object().template component<RectTransform>()->setAnchoredPosition(position);
  vec3 local = part->transform().localPosition();
  local.z = position.z;
  part->transform().setLocalPosition(local);
}

}  // namespace

void ReqItem::InitInfo(
    const std::string& group, const std::string& codename, int32_t num, bool showsName, bool isEnough, int32_t level) {
  showFilled(true);
  baseData_.emplace(group, codename, num);
  showQuality();
  showCareer();
  showNum(isEnough);
  showLevel(level);
  showName(baseData_->NameID, showsName);
  constexpr float kBelowLevel = 8;
  if (showsName && group == "Uni") setNamePositions(kBelowLevel);
}
void ReqItem::InitInfo(const ReqOneInfo& info, bool showsName) {
  InitInfo(info.sGroupType, info.sType, info.nNum, showsName, true, 1);
}
void ReqItem::InitInfo(const QDNWDef::DefReq& req, bool showsName) {
  InitInfo(req.type, req.codename, req.num, showsName, true, 1);
}

void ReqItem::InitEmptyInfo(const std::string& group, const std::string& codename, int32_t num, bool showsName) {
  showFilled(false);
  Image_WenHao->object().setActive(group.empty());
  Image_EmptyIcon->object().setActive(false);
  if (group.empty()) return showName(codename, true);
  baseData_.emplace(group, codename, num);
  show(Image_EmptyIcon, baseData_->IconType, baseData_->Icon);
  showName(baseData_->NameID, showsName);
}
void ReqItem::InitEmptyInfo(const ReqOneInfo& info, bool showsName) {
  InitEmptyInfo(info.sGroupType, info.sType, info.nNum, showsName);
}

void ReqItem::showFilled(bool isFilled) {
  if (Icon) Icon->setActive(isFilled);
  if (Empty) Empty->setActive(!isFilled);
}

void ReqItem::showQuality() {
  const ReqBaseData& data = *baseData_;
  show(Image_IconBottom, IconType::Quality, TableHelper::GetQualityBottomSpriteNameById(data.Quality));
  show(Image_Icon, data.IconType, data.Icon);
  show(Image_IconTop, IconType::Quality, TableHelper::GetFrameSpriteByQualityAndType(data.Quality, data.GroupType));
}

void ReqItem::showCareer() {
  std::string badge;
  if (const auto equipment =
          baseData_->GroupType == "Equ" ? ExcelData::GetEquipmentTableItem(baseData_->ResType) : nullptr)
    badge = EquipmentType::GetEquipmentTypeIcon(equipment->EquipmentType);
  else if (baseData_->GroupType == "Her" || baseData_->GroupType == "Uni")
    if (const auto career = ExcelData::GetCareerTableItem(std::to_string(baseData_->Career)))
      badge = career->Hero_Full_Career_Icon;
  show(Image_Career, IconType::Career, badge);
}

void ReqItem::showNum(bool isEnough) {
  const int32_t num = baseData_->Num;
  Text_Num->color = isEnough ? *GameUtility::ColorWhite : *GameUtility::ColorRed;
  if (!isEnough)
    Text_Num->text = std::to_string(num);
  else
    Text_Num->text = num > 0 ? fmt::format("x{}", num) : num < 0 ? "? " : "";
}

void ReqItem::showLevel(int32_t level) {
  const bool isSoldier = baseData_->GroupType == "Uni";
  show(Image_LvBG, IconType::Quality, isSoldier ? fmt::format("heroquality_level_{}", baseData_->Quality) : "");
  Text_LvNum->text = fmt::format("Lv{}", level);
}

void ReqItem::showName(const std::string& textId, bool isShown) {
  for (const Ref<Text>& name : {Text_Name, Text_EmptyName}) {
    if (!name) continue;
    name->object().setActive(isShown);
    if (isShown) name->text = LanguageManager::GetLanguageText(textId);
  }
  if (isShown) setNamePositions();
}

void ReqItem::setNamePositions(float below) {
  for (const Ref<Text>& name : {Text_Name, Text_EmptyName}) {
    if (!name) continue;
    name->fontSize = static_cast<float>(namefont_);
    setPosition(name, {0, namePosY_ - below, 0});
  }
}

void ReqItem::SetNameActive() { Text_Name->object().setActive(false); }
void ReqItem::SetNameSacleInfo(int32_t fontSize, float position) {
  namefont_ = fontSize;
  namePosY_ = position;
  setNamePositions();
}
void ReqItem::SetNameRect(float width, float height) {
  Text_Name->object().component<RectTransform>()->setSizeDelta({width, height});
}
void ReqItem::SetTextNumSacleInfo(int32_t fontSize, float x, float y, float z) {
  Text_Num->fontSize = static_cast<float>(fontSize);
  setPosition(Text_Num, {x, y, z});
}
void ReqItem::SetScaleInfo(float scale) {
  transform().setLocalScale(vec3(scale));
  if (const auto rect = object().component<RectTransform>()) rect->setSizeDelta(vec2(preWidth, preHeight) * scale);
}
void ReqItem::Setinfo() {
  if (baseData_) screens().ShowParticulars(baseData_->ParticularsType, baseData_->ListID, -1);
}

const MemberTable<ReqItem> kReqItem = Members<&ReqItem::Icon, &ReqItem::Empty, &ReqItem::Image_IconBottom,
    &ReqItem::Image_Icon, &ReqItem::Image_IconTop, &ReqItem::Image_Career, &ReqItem::Image_LvBG, &ReqItem::Image_WenHao,
    &ReqItem::Image_EmptyIcon, &ReqItem::Text_Num, &ReqItem::Text_Name, &ReqItem::Text_LvNum, &ReqItem::Text_EmptyName,
    &ReqItem::preWidth, &ReqItem::preHeight, &ReqItem::SetNameActive, &ReqItem::SetScaleInfo,
    &ReqItem::SetNameSacleInfo, &ReqItem::SetNameRect, &ReqItem::SetTextNumSacleInfo, &ReqItem::Setinfo,
    taking<const std::string&, const std::string&, int32_t, bool, bool, int32_t>(&ReqItem::InitInfo),
    taking<const ReqOneInfo&, bool>(&ReqItem::InitInfo), taking<const QDNWDef::DefReq&, bool>(&ReqItem::InitInfo),
    taking<const std::string&, const std::string&, int32_t, bool>(&ReqItem::InitEmptyInfo),
    taking<const ReqOneInfo&, bool>(&ReqItem::InitEmptyInfo)>{};

}  // namespace Ostra
