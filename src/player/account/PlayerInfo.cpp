#include "account/PlayerInfo.h"

#include "core/EventHelper.h"
#include "core/HandOvers.h"
#include "core/RunTimer.h"
#include "core/WaitMaskRequest.h"
#include "hotscript/HotScriptClassMapping.h"
#include "net/SendHeartMessageManager.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"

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
    const WaitMaskRequest waiting;
    if (const auto& module = HotScriptClassMapping::GameDataManager) module->Init();
    const Json& data = reply.at("data");
    initFromCityJson(data.at("city"));
    co_await initModule(data);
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

void PlayerInfo::initFromCityJson(const Json& city) {
  if (const Json* times = member(city, "propertyLongValue"))
    if (const Json* login = member(*times, "LoginTime")) loadServerTime(login->to_number<int64_t>());
  Pd().SetName(jsonText(city.at("name")));
  Pd().SetLevel(city.at("level").to_number<int32_t>());
}

// First the city, of which the module calls back when it has taken it; then the activities, and the guides that the
// player has behind him.
Routine PlayerInfo::initModule(Json data) {
  const std::shared_ptr<IHotScriptGameDataManager> module = HotScriptClassMapping::GameDataManager.get();
  if (!module) co_return;
  const Json& city = data.at("city");
  module->LoadLocalData(Pd().userId());
  if (module->HasInitFromCityJson()) {
    const auto isDone = std::make_shared<bool>(false);
    const Callback<> onFinished([isDone] { *isDone = true; });
    co_await inTime(module->InitFromCityJson(city, onFinished), [isDone](RoutineHandle) { return *isDone; });
  }
  if (const auto& guides = HotScriptClassMapping::PlayerGuideManager) {
    std::vector<std::string> finished;
    if (const Json* all = member(city, "guides"))
      for (const Json& guide : all->as_array()) finished.push_back(jsonText(guide));
    const Json* texts = member(city, "propertyStringValue");
    const Json* step = texts ? member(*texts, "NowGuide") : nullptr;
    guides->InitPlayerGuide(finished, step ? jsonText(*step) : "");
  }
  co_await inTime(module->InitPlayerActivityData(data), [](RoutineHandle running) { return !running; });
}

// A module that never comes to an end must not hold the login for ever.
Routine PlayerInfo::inTime(Routine routine, std::function<bool(RoutineHandle)> isDone) {
  const RoutineHandle running = RunTimer::Instance().start(std::move(routine));
  const double limit = World::current().clock.exactUnscaledTime() + kModuleSeconds;
  co_await until([=] { return isDone(running) || World::current().clock.exactUnscaledTime() > limit; });
  if (isDone(running)) co_return;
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
