#include "widgets/ItemBoxScript.h"

#include "assets/AssetItemManagers.h"
#include "buildings/CityScreenParams.h"
#include "core/LogConsole.h"
#include "core/PersistentRoot.h"
#include "core/WEFTHelper.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierModel.h"
#include "state/EquipmentModel.h"
#include "state/ItemBase.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr const char* kTemplate = "ItemBox";
constexpr vec3 kNameWithoutStars{0, -20, 0}, kNameBelowStars{0, -25, 0};

template <class T>
void showWhen(Ref<T> part, bool isShown) {
  part->object().setActive(isShown);
}

void setText(Ref<Text> label, const std::optional<ItemBoxTextParam>& text) {
  showWhen(label, text.has_value());
  if (!text) return;
  label->text = text->Text.value_or("");
  label->color = text->Color;
}

void restyle(Ref<Text> label, const std::optional<ItemBoxTextParam>& text) {
  if (!text) return;
  if (text->Text) label->text = *text->Text;
  if (text->ChangeColor) label->color = text->Color;
  if (text->Size != -1) label->fontSize = static_cast<float>(text->Size);
}

// Boxes that are created in advance, one per second, so that a list with many boxes opens without a delay.
struct ItemBoxPool {
  static constexpr size_t kMaxBoxes = 100;

  std::vector<Ref<ItemBoxScript>> boxes;
  Ref<Object> root;  // the hidden parent of the unused boxes; kept across scenes
  RoutineHandle filling;
  bool isListening = false;

  Ref<ItemBoxScript> take(Ref<Object> parent);
  Routine fill(std::shared_ptr<Template> original);
  void end();
  static void handleOnRemoveAseetItem(AssetType kind, const std::string& name);
};
ItemBoxPool& boxPool() { return service<ItemBoxPool>(); }

Ref<ItemBoxScript> ItemBoxPool::take(Ref<Object> parent) {
  while (!boxes.empty()) {
    const Ref<ItemBoxScript> box = boxes.back();
    boxes.pop_back();
    if (!box) continue;
    box->object().setParent(parent, Object::Keep::LocalPlace);
    if (parent) WEFTHelper::SetLayer(box->object(), parent->layer);  // otherwise the interface doesn't draw it
    return box;
  }
  auto& templates = AssetItemManager_GameUI::Instance();
  const std::shared_ptr<Template> original = templates.GetAssetItem(kTemplate);
  if (!original) return {};
  if (!isListening) templates.OnRemoveAseetItem += &ItemBoxPool::handleOnRemoveAseetItem;
  isListening = true;
  if (!filling) filling = GameObject_DonotDestroyOnLoadScript::Instance().start(fill(original));
  return WEFTHelper::AddChild<ItemBoxScript>(parent, original);
}

Routine ItemBoxPool::fill(std::shared_ptr<Template> original) {
  if (!root) {
    root = makeObject("itemBoxPool");
    root->transform.setLocalPosition({0, 3000, 0});
    root->setActive(false);
    keepAcrossScenes(*root);
  }
  while (boxes.size() < kMaxBoxes) {
    co_await seconds(1);
    boxes.push_back(WEFTHelper::AddChild<ItemBoxScript>(root, original));
  }
}

void ItemBoxPool::end() {
  AssetItemManager_GameUI::Instance().OnRemoveAseetItem.remove(&ItemBoxPool::handleOnRemoveAseetItem);
  isListening = false;
  filling.stop();
  for (const Ref<ItemBoxScript>& box : std::exchange(boxes, {}))
    if (box) destroy(Ref<Object>(box->object()));
}

void ItemBoxPool::handleOnRemoveAseetItem(AssetType kind, const std::string& name) {
  if (kind == AssetType::GameUI && name == kTemplate) boxPool().end();
}

// Opens a dialog of the script module. If the module doesn't have it, nothing happens.
void openDialog(const std::string& dialog, ValueList parameters) {
  if (UIIDAttributeManager::Instance().IsDeclared(dialog)) screens().Show(dialog, std::move(parameters));
}

}  // namespace

