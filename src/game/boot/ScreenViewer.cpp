#include "boot/ScreenViewer.h"

#include <map>

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "hotscript/ScreenParams.h"
#include "login/LoginHelper.h"
#include "scenes/BeforInGameLoadManager.h"
#include "state/EquipmentModel.h"
#include "tables/ExcelData.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

using namespace HotScript::UI::Param;

// ---- What the game opens a screen with, from what the player has

std::shared_ptr<HeroData> hero() { return GameData::PlayerHeroData::Instance().GetAllValues()[0]; }
std::shared_ptr<BuildingData> standing(const char* codeName) {
  return PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName);
}
std::shared_ptr<EquipmentModel> sword() {
  return EquipmentModel::FromTable(ExcelData::GetEquipmentDataKeys().at(0), 1, 0);
}
template <class Param>
ValueList with(Param param) {
  return {std::make_shared<Param>(std::move(param))};
}
template <class... T>
ValueList all(T... values) {
  ValueList list;
  (list.push_back(Value(values)), ...);
  return list;
}
ValueList mastery() {
  return with(Dialog_MasteryUpgradeParam{hero()->GUID, std::string(hero()->masteryMap.begin()->first)});
}
ValueList hall() { return {standing("TownHall")}; }
ValueList heroId() { return {hero()->GUID}; }

const std::map<std::string_view, ValueList (*)()> kOpenedWith = {
    {"Dialog_BuildingBattle", [] { return all("Gate1"); }},
    {"Dialog_BuildingInfoUI", &hall},
    {"Dialog_BuildingTransform", &hall},
    {"Dialog_BuildingUpgrade", &hall},
    {"Dialog_EquipmentInfoUI", [] { return all(1, sword()); }},
    {"Dialog_EquipmentListUI", [] { return all(hero()->GUID, 0); }},
    {"Dialog_EquipmentSpeciality", [] { return all(sword()); }},
    {"Dialog_GateRepair", [] { return with(Dialog_GateRepairParam{.BuildData = standing("Gate")}); }},
    {"Dialog_HeroAdvance", &heroId},
    {"Dialog_HeroDetailInfoUI", [] { return with(Dialog_HeroDetailInfoUIParam{.HeroData = hero()}); }},
    {"Dialog_HeroFateInfo",
        [] { return with(Dialog_HeroDetailInfoUIParam{.HeroData = hero(), .LineType = BattleLineupType::Attack}); }},
    {"Dialog_HeroGrowth", &heroId},
    {"Dialog_HeroLevelupInfo", &heroId},
    {"Dialog_HeroPotential", &heroId},
    {"Dialog_ItemParticulars", [] { return all(ShowItemType::Token, "Tok_1", -1); }},
    {"Dialog_MasteryUpgrade", &mastery},
    {"Dialog_MatchTipUI", [] { return all(true); }},
    {"Dialog_MessageUse",
        [] { return with(Dialog_MessageUseParam{.tipsLanguage = "UI_MessageUse_Info", .tokListId = "Pnt_AP"}); }},
    {"Dialog_NewHeroes", [] { return all(ValueList(2, hero())); }},
    {"Dialog_Notice", [] { return with(Dialog_NoticeParam{.Json = R"([{"title": "一", "contents": "二"}])"}); }},
    {"Dialog_SoldierInfoUI", [] { return all(1, std::make_shared<SoldierModel>("Uni_daodun1")); }},
    {"Dialog_UserArmorList", [] { return all("1"); }},
    {"Panel_Conversation", [] { return with(Panel_ConversationParam{.GroupID = 25}); }},
    {"Panel_HallRisen", [] { return all(2); }},
    {"Panel_HeroComes", [] { return all(hero()); }},
    {"Panel_SpecialShop", [] { return with(Panel_NormalShopParam()); }},
};

// The record that screens of this name are opened with: Dialog_NoticeParam, Panel_PreludeScriptParam.
const Type* recordFor(const std::string& id) {
  for (const Type* type : Type::all())
    for (const char* end : {"Param", "ScriptParam"})
      if (type->name().ends_with("::" + id + end)) return type;
  return nullptr;
}

// Each text says which one it is.
Value makeUp(const Type& record, const JsonObject& given) {
  const std::shared_ptr<void> made = record.make();
  for (const Member* field : record.fields())
    if (!field->classWide && &field->type() == &typeOf<std::string>())
      field->type().fromValue(field->name, record.find(made.get(), *field));
  Reading reading(record.name());
  record.readFields(given, made.get(), reading);
  return SharedObject{made, &record.info()};
}

Value parameterOf(const std::string& text) {
  try {
    Value value;
    Reading reading("a parameter");
    Ops<Value>::read(parseJson(text, reading.source()), value, reading);
    return value;
  } catch (const std::exception&) {
    return text;  // written as it is
  }
}

ValueList parametersFor(const std::string& id, const std::vector<std::string>& texts) {
  const auto opened = texts.empty() && PlayerInfo::Pd().IsLogin() ? kOpenedWith.find(id) : kOpenedWith.end();
  if (opened != kOpenedWith.end()) return opened->second();
  ValueList parameters;
  const Type* record = recordFor(id);
  const bool fillsRecord = !texts.empty() && texts[0].starts_with('{');
  if (record && (texts.empty() || fillsRecord))
    parameters.push_back(
        makeUp(*record, fillsRecord ? parseJson(texts[0], "the first parameter").as_object() : JsonObject()));
  for (size_t i = parameters.size(); i < texts.size(); ++i) parameters.push_back(parameterOf(texts[i]));
  return parameters;
}

void show(const std::string& id, const std::vector<std::string>& parameters) {
  if (!screens().Show(id, parametersFor(id, parameters)) && !screens().IsAsync(id))
    throw Error("There is no screen '{}'", id);
}

// Without the film and the question for a name that a new role begins with.
void beginGame() {
  LoginHelper& login = LoginHelper::Instance();
  RequestServerListData& account = *login.rServerListData;
  if (!account.GetUserServerInfo(login.ServerID)) account.userServerInfoArray.push_back({login.ServerID, "viewer"});
  login.BeginGame();
}

}  // namespace

void viewScreen(const std::string& id, const std::vector<std::string>& parameters) {
  BeforInGameLoadManager::Instance().Load({}, [=] { show(id, parameters); });
}

void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters) {
  BeforInGameLoadManager::Instance().Load({}, [=] {
    GameConfigManager::Instance().JumpOverGuide = true;
    LoginHelper::Instance().EnterCity = [=](const PlayerSceneParam&) { show(id, parameters); };
    LoginHelper::Instance().RegisterLogin(false, "viewer:viewer", &beginGame);
  });
}

}  // namespace Ostra
