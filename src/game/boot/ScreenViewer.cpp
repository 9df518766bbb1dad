#include "boot/ScreenViewer.h"

#include <map>
#include <set>

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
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
std::shared_ptr<BuildingData> standing(const char* codeName) { return city().GetBuildingDataByBuildCodeName(codeName); }
// Returns a piece of the player's equipment. If the player has none, creates one.
std::shared_ptr<EquipmentModel> sword() {
  const auto own = GameData::PlayerEquipmentData::Instance().GetAllValues();
  return own.empty() ? EquipmentModel::FromTable(ExcelData::GetEquipmentDataKeys().at(0), 1, 0) : own[0];
}
std::shared_ptr<SoldierModel> soldier() {
  const auto own = GameData::PlayerSoldierData::Instance().GetAllValues();
  return own.empty() ? std::make_shared<SoldierModel>("Uni_daodun1") : own[0];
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
ValueList agreement() {
  return all(std::make_shared<Json>(JsonArray{{{"title", "一、账号"}, {"contents", "账号只保存在这台电脑上。"}}}));
}
// The player as a row of the rank lists.
ValueList exploits() {
  const auto record = std::make_shared<GameData::RecordResponse>();
  return all(record, 0, 1, player().name(), 0, 0, player().Title(), player().Head());
}
ValueList newBeginning() {
  return {ValueMap{{"title", "重生"}, {"info", "返还花费。"}, {"take", Callback<>([] {})},
      {"back", std::make_shared<HeroViewModel::Return>(HeroViewModel::rebirth(hero(), "Level"))}}};
}
ValueList hall() { return {standing("TownHall")}; }
ValueList heroId() { return {hero()->GUID}; }

constexpr std::string_view kGains = "req_Exp_Mission_1_Small_1_2";  // any row of the table req

const std::map<std::string_view, ValueList (*)()> kOpenedWith = {
    {"Dialog_BuildingBattle", [] { return all("Gate1"); }},
    {"Dialog_BuildingInfoUI", &hall},
    {"Dialog_BuildingTransform", [] { return all(standing(standing("Tower") ? "Tower" : "TownHall")); }},
    {"Dialog_BuildingUpgrade", &hall},
    {"Dialog_CombatPowerChange",
        [] { return with(Dialog_CombatPowerChangeParam{.OldCombatPower = 4820, .NewCombatPower = 5015}); }},
    {"Dialog_EquipResonanceActive", [] { return all(ExcelData::GetEquipment_resonateDic().begin()->ListID.str()); }},
    {"Dialog_EquipmentInfoUI", [] { return all(1, sword()); }},
    {"Dialog_EquipmentListUI", [] { return all(hero()->GUID, 0); }},
    {"Dialog_EquipmentSpeciality", [] { return all(sword()); }},
    {"Dialog_GateRepair", [] { return with(Dialog_GateRepairParam{.BuildData = standing("Gate")}); }},
    {"Dialog_HeroAdvance", &heroId},
    {"Dialog_HeroDetailInfoUI", [] { return with(Dialog_HeroDetailInfoUIParam{.HeroData = hero()}); }},
    {"Dialog_HeroFateInfo",
        [] { return with(Dialog_HeroFateInfoParam{.HeroData = hero(), .LineType = BattleLineupType::Attack}); }},
    {"Dialog_HeroGrowth", &heroId},
    {"Dialog_HeroLevelupInfo", &heroId},
    {"Dialog_HeroPotential", &heroId},
    {"Dialog_ItemParticulars", [] { return all(ShowItemType::Token, "Tok_1", -1); }},
    {"Dialog_MasteryUpgrade", &mastery},
    {"Dialog_MatchTipUI", [] { return all(true); }},
    {"Dialog_MessageUI", [] { return with(Dialog_MessageUIParam{.Title = "提示", .Context = "要离开游戏吗？"}); }},
    {"Dialog_MessageUI_01",
        [] { return with(Dialog_MessageUI_01Param{.Title = "公告", .Context = "今晚有灯会，城门彻夜不关。"}); }},
    {"Dialog_MessageUse",
        [] { return with(Dialog_MessageUseParam{.tipsLanguage = "UI_MessageUse_Info", .tokListId = "Pnt_AP"}); }},
    {"Dialog_NewHeroes", [] { return all(ValueList(10, hero())); }},
    {"Dialog_Notice",
        [] { return with(Dialog_NoticeParam{.Json = R"([{"title": "灯会", "contents": "今晚城门彻夜不关。"}])"}); }},
    {"Dialog_PayStyle", [] { return all(Callback<int32_t>([](int32_t) {})); }},
    {"Dialog_PlayerMilitaryExploits", &exploits},
    {"Dialog_PrivacyAgreement", &agreement},
    {"Dialog_Return", &newBeginning},
    {"Dialog_SoldierInfoUI", [] { return all(1, soldier()); }},
    {"Dialog_UserArmorList", [] { return all("1"); }},
    {"Panel_Conversation", [] { return with(Panel_ConversationParam{.GroupID = 25}); }},
    {"Panel_DriftMessage", [] { return with(Panel_DriftMessageParam{.Context = "国库已满"}); }},
    {"Panel_HallRisen", [] { return all(2); }},
    {"Panel_HeroComes", [] { return all(hero()); }},
    {"Panel_SpecialShop", [] { return with(Panel_NormalShopParam()); }},
    {"Panel_UserHaojiaoBattle", [] { return all(2, 3); }},
};

// Screens whose parameters need more work. The part of the game that owns the screen opens it.
const std::map<std::string_view, void (*)()> kOpenedBy = {
    {"Dialog_BoxAward",
        [] { ItemDialogs::BoxAward("宝箱", true, QDNWDef::DefInstance::createDefReqs(kGains), {}, ""); }},
    {"Dialog_ChooseItem", [] { BuildingBuffCtrl::AddSpeedUpBuff(standing("GoldMine")->buildingInfo); }},
    {"Dialog_IconMessageUI",
        [] { ItemDialogs::ItemSupply("购买体力", "花费钻石？", {}, {CostModel("Gem", "Gem", 5)}, "", {}, {}, "", 0); }},
    {"Dialog_LevelUpInfo",
        [] {
          player().EndLevel = std::max(player().level(), 2);
          player().BeginLevel = player().EndLevel - 1;
          screens().Show("Dialog_LevelUpInfo");
        }},
    {"Dialog_ObstaclesRemove", [] { BuildingRemoval::StartRemoveBuild(standing("Tree")->buildingInfo); }},
    {"Panel_GetItem", [] { showGains(QDNWDef::DefInstance::createDefReqs(kGains)); }},
};

// Screens about a building. They need the city scene.
const std::set<std::string_view> kAboutBuildings = {"Dialog_ChooseItem", "Dialog_ObstaclesRemove"};

// Returns the type of the record with which a screen is opened, such as Dialog_NoticeParam or Panel_PreludeScriptParam.
const Type* recordFor(const std::string& id) {
  for (const Type* type : Type::all())
    for (const char* end : {"Param", "ScriptParam"})
      if (type->name().ends_with("::" + id + end)) return type;
  return nullptr;
}

// Creates a record from the fields in `given`. Each missing text gets the name of its field.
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
    return text;  // plain text
  }
}

ValueList parametersFor(const std::string& id, const std::vector<std::string>& texts) {
  const auto opened = texts.empty() && player().IsLogin() ? kOpenedWith.find(id) : kOpenedWith.end();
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
  const auto part = parameters.empty() && player().IsLogin() ? kOpenedBy.find(id) : kOpenedBy.end();
  if (part != kOpenedBy.end()) return part->second();
  if (!screens().Show(id, parametersFor(id, parameters)) && !screens().IsAsync(id))
    throw Error("There is no screen '{}'", id);
}

// Starts the game without the film and the question for a name that new players see.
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
    LoginHelper::Instance().EnterCity = [=](const PlayerSceneParam& param) {
      kAboutBuildings.contains(id) ? PlayerScene::Enter(param) : show(id, parameters);
    };
    LoginHelper::Instance().RegisterLogin(false, "viewer:viewer", &beginGame);
  });
}

}  // namespace Ostra
