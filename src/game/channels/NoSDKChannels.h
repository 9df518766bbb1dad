#pragma once

#include <memory>

#include "channels/Channel.h"

namespace Ostra {

class GameAnalytics;

namespace none_android {

// On a device, what the player does goes to the game-analytics SDK.
class Channel_Android_NoSDK : public Channel {
public:
  using Channel::Channel;

protected:
  void NewGameObject_DonotDestroyOnLoadScript() override;
  void handleOnLevelup() override;
  void handleOnChangeUserID(int64_t userId) override;
  void handleOnChangeOnChangeServer(std::string server) override;
  void hanleOnGemReceived(std::string origin, double num) override;
  void hanleOnGemConsume(std::string origin, int32_t group, double num) override;
  void handleOnCustomizeEvent(std::string label, ValueMap dic) override;

private:
  template <class Method, class... A>
  void tell(Method method, const A&... what) const;

  std::shared_ptr<GameAnalytics> analytics_;  // none on other platforms
};

}  // namespace none_android

namespace none_ios {

class Channel_IOS_NoSDK : public Channel {
public:
  using Channel::Channel;
};

}  // namespace none_ios
}  // namespace Ostra