Ref<ItemBoxScript> ItemBoxScript::GetItemBox(Ref<Object> parent) { return boxPool().take(parent); }

void ItemBoxScript::onCreated() { Button->onEnableClick += {this, &ItemBoxScript::handleOnEnableClick}; }

void ItemBoxScript::handleOnEnableClick() {
  if (OnClickItem) return EventHelper::Do(OnClickItem, Ref<ItemBoxScript>(this));
  ShowDetails(ItemType(), RefListID(), -1);
}

void ItemBoxScript::ShowDetails(ShowItemType kind, const std::string& listID, int32_t showType) {
  constexpr int32_t kToLookAt = 2;
  switch (kind) {
    case ShowItemType::Hero: {
      const auto param = std::make_shared<HotScript::UI::Param::Dialog_HeroDetailInfoUIParam>();
      param->HeroData = HeroDataHelper::NewHeroData(0, listID, 1);
      param->isNotMyData = true;
      return openDialog("Dialog_HeroDetailInfoUI", {param});
    }
    case ShowItemType::Soldier: {
      const auto soldier = std::make_shared<SoldierModel>(listID);
      return openDialog(
          "Dialog_SoldierInfoUI", {kToLookAt, soldier, ValueList{soldier}, 0, nullptr, nullptr, true, false});
    }
    case ShowItemType::Equipment: {
      const auto equipment = EquipmentModel::Preview(listID);
      return openDialog(
          "Dialog_EquipmentInfoUI", {kToLookAt, equipment, ValueList{equipment}, 0, nullptr, nullptr, true});
    }
    case ShowItemType::None:
    case ShowItemType::Spoll:
      EditorLog::Log("未处理的类型");
      kind = ShowItemType::Item;
      [[fallthrough]];
    default: openDialog("Dialog_ItemParticulars", {kind, listID, showType});
  }
}

void ItemBoxScript::setFixedSprites() {
  if (init_) return;
  init_ = true;
  Image_MiddleTextBackground->component<Image>()->sprite = iconOf(IconType::Quality, "bg_daiming");
  Image_Select->sprite = iconOf(IconType::Quality, "Frame_Select");
  Image_Add->sprite = iconOf(IconType::TipsIcon, "AddSign");
  Image_HeroInBattle->sprite = iconOf(IconType::TipsIcon, "InBattleSign");
  Image_LuckSign->sprite = iconOf(IconType::TipsIcon, "LuckSign");
  for (size_t i = 0; i < Image_Stars.size(); ++i)
    Image_Stars[i]->sprite = iconOf(IconType::Quality, i < 5 ? "icon_xing_silver" : "icon_xing_gold");
  for (const Ref<Image>& mark : Image_TupoLevel) mark->sprite = iconOf(IconType::Quality, "icon_xing_red");
}

void ItemBoxScript::SetItemBoxView(const View& view) {
  if (!view) return;
  setFixedSprites();
  const std::pair<Ref<Image>, const std::optional<ItemBoxImageParam>&> layers[] = {{Image_1, view->Image_1},
      {Image_2, view->Image_2}, {Image_3, view->Image_3}, {Image_4, view->Image_4}, {Image_5, view->Image_5}};
  for (const auto& [image, param] : layers) SetImage(image, param, true);
  SetImage(Image_LeftBottom, view->Image_LeftBottom, false);
  SetImage(Image_LeftUp, view->Image_LeftUp, false);
  SetImage(Image_StarBackground, view->Image_StarBackground, false);
  SetImage(Image_Attr, view->Image_Attr, false);
  if (view->showAddType) setAddType(*view->showAddType);
  setStar(view->StarNum);
  setTupoLevel(view->TupoLevel);
  setText(Text_LeftUp, view->Text_LeftUp);
  setText(Text_RightBottom, view->Text_RightBottom);
  setText(Text_Bottom, view->Text_Bottom);
  setText(Text_Attr, view->Text_Attr);
  setMiddleText(view->MiddleText);
  SetLineupOrLuck(view->ShowLineUpOrLuckType);
  boxData_ = view->BoxData;
}

