#include "channels/NoSDKChannels.h"

#include "channels/GameAnalytics.h"
#include "core/GameConfigManager.h"
#include "core/RunPlatformHelper.h"
#include "state/PlayerData.h"

namespace Ostra::none_android {

void Channel_Android_NoSDK::NewGameObject_DonotDestroyOnLoadScript() {
  const std::string& appId = GameConfigManager::Instance().AnalyticsAppId;
  if (!RunPlatformHelper::IsAndroid() || appId.empty()) return;
  analytics_ = deviceSDKs().gameAnalytics();
  tell(&GameAnalytics::start, appId, GetChannelID());
  tell(&GameAnalytics::setAccount, "-1");
}

template <class Method, class... A>
void Channel_Android_NoSDK::tell(Method method, const A&... what) const {
  if (analytics_) (*analytics_.*method)(what...);
}

void Channel_Android_NoSDK::handleOnLevelup() {
  tell(&GameAnalytics::setLevel, GameData::PlayerData::Instance().level());
}
void Channel_Android_NoSDK::handleOnChangeUserID(int64_t userId) {
  tell(&GameAnalytics::setAccount, std::to_string(userId));
}
void Channel_Android_NoSDK::handleOnChangeOnChangeServer(std::string server) {
  tell(&GameAnalytics::setGameServer, server);
}
void Channel_Android_NoSDK::hanleOnGemReceived(std::string origin, double num) {
  tell(&GameAnalytics::rewardCurrency, num, origin);
}
void Channel_Android_NoSDK::hanleOnGemConsume(std::string origin, int32_t group, double num) {
  tell(&GameAnalytics::purchaseItem, origin, group, num);
}
void Channel_Android_NoSDK::handleOnCustomizeEvent(std::string label, ValueMap dic) {
  tell(&GameAnalytics::customEvent, label, dic);
}

}  // namespace Ostra::none_android
