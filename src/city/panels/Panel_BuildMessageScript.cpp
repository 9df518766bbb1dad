#include "panels/Panel_BuildMessageScript.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "core/Session.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPanel_Shop.h"
#include "panels/BuildingUIBottomButtonIManager.h"
#include "rules/Buildings.h"
#include "rules/Prices.h"
#include "scenes/GameSceneManager.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "state/ReqsData.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/BuildUIButtonTableItem.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"
#include "world/Log.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

constexpr const char* kShop = "Panel_Shop";

bool isLineupScene() {
  const GameSceneType scene = KvLib::GameSceneManager::Instance().CurSceneType();
  return scene == GameSceneType::Arena || scene == GameSceneType::PerformingScene;
}

// `lift` is the height of the menu above the building. `buttons` is the height of the buttons relative to the menu.
// When the camera is farthest away, `perZoom` and `buttonsPerZoom` are added.
struct MenuHeights {
  float lift, perZoom, buttons, buttonsPerZoom;
};
MenuHeights menuHeightsOf(const std::string& tid) {
  if (tid == BuildTID::ShenJiang) return {isLineupScene() ? 166.0f : 116.0f, -56, -243, 53};
  if (tid == BuildTID::GATEWALL) return {154, -94, -280, 90};
  return {190, -130, -280, 90};
}

Panel_BuildMessageScript::ButtonInfo makeButton(const std::string& key, const std::string& look) {
  return {key, "icon_" + look, "name_button_" + look};
}

}  // namespace

void Panel_BuildMessageScript::onCreated() {
  BuildingMenu::onCreated();
  object().walk([this](const Object& each) {
    if (const Ref<GameButton> button = each.component<GameButton>())
      button->onEnableClick +=
          [this, sender = Ref<Object>(const_cast<Object&>(each))] { OnUIEvent_BuildUIClick(sender); };
    return true;
  });
}

// The menu is hidden until a building is selected.
void Panel_BuildMessageScript::init() {
  initFinished();
  SetActive(false);
}

// --- Position.

void Panel_BuildMessageScript::SetFollowBuilding(Ref<BuildingInfo> building) {
  const vec2 size(building->gridW, building->gridH);
  SetFollowTransform(&building->object(), {size.x * 0.5f, 0, size.y * 0.5f});
}

void Panel_BuildMessageScript::SetFollowTransform(Ref<Object> owner, vec3 offset) {
  ownerTransform_ = owner;
  offset_ = offset;
}

void Panel_BuildMessageScript::UpdatePos() {
  const Ref<CameraMove> camera = CameraMove::Instance();
  const Ref<Object> above = object().parent();
  const RectTransform* const parent = above ? above->component<RectTransform>().get() : nullptr;
  if (!ownerTransform_ || !camera || !camera->GetCamera() || !parent) return;

  const float zoom = camera->GetCameraDistanceZoo();
  const float scale = isLineupScene() ? 0.9f : MAX_UI_SCALE - zoom * (MAX_UI_SCALE - MIN_UI_SCALE);
  // The z scale must not be 0. Otherwise the matrix couldn't be inverted, and screen points couldn't be converted.
  transform().setLocalScale({scale, scale, 1});
  BottomButtonGroup->setActive(bool(building_info));

  const vec3 followed = ownerTransform_->transform.position() + offset_;
  const auto middle =
      parent->localPoint(vec2(camera->GetCamera()->worldToScreen(followed)), screens().UICamera().get());
  if (!middle) return;
  const MenuHeights heights = menuHeightsOf(building_info ? building_info->GetTID() : std::string());
  // Above 1 on narrow screens, where the city appears larger. Like the city, it no longer grows below kNarrowestView.
  const AspectRatioInfo& ui = screens().UIAspectRatioInfo;
  const float stretch = ui.NowResolution.y / ui.StandardResolution.y;
  const float lift = heights.lift + heights.perZoom * zoom, buttons = heights.buttons + heights.buttonsPerZoom * zoom;
  transform().setLocalPosition({*middle + vec2(0, lift * stretch), 0});
  BottomButtonGroup->transform.setLocalPosition({0, buttons * stretch, 0});
}

// --- Content.

void Panel_BuildMessageScript::SetCreateMode(bool value, Ref<BuildingInfo> info) {
  CreateGroup->setActive(true);
  EditGroup->setActive(false);
  building_info = info;
  SetActive(value);
}