void ItemBoxScript::SetImage(Ref<Image> image, const std::optional<ItemBoxImageParam>& param, bool isSetRectTransform) {
  showWhen(image, param.has_value());
  if (!param) return;
  image->sprite = iconOf(param->IconType, param->IconName);
  if (isSetRectTransform)
    setRectTransform(RectTransform::of(image->object()), param->RectTransform.value_or(ItemBoxRectTransform()));
  image->raycastTarget = param->IsButton;
}

void ItemBoxScript::setRectTransform(RectTransform& rect, const ItemBoxRectTransform& param) {
  rect.setAnchoredPosition3D(param.AnchoredPosition3D);
  rect.setSizeDelta(param.SizeDelta);
  rect.setAnchorMax(param.AnchorMax);
  rect.setAnchorMin(param.AnchorMin);
  rect.setPivot(param.Pivot);
  rect.transform().setLocalScale(param.LocalScale);
}

void ItemBoxScript::setRightBottomText(const std::optional<ItemBoxTextParam>& text) { restyle(Text_RightBottom, text); }
void ItemBoxScript::setBottomText(const std::optional<ItemBoxTextParam>& text) { restyle(Text_Bottom, text); }

void ItemBoxScript::setStar(int8_t starNum) {
  showWhen(Image_StarBackground, starNum > 0);
  Text_BottomPos->setAnchoredPosition3D(starNum > 0 ? kNameBelowStars : kNameWithoutStars);
  for (size_t i = 0; i < Image_Stars.size(); ++i) showWhen(Image_Stars[i], std::cmp_less(i, starNum));
}

void ItemBoxScript::setTupoLevel(int8_t level) {
  for (size_t i = 0; i < Image_TupoLevel.size(); ++i) showWhen(Image_TupoLevel[i], std::cmp_less(i, level));
}

void ItemBoxScript::setMiddleText(const std::optional<ItemBoxTextParam>& text) {
  Image_MiddleTextBackground->setActive(text.has_value());
  if (!text) return;
  Text_Middle->text = text->Text.value_or("");
  Text_Middle->color = text->Color;
}

void ItemBoxScript::setAddType(const ItemBoxAddShowType& type) {
  Image_AddBG->setActive(type.itemBoxNumShowType == NumShow::ShowHasNumAndNeedNum && type.num < type.needNum);
}

void ItemBoxScript::SetLineupOrLuck(HeroFateHelper::HeroLineOrFateType type) {
  showWhen(Image_HeroInBattle, type == HeroFateHelper::HeroLineOrFateType::Line);
  showWhen(Image_LuckSign, type == HeroFateHelper::HeroLineOrFateType::Fate);
}

const EnumTable<ItemBoxNumShowType> kItemBoxNumShowType = Members<ItemBoxNumShowType::Hide,
    ItemBoxNumShowType::ShowHasNum, ItemBoxNumShowType::ShowHasNumColor, ItemBoxNumShowType::ShowHasNumAndNeedNum>{};

namespace {

// Returns the object as a T. Null: it is neither a T nor of a class that is derived from T.
template <class T>
std::shared_ptr<T> as(const Value& thing) {
  std::shared_ptr<T> found;
  if (thing.is<std::shared_ptr<T>>() || partOf(thing, typeOf<T>()))
    TypeConverter<std::shared_ptr<T>>::fromValue(thing, found);
  return found;
}

// Shows the object with its name. Items and entries of costs also show their number.
void show(ItemBoxScript& box, const Value& thing) {
  if (const auto hero = as<HeroData>(thing)) return box.SetData(hero);
  if (const auto soldier = as<SoldierModel>(thing)) return box.SetData(soldier);
  if (const auto gear = as<EquipmentModel>(thing)) return box.SetData(gear);
  if (const auto item = as<ItemBase>(thing)) return box.SetData(item, ItemBoxNumShowType::ShowHasNum, true);
  if (const auto line = as<ReqBaseData>(thing)) return box.SetData(*line);
  if (const auto line = as<ReqOneInfo>(thing)) return box.SetData(*line);
  QDNWDef::DefReq line;
  TypeConverter<QDNWDef::DefReq>::fromValue(thing, line);
  box.SetData(line);
}

}  // namespace

