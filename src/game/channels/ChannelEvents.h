#pragma once

#include <string>

#include "core/Singletons.h"
#include "world/Event.h"

namespace Ostra {

// The events that a publisher's SDK reports. The text of an event comes from the SDK.
class ChannelEvents : public Singleton<ChannelEvents> {
public:
  // OnInitSuccess and OnInitFail are never raised. Scripts may listen to them.
  Event<> OnInitSuccess, OnLogoutSuccess;
  Event<std::string> OnInitFail, OnLoginFail, OnLogoutFail, OnPaySuccess, OnPayFail;
  // The text is the SDK's login token. The account centre needs it for the login.
  Event<std::string> OnLoginSuccess;
};

}  // namespace Ostra