void Panel_BuildMessageScript::SetEditMode(bool value, const std::string& name, int32_t level, Ref<BuildingInfo> info) {
  SetActive(value);
  CreateGroup->setActive(false);
  EditGroup->setActive(true);
  Text_Name->text = name;
  Text_Lv->text = fmt::format("Lv{}", level);
  Text_Lv->object().setActive(
      !info || info->data->BuildingType == BuildingDataType::Normal);  // other types of buildings have only one level
  building_info = info;
  SetBottomButton();
}

void Panel_BuildMessageScript::ButtonDisable(bool isTrue, const std::string& name) {
  if (const Ref<Object> button = CreateGroup->child(name)) button->component<GameButton>()->SetButtonEnable(isTrue);
}

std::vector<Panel_BuildMessageScript::ButtonInfo> Panel_BuildMessageScript::ReorganizeButtonInfo(
    const BuildingInfo& building) {
  BuildingData& record = *building.data;
  if (KvLib::GameSceneManager::Instance().CurSceneType() == GameSceneType::EditScene)
    return {makeButton("shouhui", "shouhui")};

  const bool isKnown = ExcelData::HasBuildUIButtonListID(record.tid);
  const size_t levels = TableHelper::GetBuildListByCodeName(record.CodeName).size();
  // Obstacles and decorations have buttons, although they have no levels.
  if (!isKnown || (levels == 0 && record.BuildingType == BuildingDataType::Normal)) return {};
  const BuildUIButtonTableItem& row = *ExcelData::GetBuildUIButtonTableItem(record.tid);
  std::vector<ButtonInfo> buttons;
  for (int32_t i = 0; i < row.ButtonCount; ++i)
    if (BuildingUIBottomButtonIManager::IsThere(std::string(row.GetButtonNameByIndex(i))))
      buttons.push_back({std::string(row.GetButtonNameByIndex(i)), std::string(row.GetButtonIconByIndex(i)),
          std::string(row.GetButtonNameTextIDByIndex(i))});
  const auto remove = [&](std::initializer_list<std::string_view> names) {
    std::erase_if(buttons, [&](const ButtonInfo& button) { return std::ranges::count(names, button.Name) > 0; });
  };

  if (!PlayerInfo::Instance().IsMyCity()) {
    std::erase_if(buttons, [](const ButtonInfo& button) { return button.Name != "xiangqing"; });
    return buttons;
  }
  const bool isRepaired = record.tid == BuildTID::GATE && record.IsRepair();
  if (building.IsBuilding())
    remove({"shengji", "fangyutisheng", "shouqujinbi", "shouquxiaomai", "jiasushengchan", "jiasuxiufu", "zhizao",
        "gaizao"});
  if ((record.level == static_cast<int32_t>(levels) && levels != 1) || isRepaired) remove({"shengji"});
  if (record.tid == BuildTID::Work) {
    if (!PlayerInfo::Instance().PlayersWorks.empty()) remove({"shengji"});
    if (!UnlockFunctionHelper::IsUnlock("Build_Ronglu")) remove({"ronglu"});
  }
  if (building.IsBuilding()) {
    const std::chrono::duration<double> left = record.GetLeftBuildTime(session().serverNow());
    const bool costs =
        record.CodeName == "Gate" || rules::gemsToFinish(record.CodeName, left.count(), ExcelData::GetglobalsDic()) > 0;
    const std::string key = costs ? "jiasujianzao" : "freejiasujianzao";
    buttons.push_back(makeButton(key, key));
  }
  if (isRepaired) buttons.push_back(makeButton("jiasuxiufu", "xiufu"));
  return buttons;
}

// Shows the buttons in one centred row and hides the unused ones. The stage editor has no buttons.
void Panel_BuildMessageScript::SetBottomButton() {
  const std::vector<Ref<Object>> places = BottomButtonGroup->children();
  for (const Ref<Object>& place : places) place->setActive(false);
  if (!building_info || GameConfigManager::IsGameEditor()) return;
  const BuildingData& record = *building_info->data;
  std::vector<ButtonInfo> buttons = ReorganizeButtonInfo(*building_info);
  if (buttons.empty()) return Log::error("InitBuildingUIButton  is null .  {}", record.tid);
  if (record.BuildingType == BuildingDataType::Obstacles) {
    const obstaclesTableItem* const obstacle = ExcelData::GetobstaclesTableItem(record.ListID);
    if (obstacle && !UnlockFunctionHelper::IsUnlock(rules::functionOf(*obstacle))) return;
  }
  const bool isMine = PlayerInfo::Instance().IsMyCity();
  if (!isMine && record.AssocHeroData) return;

  for (size_t i = 0; i < std::min(buttons.size(), places.size()); ++i) {
    const ButtonInfo& button = buttons[i];
    Object& place = *places[i];
    place.setActive(true);
    place.name = button.Name;
    place.component<Image>()->sprite = iconOf(IconType::BuildOperatButton, button.Icon);
    place.component<GameButton>()->ResetButton();
    place.child("Text")->component<Text>()->text = textOf(isMine ? button.NameID : button.Name);
    if (const Ref<UTweenScale> pop = place.component<UTweenScale>()) {
      pop->m_delay = static_cast<float>(i) * 0.1f + 0.2f;
      pop->Play();
    }
  }
}

