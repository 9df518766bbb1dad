#include "account/GameHelper.h"

#include <charconv>

#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "core/LocalDataManager.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "net/SendJsonDataToServerHelper.h"
#include "rules/Prices.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "state/CityPropertyValueData.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/LanguageManager.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

using LocalData::LocalDataManager;

// The steps of a logout. Local data is saved last, because handlers of the logout may still change it.
constexpr void (*kLogoutSteps[])() = {
    [] { SendJsonDataToServerHelper::Instance().clearWaitResponse(); },
    [] { PlayerInfo::Instance().Logout(); },
    [] {
      if (const auto& guide = HotScriptClassMapping::PlayerGuideManager) guide->Dispose();
    },
    [] { LocalDataManager::Instance().SaveNow(); },
    [] { LocalDataManager::Instance().ClearAllLocalDataItem(); },
};

}  // namespace

void GameHelper::LogoutAndReloadLoginScene(bool isReturnGameStartScenen) {
  const auto& channelLogout = sceneHooks().channelLogout;
  if (channelLogout)
    channelLogout(isReturnGameStartScenen);
  else
    GanmeLogoutAndReloadLoginScene(isReturnGameStartScenen);
}

void GameHelper::GanmeLogoutAndReloadLoginScene(bool isReturnGameStartScenen) {
  World::current().clock.setTimeScale(1);
  // If a step fails, the login scene is still loaded.
  for (const auto step : kLogoutSteps) EventHelper::Do(Callback<>(step));

  auto& scenes = KvLib::GameSceneManager::Instance();
  if (isReturnGameStartScenen)
    scenes.LoadScene<GameStartScene>();
  else if (const auto first = sceneHooks().firstScene())
    scenes.LoadScene2(first, scenes.kClouds);
}

bool GameHelper::CheckAP(int32_t num) {
  constexpr const char* kPoints = "Pnt_AP";
  if (player().GetTok(kPoints) >= num) return true;
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_MessageUseParam>();
  param->tipsLanguage = "Dialog_MessageUse_05";
  param->tokListId = kPoints;
  screens().Show("Dialog_MessageUse", param);
  return false;
}

std::string GameHelper::ToSocketError(int32_t socketError) {
  return "通信异常,请检查网络连接情况\r\n" + socketErrorName(socketError);
}

bool GameHelper::CheckPlunderTimes(const Callback<>& onUseItem) {
  const int32_t today = GameData::CityPropertyValueData::Instance().GetIntValue(CityPropertyValueType::DailyPvpTimes);
  const int32_t free = Globals::number("DAILY_PVP_TIMES");
  if (today < free) return true;
  const ReqsData cost(rules::priceOfRaid(today, ExcelData::GetglobalsDic()));
  if (cost.Items().empty()) {
    EventHelper::DoException("消耗数据错误");
    return false;
  }
  const ReqBaseData& first = cost.Items().front();
  const std::string title = textOf("UI_GrowActivity_00"), name = textOf(first.NameID);
  if (!cost.checkCostReqs()) {
    screens().Alert(title, textOf("UI_BattleReport_01", {free, name}));
    return false;
  }
  const int32_t owned = Holdings::HasNum(first.GroupType, first.ResType);
  screens().Confirm(title, textOf("UI_BattleReport_02", {free, first.Num, name, owned}), [onUseItem](bool yes) {
    if (yes) EventHelper::Do(onUseItem);
  });
  return false;
}

void GameHelper::onOpenShop(bool isOpen) {
  if (isOpen) screens().Show("Panel_NormalShop");
}

std::string GameHelper::GetCostText(int32_t owned, int32_t needed) {
  return owned >= needed ? std::to_string(needed) : fmt::format("<color=\"red\">{}</color>", needed);
}

std::string GameHelper::GetDecimalToPercent(double fraction, int32_t digits) {
  const double percent = fraction * 100;
  if (digits == 0) return fmt::format("{}%", toInt(percent));
  if (digits != 1 && digits != 2) return fmt::format("{:.15g}%", percent);
  return formatText(digits == 1 ? "{0:0.0}%" : "{0:0.00}%", {percent});
}

int32_t GameHelper::GetServerID(int64_t playerId) { return static_cast<int32_t>(playerId % 10'000'000); }
int32_t GameHelper::GetServerID(const std::string& playerId) {
  constexpr size_t kUserDigits = 7;  // number of characters in `playerId` before the server's id
  if (playerId.size() < kUserDigits) return 0;
  const std::string_view blanks = " \t\r\n";
  std::string_view number = std::string_view(playerId).substr(kUserDigits);
  number.remove_prefix(std::min(number.find_first_not_of(blanks), number.size()));
  number = number.substr(0, number.find_last_not_of(blanks) + 1);
  if (number.starts_with('+') && !number.starts_with("+-")) number.remove_prefix(1);
  int32_t server = 0;
  const auto read = std::from_chars(number.data(), number.data() + number.size(), server);
  return read.ec == std::errc() && read.ptr == number.data() + number.size() ? server : 0;
}
std::string GameHelper::GetServerText(int64_t playerId) {
  return textOf("Dialog_CityBattle_Server_Number", {GetServerID(playerId)});
}
std::string GameHelper::GetServerText(const std::string& playerId) {
  return textOf("Dialog_CityBattle_Server_Number", {GetServerID(playerId)});
}

std::shared_ptr<Sprite> GameHelper::Texture2DToSprite(const std::shared_ptr<Texture>& texture) {
  return texture ? Sprite::of(texture) : nullptr;
}

const MemberTable<GameHelper> kGameHelper = {
    Members<&GameHelper::LogoutAndReloadLoginScene, &GameHelper::ToSocketError, &GameHelper::CheckAP,
        &GameHelper::CheckPlunderTimes, &GameHelper::onOpenShop, &GameHelper::GetCostText,
        &GameHelper::GetDecimalToPercent, taking<int64_t>(&GameHelper::GetServerID),
        taking<const std::string&>(&GameHelper::GetServerID), taking<int64_t>(&GameHelper::GetServerText),
        taking<const std::string&>(&GameHelper::GetServerText), &GameHelper::Texture2DToSprite>{},
    {"LogoutAndReloadLoginScene", +[] { GameHelper::LogoutAndReloadLoginScene(); }},
};

}  // namespace Ostra
