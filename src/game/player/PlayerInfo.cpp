#include "player/PlayerInfo.h"

#include "core/EventHelper.h"
#include "core/HandOvers.h"
#include "core/RunTimer.h"
#include "hotscript/HotScriptClassMapping.h"
#include "net/SendHeartMessageManager.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"
#include "ui/UIManager.h"

namespace Ostra {

namespace {

constexpr float kModuleSeconds = 30;  // a module that never calls back must not hold the login for ever

}  // namespace

void PlayerInfo::Init() {
  SendHeartMessageManager::Instance().OnC2S_PINGResponse += {this, &PlayerInfo::loadServerTime};
}

void PlayerInfo::Login(const Json& reply) {
  loading_.stop();
  loading_ = RunTimer::Instance().start(load(reply));
}

void PlayerInfo::Logout() {
  loading_.stop();
  Pd().SetLoginStatus(false);
  EventHelper::Do(OnLogout);
}

void PlayerInfo::loadServerTime(int64_t milliseconds) {
  logingameTime_ = TimeHelper::JavaLongTimeToDateTime(milliseconds);
  session().setServerNow(milliseconds);
}

Routine PlayerInfo::load(Json reply) {
  try {
    if (const auto& module = HotScriptClassMapping::GameDataManager) module->Init();
    co_await initFromCityJson(reply.at("data").at("city"));
  } catch (const std::exception& error) {
    Log::exception("Reading the answer to the login", error);
    handOvers().alert({.title = LanguageManager::GetLanguageText("UI_GrowActivity_00"),
        .content = LanguageManager::GetLanguageText("user_data_error_01"),
        .onConfirm = [] { handOvers().logoutAndReloadLoginScene(); }});
    co_return;
  }
  Pd().SetLoginStatus(true);
  EventHelper::Do(OnLogin);
}

Routine PlayerInfo::initFromCityJson(Json city) {
  const WaitMaskRequest waiting;
  if (const Json* times = member(city, "propertyLongValue"))
    if (const Json* login = member(*times, "LoginTime")) loadServerTime(login->to_number<int64_t>());
  Pd().SetName(jsonText(city.at("name")));
  Pd().SetLevel(city.at("level").to_number<int32_t>());

  const auto& module = HotScriptClassMapping::GameDataManager;
  if (!module || !module->HasInitFromCityJson()) co_return;
  const auto isDone = std::make_shared<bool>(false);
  const RoutineHandle running =
      RunTimer::Instance().start(module->InitFromCityJson(city, Callback<>([isDone] { *isDone = true; })));
  const double limit = World::current().clock.exactUnscaledTime() + kModuleSeconds;
  co_await until([=] { return *isDone || World::current().clock.exactUnscaledTime() > limit; });
  if (*isDone) co_return;
  running.stop();
  throw Error("The script module didn't take it within {} seconds", kModuleSeconds);
}

// For the script module: native.PlayerInfo.Pd():name().
const Described<PlayerInfo> kPlayerInfo = {
    {"Instance", &forScripts<PlayerInfo>},
    {"Pd", &forScripts<GameData::PlayerData>},
    {"ServerTime", &PlayerInfo::ServerTime},
    {"NewServerTime", &PlayerInfo::NewServerTime},
    {"NeedSendServerTime", &PlayerInfo::NeedSendServerTime},
    {"LogingameTime", &PlayerInfo::LogingameTime},
};

}  // namespace Ostra