// --- Taps.

void Panel_BuildMessageScript::OnUIEvent_BuildUIClick(Ref<Object> sender) {
  if (sender->name == OK) return confirm();
  if (sender->name == Cancel) return cancel();
  BuildingUIBottomButtonIManager::OnClickBuildingBottomButton(sender->name, building_info);
}

void Panel_BuildMessageScript::confirm() {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (!builder || !builder->GetSelectBuilding()) return;
  const std::shared_ptr<BuildingData> record = builder->GetSelectBuilding()->data;
  const auto& shop = HotScriptClassMapping::Panel_ShopScript;
  if (builder->ConfirmBuild() && shop && shop->IsPanelShopNull()) goOnShopping(*record);
}

void Panel_BuildMessageScript::cancel() {
  if (!BuildingBuilder::Instance()) return;
  BuildingBuilder::Instance()->CancelBuild();
  if (screens().IsShow(kShop)) HotScriptClassMapping::Panel_ShopScript->SetPanelShopActive(true);
}

// Called after a placement. If the player can place another hero, decoration or building of the same category, the
// script module may open the shop again.
void Panel_BuildMessageScript::goOnShopping(const BuildingData& placed) {
  const auto& shop = HotScriptClassMapping::Panel_ShopScript;
  const std::string category = placed.staticBuild ? std::string(placed.staticBuild->ShopCategory) : std::string();
  const bool isAltar = placed.tid == BuildTID::ShenJiang;
  const bool isDecoration = placed.BuildingType == BuildingDataType::Decorate;
  const bool goesOn = isAltar ? IsCanPutHero() : isDecoration ? IsCanPutDecorate() : IsCanPutBuildByCategory(category);
  if (!goesOn) return screens().Close(kShop);
  shop->SetPanelShopActive(true);
  const Ref<Object> items = shop->Content_Item();
  if (!items) return;  // the shop fills its list itself when it opens
  OstraUtil::ClearChildrenImmediate(items);
  if (isAltar) return shop->InitHeroList();
  if (isDecoration)
    shop->InitDecorateList();
  else
    shop->InitBuildingList(category);
}

// --- Limits.

bool Panel_BuildMessageScript::IsCanPutHero() { return CityPeople::IsCanPutHero(); }

bool Panel_BuildMessageScript::IsCanPutDecorate() {
  return std::ranges::any_of(ExcelData::GetdecoratesDic(), [](const decoratesTableItem& row) {
    return city().GetDecorateNumByNumType(std::string(row.ListID)) < row.MaxCount;
  });
}

bool Panel_BuildMessageScript::IsCanPutBuildByCategory(std::string_view category) {
  const townhall_levelsTableItem* const hall = GameUtility::townHallRow();
  const rules::PlayerProgress progress = GameUtility::playerProgress();
  return std::ranges::any_of(ExcelData::GetbuildingsDic(), [&](const buildingsTableItem& row) {
    const rules::MissingRequirements lacks = rules::missingRequirements(row, progress);
    return rules::isInShop(row) && row.ShopCategory == category && !lacks.hall && !lacks.stage &&
           city().GetBuildingNumByNumType(row.NumType) < rules::mostBuildings(hall, row.NumType) &&
           IsBuildResEnough(row);
  });
}

bool Panel_BuildMessageScript::IsBuildResEnough(const buildingsTableItem& row) {
  const std::vector<ReqBaseData> price = ReqsData(std::string(row.BuildCostReq)).Items();
  const auto isHeld = [](const ReqBaseData& each) {
    return each.GroupType != "Ite" || Holdings::HasNum(ShowItemType::Item, each.ResType) >= each.Num;
  };
  return price.empty() ||
         (player().GetTok(price.front().ResType) >= price.front().Num && std::ranges::all_of(price, isHeld));
}

const MemberTable<Panel_BuildMessageScript, KvLib::BaseWidget> kPanel_BuildMessageScript =
    Members<&Panel_BuildMessageScript::CreateGroup, &Panel_BuildMessageScript::EditGroup,
        &Panel_BuildMessageScript::BottomButtonGroup, &Panel_BuildMessageScript::Text_Name,
        &Panel_BuildMessageScript::Text_Lv>{};

}  // namespace Ostra
