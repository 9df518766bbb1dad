#include "boot/ScreenViewer.h"

#include <map>
#include <set>

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "core/Session.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "heroes/SoldierModel.h"
#include "hotscript/ScreenParams.h"
#include "login/LoginHelper.h"
#include "scenes/BeforInGameLoadManager.h"
#include "state/DefInstance.h"
#include "state/EquipmentModel.h"
#include "state/Gains.h"
#include "state/PlayerData.h"
#include "state/PlayerEquipmentData.h"
#include "state/RecordData.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelData.h"
#include "town/BuildingBuffCtrl.h"
#include "town/BuildingRemoval.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "ui/UIParams.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/Offer.h"
#include "widgets/ItemDialogs.h"

namespace Ostra {

namespace {

using namespace HotScript::UI::Param;

// --- Parameters of the screens, from the player's data.

std::shared_ptr<HeroData> hero() { return GameData::PlayerHeroData::Instance().GetAllValues()[0]; }
std::shared_ptr<BuildingData> buildingNamed(const char* codeName) {
  return city().GetBuildingDataByBuildCodeName(codeName);
}
// Returns a piece of the player's equipment. If the player has none, creates one.
std::shared_ptr<EquipmentModel> anyEquipment() {
  const auto own = GameData::PlayerEquipmentData::Instance().GetAllValues();
  return own.empty() ? EquipmentModel::FromTable(ExcelData::GetEquipmentDataKeys().at(0), 1, 0) : own[0];
}
std::shared_ptr<SoldierModel> anySoldier() {
  const auto own = GameData::PlayerSoldierData::Instance().GetAllValues();
  return own.empty() ? std::make_shared<SoldierModel>("Uni_daodun1") : own[0];
}
template <class Param>
ValueList asParameter(Param param) {
  return {std::make_shared<Param>(std::move(param))};
}
template <class... T>
ValueList valuesOf(T... values) {
  ValueList list;
  (list.push_back(Value(values)), ...);
  return list;
}
ValueList mastery() {
  return asParameter(Dialog_MasteryUpgradeParam{hero()->GUID, std::string(hero()->masteryMap.begin()->first)});
}
ValueList agreement() {
  return valuesOf(std::make_shared<Json>(JsonArray{{{"title", "一、账号"}, {"contents", "账号只保存在这台电脑上。"}}}));
}
// Returns the parameters of Dialog_PlayerMilitaryExploits, with the player's name and an empty battle record.
ValueList militaryExploits() {
  const auto record = std::make_shared<GameData::RecordResponse>();
  return valuesOf(record, 0, 1, player().name(), 0, 0, player().Title(), player().Head());
}
ValueList rebirthQuestion() {
  return {ValueMap{{"title", "重生"}, {"info", "返还花费。"}, {"take", Callback<>([] {})},
      {"back", std::make_shared<HeroViewModel::Refund>(HeroViewModel::rebirth(hero(), "Level"))}}};
}
ValueList hall() { return {buildingNamed("TownHall")}; }
ValueList heroId() { return {hero()->GUID}; }

// Row of the table req with the reward that sample screens show.
constexpr std::string_view kGains = "req_Exp_Mission_1_Small_1_2";

const std::map<std::string_view, ValueList (*)()> kParameters = {
    {"Dialog_BuildingBattle", [] { return valuesOf("Gate1"); }},
    {"Dialog_BuildingInfoUI", &hall},
    {"Dialog_BuildingTransform", [] { return valuesOf(buildingNamed(buildingNamed("Tower") ? "Tower" : "TownHall")); }},
    {"Dialog_BuildingUpgrade", &hall},
    {"Dialog_CombatPowerChange",
        [] { return asParameter(Dialog_CombatPowerChangeParam{.OldCombatPower = 4820, .NewCombatPower = 5015}); }},
    {"Dialog_EquipResonanceActive",
        [] { return valuesOf(ExcelData::GetEquipment_resonateDic().begin()->ListID.str()); }},
    {"Dialog_EquipmentInfoUI", [] { return valuesOf(1, anyEquipment()); }},
    {"Dialog_EquipmentListUI", [] { return valuesOf(hero()->GUID, 0); }},
    {"Dialog_EquipmentSpeciality", [] { return valuesOf(anyEquipment()); }},
    {"Dialog_GateRepair", [] { return asParameter(Dialog_GateRepairParam{.BuildData = buildingNamed("Gate")}); }},
    {"Dialog_HeroAdvance", &heroId},
    {"Dialog_HeroDetailInfoUI", [] { return asParameter(Dialog_HeroDetailInfoUIParam{.HeroData = hero()}); }},
    {"Dialog_HeroFateInfo",
        [] { return asParameter(Dialog_HeroFateInfoParam{.HeroData = hero(), .LineType = BattleLineupType::Attack}); }},
    {"Dialog_HeroGrowth", &heroId},
    {"Dialog_HeroLevelupInfo", &heroId},
    {"Dialog_HeroPotential", &heroId},
    {"Dialog_ItemParticulars", [] { return valuesOf(ShowItemType::Token, "Tok_1", -1); }},
    {"Dialog_MasteryUpgrade", &mastery},
    {"Dialog_MatchTipUI", [] { return valuesOf(true); }},
    {"Dialog_MessageUI",
        [] { return asParameter(Dialog_MessageUIParam{.Title = "提示", .Context = "要离开游戏吗？"}); }},
    {"Dialog_MessageUI_01",
        [] { return asParameter(Dialog_MessageUI_01Param{.Title = "公告", .Context = "今晚有灯会，城门彻夜不关。"}); }},
    {"Dialog_MessageUse",
        [] {
          return asParameter(Dialog_MessageUseParam{.tipsLanguage = "UI_MessageUse_Info", .tokListId = "Pnt_AP"});
        }},
    {"Dialog_NewHeroes", [] { return valuesOf(ValueList(10, hero())); }},
    {"Dialog_Notice",
        [] {
          return asParameter(Dialog_NoticeParam{.Json = R"([{"title": "灯会", "contents": "今晚城门彻夜不关。"}])"});
        }},
    {"Dialog_PayStyle", [] { return valuesOf(Callback<int32_t>([](int32_t) {})); }},
    {"Dialog_PlayerMilitaryExploits", &militaryExploits},
    {"Dialog_PrivacyAgreement", &agreement},
    {"Dialog_Return", &rebirthQuestion},
    {"Dialog_SoldierInfoUI", [] { return valuesOf(1, anySoldier()); }},
    {"Dialog_UserArmorList", [] { return valuesOf("1"); }},
    {"Panel_Conversation", [] { return asParameter(Panel_ConversationParam{.GroupID = 25}); }},
    {"Panel_DriftMessage", [] { return asParameter(Panel_DriftMessageParam{.Context = "国库已满"}); }},
    {"Panel_HallRisen", [] { return valuesOf(2); }},
    {"Panel_HeroComes", [] { return valuesOf(hero()); }},
    {"Panel_SpecialShop", [] { return asParameter(Panel_NormalShopParam()); }},
    {"Panel_UserHaojiaoBattle", [] { return valuesOf(2, 3); }},
};

// Screens that need more than parameters: a function of the game opens them, or data of the player must be set first.
const std::map<std::string_view, void (*)()> kOpeners = {
    {"Dialog_BoxAward",
        [] { ItemDialogs::BoxAward("宝箱", true, QDNWDef::DefInstance::createDefReqs(kGains), {}, ""); }},
    {"Dialog_ChooseItem",
        [] {
          // A full mine can't be sped up. Empties it without waiting for the service's answer.
          const auto mine = buildingNamed("GoldMine");
          mine->buildingInfo->CollectResource();
          mine->StartCollectResource(session().serverNow());
          BuildingBuffCtrl::AddSpeedUpBuff(mine->buildingInfo);
        }},
    {"Dialog_IconMessageUI",
        [] { ItemDialogs::ItemSupply("购买体力", "花费钻石？", {}, {CostModel("Gem", "Gem", 5)}, "", {}, {}, "", 0); }},
    {"Dialog_LevelUpInfo",
        [] {
          player().EndLevel = std::max(player().level(), 2);
          player().BeginLevel = player().EndLevel - 1;
          screens().Show("Dialog_LevelUpInfo");
        }},
    {"Dialog_ObstaclesRemove", [] { BuildingRemoval::StartRemoveBuild(buildingNamed("Tree")->buildingInfo); }},
    {"Panel_GetItem", [] { showGains(QDNWDef::DefInstance::createDefReqs(kGains)); }},
};

// Screens that open only in the city scene, because their functions use the building's object.
const std::set<std::string_view> kCityScreens = {"Dialog_ChooseItem", "Dialog_ObstaclesRemove"};

// Returns the parameter struct of this screen, such as Dialog_NoticeParam or Panel_PreludeScriptParam; null: it has
// none.
const Type* parameterStructOf(const std::string& id) {
  for (const Type* type : Type::all())
    for (const char* end : {"Param", "ScriptParam"})
      if (type->name().ends_with("::" + id + end)) return type;
  return nullptr;
}

// Creates a parameter struct with the fields in `given`. Each missing text gets the name of its field.
Value makeParameterStruct(const Type& record, const JsonObject& given) {
  const std::shared_ptr<void> made = record.make();
  for (const Member* field : record.fields())
    if (!field->classWide && &field->type() == &typeOf<std::string>())
      field->type().fromValue(field->name, record.find(made.get(), *field));
  ReadContext reading(record.name());
  record.readFields(given, made.get(), reading);
  return AnySharedPointer{made, &record.info()};
}

Value parameterOf(const std::string& text) {
  try {
    Value value;
    ReadContext reading("a parameter");
    TypeConverter<Value>::read(parseJson(text, reading.source()), value, reading);
    return value;
  } catch (const std::exception&) {
    return text;  // the text isn't JSON, so it is passed as it is
  }
}

ValueList parametersFor(const std::string& id, const std::vector<std::string>& texts) {
  const auto opened = texts.empty() && player().IsLogin() ? kParameters.find(id) : kParameters.end();
  if (opened != kParameters.end()) return opened->second();
  ValueList parameters;
  const Type* record = parameterStructOf(id);
  const bool fillsRecord = !texts.empty() && texts[0].starts_with('{');
  if (record && (texts.empty() || fillsRecord))
    parameters.push_back(makeParameterStruct(
        *record, fillsRecord ? parseJson(texts[0], "the first parameter").as_object() : JsonObject()));
  for (size_t i = parameters.size(); i < texts.size(); ++i) parameters.push_back(parameterOf(texts[i]));
  return parameters;
}

void show(const std::string& id, const std::vector<std::string>& parameters) {
  const auto part = parameters.empty() && player().IsLogin() ? kOpeners.find(id) : kOpeners.end();
  if (part != kOpeners.end()) return part->second();
  if (!screens().Show(id, parametersFor(id, parameters)) && !screens().IsAsync(id))
    throw Error("There is no screen '{}', or it has closed itself", id);
}

// Starts the game without the prologue and the naming screen that new players see.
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
  if (player().IsLogin()) return viewScreen(id, parameters);  // the city is already loaded
  BeforInGameLoadManager::Instance().Load({}, [=] {
    GameConfigManager::Instance().JumpOverGuide = true;
    battleHooks().firstBattle = {};
    LoginHelper::Instance().EnterCity = [=](const PlayerSceneParam& param) {
      if (kCityScreens.contains(id))
        PlayerScene::Enter(param);
      else
        show(id, parameters);
    };
    LoginHelper::Instance().RegisterLogin(false, "viewer:viewer", &beginGame);
  });
}

}  // namespace Ostra
