#include <algorithm>

#include "assets/AssetItemManagers.h"
#include "assets/AssetManager.h"
#include "assets/DownloadCacheFileManager.h"
#include "canvas/InputField.h"
#include "canvas/SliderBase.h"
#include "canvas/Toggle.h"
#include "hotscript/HotComponents.h"
#include "hotscript/ManagerProxies.h"
#include "rules/Names.h"
#include "tables/LanguageManager.h"
#include "tables/TableHelper.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"
#include "ui/UILayer.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/ListView.h"
#include "ui/widgets/ModelPlayer.h"
#include "ui/widgets/NumHelper.h"
#include "ui/widgets/TabControl.h"
#include "ui/widgets/UIUtils.h"

// Functions for screens, texts and icons that scripts can call, such as native.Screens.Show("Dialog_HeroGrowth", heroId).
namespace Ostra {

struct Screens {};
struct Texts {};
struct Icons {};

namespace {

using DownloadFileFromServer::CacheAssetType, DownloadFileFromServer::DownloadCacheFileManager;
using KvLib::UIManager;

// Turns a method of the screen manager into a free function, because scripts don't hold the manager.
template <auto Method>
struct ScreenManagerMethod;
template <class R, class... A, R (UIManager::*Method)(A...)>
struct ScreenManagerMethod<Method> {
  static R call(A... arguments) { return (screens().*Method)(std::forward<A>(arguments)...); }
};
template <class R, class... A, R (UIManager::*Method)(A...) const>
struct ScreenManagerMethod<Method> {
  static R call(A... arguments) { return (screens().*Method)(std::forward<A>(arguments)...); }
};
// Returns an event of the screen manager, so that scripts can add listeners.
template <auto Event>
auto eventOf() {
  auto& event = screens().*Event;
  return std::shared_ptr<std::decay_t<decltype(event)>>(std::shared_ptr<void>(), &event);
}

// Shows a screen with these parameters. A list counts as a single parameter.
template <class... P>
Ref<KvLib::BaseWidget> show(std::string id, P... parameters) {
  return screens().Show(id, ValueList{std::move(parameters)...});
}

// Returns a screen by its id. For a screen of the script module, returns the module's object.
Value screenNamed(const std::string& id) {
  if (const HotObject own = GetHotUI(id)) return TypeConverter<HotObject>::toValue(own);
  return TypeConverter<Ref<KvLib::BaseWidget>>::toValue(screens().Get(id));
}

// Receives the id of a screen, the screen itself, or the module's object behind it.
Ref<KvLib::BaseWidget> screenOf(const Value& screen) {
  using Scripts::HotScript::UI::Adaptor::HotScriptBaseWidgetAdaptor;
  if (screen.is<std::string>()) return screens().Get(screen.as<std::string>());
  if (!screen.is<std::shared_ptr<HotObject>>()) return screen.as<Ref<KvLib::BaseWidget>>();
  for (const Ref<HotScriptBaseWidgetAdaptor>& open : findComponents<HotScriptBaseWidgetAdaptor>())
    if (open->Instance() == screen.held<HotObject>()) return open;
  return {};
}

void registerControllers(OrderedMap<std::string, HotObject> controllers) {
  UICtrlManager::Controllers proxies;
  for (const auto& [id, controller] : controllers) proxies[id] = std::make_shared<HotUICtrl>(controller);
  UICtrlManager::Instance().Fill(proxies);
}

// The part of an object's name before "_", such as "Text" in Text_Title, decides which component of the object scripts
// receive. If the prefix is unknown or the object doesn't have the component, they receive the object itself.
using PrefixedComponent = std::pair<std::string_view, std::string_view>;
constexpr PrefixedComponent kComponents[] = {
    {"Text", "Text"},
    {"Image", "Image"},
    {"RawImage", "RawImage"},
    {"Button", "GameButton"},
    {"Tab", "GameButton"},
    {"Tabs", "KvUI::TabControl"},
    {"List", "ListView"},
    {"Input", "InputField"},
    {"Toggle", "Toggle"},
    {"Slider", "Slider"},
    {"Bar", "ScrollBar"},
    {"Model", "ModelPlayer"},
    {"Land", "MapView"},
};
// Widgets that are specific to this game. Scripts don't receive the objects inside them.
constexpr PrefixedComponent kWidgets[] = {
    {"Item", "ItemBoxScript"},
    {"Card", "ListItemBoxScript"},
    {"Row", "HeroListItemUI"},
    {"Head", "PlayerHeadItem"},
    {"Stars", "HeroStarWidget"},
    {"Pay", "CommonBtnGroupUI"},
    {"Reveal", "EffectRecruitTen"},
    {"Report", "ReportHeroItem"},
    {"Activity", "Panel_PlayerActivityItem"},
    {"Player", "PerformingXeonItemScript"},
    {"Chest", "EffectSpoil"},
    {"Figure", "FeatImageItem"},
    {"Ranks", "FeatScrollRect"},
    {"Tactic", "BattleSkillIconItem"},
    {"Details", "ItemDetailsButton"},
};

Ref<Component> partOf(const Object& object, std::span<const PrefixedComponent> kinds, std::string_view name) {
  const auto known = std::ranges::find(kinds, name, &PrefixedComponent::first);
  if (const Type* const wanted = known != kinds.end() ? Type::named(known->second) : nullptr)
    for (const Ref<Component>& component : object.components<Component>())
      for (const Type* type = &component->type(); type; type = type->base())
        if (type == wanted) return component;
  return {};
}

// Returns all parts below an object whose names have a prefix, such as Text_Title or Button_OK. The text on Button_OK
// is also available as Text_OK.
Value parts(Ref<Object> whole) {
  ValueMap found;
  whole->walk([&](const Object& object) {
    const std::string& name = object.name;
    const size_t end = name.find('_');
    if (end == std::string::npos) return true;
    const std::string_view kind = std::string_view(name).substr(0, end);
    const Ref<Component> widget = partOf(object, kWidgets, kind),
                         part = widget ? widget : partOf(object, kComponents, kind);
    found.insert(name, part ? Handle(part) : Ref<Object>(const_cast<Object&>(object)));
    if (widget) return false;
    const Ref<Object> words = object.child("Text");
    if (const Ref<Text> text = words ? words->component<Text>() : nullptr)
      found.insert("Text" + name.substr(end), text);
    return true;
  });
  return found;
}

}  // namespace

const MemberTable<Screens> kScreens = {
    {"Show", &show<>},
    {"Show", &show<Value>},
    {"Show", &show<Value, Value>},
    {"Show", &show<Value, Value, Value>},
    {"Show", &show<Value, Value, Value, Value>},
    // Receives all parameters of the screen in one list.
    {"ShowByAnimType", &ScreenManagerMethod<&UIManager::ShowByAnimType>::call},
    {"ShowBySwitchSceneAnim", &ScreenManagerMethod<&UIManager::ShowBySwitchSceneAnim>::call},
    // Covers the screen, then calls `covered`. The next change of scenes or SetSwitchMaskHide uncovers the screen.
    {"StartSwitchSceneAnim",
        +[](SwitchSceneAnim::SwitchSceneAnimType kind, Value param, Callback<> covered, Callback<> ended) {
          screens().StartSwitchSceneAnim({kind, std::move(param), std::move(covered), std::move(ended)});
        }},
    {"StartSwitchSceneAnim", &ScreenManagerMethod<&UIManager::StartSwitchSceneAnim>::call},
    {"SetSwitchMaskHide", &ScreenManagerMethod<&UIManager::SetSwitchMaskHide>::call},
    {"GetLayer", &ScreenManagerMethod<&UIManager::GetLayer>::call},
    {"GetShowTokenInfo", +[](std::string id) { return UIIDAttributeManager::Instance().GetShowTokenInfo(id); }},
    {"IsHotUI", +[](std::string id) { return UIIDAttributeManager::Instance().IsHotUI(id); }},
    {"Get", &screenNamed},
    {"GetHotUI", +[](std::string id) { return GetHotUI(id); }},  // nil for a screen of the client
    {"IsShow", &ScreenManagerMethod<&UIManager::IsShow>::call},
    {"HasWindow", +[] { return bool(frontWindow()); }},  // whether a window is open over the scene
    {"Close", +[](Value screen) { screens().Close(screenOf(screen)); }},
    {"CloseByAnimType", +[](Value screen, UIAnimationType type) { screens().CloseByAnimType(screenOf(screen), type); }},
    {"CloseAllOtherUI", &ScreenManagerMethod<&UIManager::CloseAllOtherUI>::call},
    {"SetParam", &ScreenManagerMethod<&UIManager::SetParam>::call},
    {"SetParam", +[](std::string id, Value param) { screens().SetParam(id, param); }},

    {"Alert", +[](std::string title, std::string text) { screens().Alert(title, text); }},
    {"Alert",
        +[](std::string title, std::string text, Callback<> done) { screens().Alert(title, text, std::move(done)); }},
    {"Alert", &ScreenManagerMethod<&UIManager::Alert>::call},
    {"Confirm", +[](std::string title, std::string text,
                     Callback<bool> answer) { screens().Confirm(title, text, std::move(answer)); }},
    {"Confirm", &ScreenManagerMethod<&UIManager::Confirm>::call},
    {"ConfirmByTime", &ScreenManagerMethod<&UIManager::ConfirmByTime>::call},
    {"ServiceBulletins", &ScreenManagerMethod<&UIManager::ServiceBulletins>::call},
    {"DriftAlert", &ScreenManagerMethod<&UIManager::DriftAlert>::call},
    {"DriftAlertName", &ScreenManagerMethod<&UIManager::DriftAlertName>::call},
    {"ShowParticulars", &ScreenManagerMethod<&UIManager::ShowParticulars>::call},
    {"ShowCombatPowerChange", &ScreenManagerMethod<&UIManager::ShowCombatPowerChange>::call},
    {"SetWaitMaskActive", &ScreenManagerMethod<&UIManager::SetWaitMaskActive>::call},
    {"SetWaitMaskActive", +[](bool value) { screens().SetWaitMaskActive(value); }},

    {"OnShowUIBefore", &eventOf<&UIManager::OnShowUIBefore>},  // native.Screens.OnShowUIBefore():add(listener)
    {"OnShowUIFinished", &eventOf<&UIManager::OnShowUIFinished>},
    {"OnCloseUIAfter", &eventOf<&UIManager::OnCloseUIAfter>},
    {"OnFullMaskChange", &eventOf<&UIManager::OnFullMaskChange>},
    {"UICamera", &ScreenManagerMethod<&UIManager::UICamera>::call},
    {"ScreenAspectRatioInfo", +[] { return screens().ScreenAspectRatioInfo; }},
    {"UIAspectRatioInfo", +[] { return screens().UIAspectRatioInfo; }},

    {"Declare", +[](UIIDDeclarations declarations) { UIIDAttributeManager::Instance().Fill(declarations); }},
    // Registers the module's controllers. Receives a table with the ids of their screens as keys.
    {"Control", &registerControllers},
    {"Parts", &parts},
};

const MemberTable<Texts> kTexts = {
    {"Get", +[](std::optional<std::string> id) { return textOf(id.value_or("")); }},
    {"Get", +[](int32_t id) { return LanguageManager::GetLanguageText(id); }},
    {"Get", +[](std::string id, ValueList arguments) { return textOf(id, arguments); }},
    {"Json", +[](std::string text) { return parseJson(text, "a script's JSON text"); }},  // converts JSON to tables
    Members<&TableHelper::HasBanChar, &TableHelper::ShieldText>{},  // finds banned words; replaces them by **
    // Also for names of clans. False: the name is blank or too long, or contains "<" or invisible characters.
    {"IsPlayerName", &rules::isPlayerName},
    {"Number", &NumHelper::ToNumberString},
    {"Rome", &NumHelper::ToRome},
    {"HeroType", &UIUtils::GetHeroTypeText},
    {"EquipmentType", &UIUtils::GetEquipmentTypeText},
    {"HeroCareer", &UIUtils::GetHeroCareerText},
    {"HeroCountry", &UIUtils::GetHeroCountry},
};

const MemberTable<Icons> kIcons = {
    {"Get",  // image.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
        &iconOf},
    {"Picture",  // a large picture for a RawImage: native.Icons.Picture(native.AssetType.HeroPic, hero.Pic)
        +[](AssetType kind, std::string name) { return AssetManager::Instance().GetAssetItem<Texture>(kind, name); }},
    // Pictures from the web. Call Ready with their addresses. When it calls `done`, call OfWeb for each address.
    {"Ready",
        +[](std::vector<std::string> addresses, Callback<> done) {
          OrderedMap<std::string, CacheAssetType> wanted;
          for (const std::string& address : addresses) wanted[address] = CacheAssetType::Texture2D;
          DownloadCacheFileManager::Instance().ReadyAssets(wanted, done);
        }},
    {"OfWeb",  // nil: the picture isn't loaded
        +[](std::string address) { return DownloadCacheFileManager::Instance().GetCacheAsset<Texture>(address); }},
    {"HeroType", &UIUtils::LoadHeroTypeSprite},
    {"EquipmentType", &UIUtils::LoadEquipmentTypeSprite},
    {"HeroCareer", &UIUtils::LoadHeroCareerSprite},
};

}  // namespace Ostra