const MemberTable<ItemBoxScript> ItemBoxScript::kMembers = {
    Members<&ItemBoxScript::Button, &ItemBoxScript::Image_1, &ItemBoxScript::Image_2, &ItemBoxScript::Image_3,
        &ItemBoxScript::Image_4, &ItemBoxScript::Image_5, &ItemBoxScript::Image_AddBG, &ItemBoxScript::Image_Add,
        &ItemBoxScript::Image_LeftBottom, &ItemBoxScript::Image_LeftUp, &ItemBoxScript::Image_Select,
        &ItemBoxScript::Image_MiddleTextBackground, &ItemBoxScript::Image_StarBackground, &ItemBoxScript::Image_Attr,
        &ItemBoxScript::Image_Stars, &ItemBoxScript::Image_TupoLevel, &ItemBoxScript::Text_Middle,
        &ItemBoxScript::Text_LeftUp, &ItemBoxScript::Text_RightBottom, &ItemBoxScript::Text_Bottom,
        &ItemBoxScript::Text_Attr, &ItemBoxScript::Text_BottomPos, &ItemBoxScript::Image_HeroInBattle,
        &ItemBoxScript::Image_LuckSign, &ItemBoxScript::OnClickItem, &ItemBoxScript::GetItemBox>{},
    {"Show", &show},  // receives a hero, a soldier, equipment, an item or a line of a cost
    {"SetData", static_cast<void (ItemBoxScript::*)(const std::string&, const std::string&, int32_t, bool, NumShow,
                    int32_t, int32_t, bool)>(&ItemBoxScript::SetData)},
    Members<taking<const QDNWDef::DefReq&, bool, NumShow, bool>(&ItemBoxScript::SetData),
        &ItemBoxScript::setRightBottomText, &ItemBoxScript::setRightBottomTextFontSize, &ItemBoxScript::setBottomText,
        &ItemBoxScript::SetSelect, &ItemBoxScript::SetActionEnable, &ItemBoxScript::SetNameRect,
        &ItemBoxScript::SetBottomState, &ItemBoxScript::SetTopState, &ItemBoxScript::SetScale, &ItemBoxScript::ItemType,
        &ItemBoxScript::RefListID, taking<>(&ItemBoxScript::RefObj), taking<Value>(&ItemBoxScript::RefObj)>{},
    // For views that SetData doesn't offer: box:SetItemBoxView(native.ItemBoxScript.ToPstParam(...)).
    {"SetItemBoxView", &ItemBoxScript::SetItemBoxView},
    Members<&ItemBoxScript::ToItemParam, &ItemBoxScript::ToHeroParam, &ItemBoxScript::ToUnitParam,
        &ItemBoxScript::ToEquipParam, &ItemBoxScript::ToArmParam, &ItemBoxScript::ToPstParam>{},
    Members<taking<const NotNull<ItemBase>&, NumShow, bool>(&ItemBoxScript::SetData),
        taking<const ReqBaseData&, bool, NumShow, int32_t, int32_t, bool>(&ItemBoxScript::SetData),
        taking<const ReqOneInfo&, bool, NumShow, bool>(&ItemBoxScript::SetData),
        taking<const std::string&, ShowItemType, int32_t, int32_t, bool, NumShow, int32_t, bool>(
            &ItemBoxScript::SetData),
        taking<int32_t, const NotNull<SoldierModel>&, bool, bool, bool, int32_t, int32_t, NumShow>(
            &ItemBoxScript::SetData),
        taking<const NotNull<HeroData>&, int32_t, int32_t, int32_t, bool, bool, bool, bool>(&ItemBoxScript::SetData),
        taking<const NotNull<SoldierModel>&, bool, bool, bool, int32_t, int32_t, NumShow>(&ItemBoxScript::SetData),
        taking<const NotNull<EquipmentModel>&, int32_t, bool, bool, bool, int32_t>(&ItemBoxScript::SetData)>{},
};

}  // namespace Ostra
