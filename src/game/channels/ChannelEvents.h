#pragma once

#include <string>

#include "core/Singletons.h"
#include "world/Event.h"

namespace Ostra {

// The events that a publisher's SDK reports. The texts come from the publisher.
class ChannelEvents : public Singleton<ChannelEvents> {
public:
  Event<> OnInitSuccess, OnLogoutSuccess;
  Event<std::string> OnInitFail, OnLoginFail, OnLogoutFail, OnPaySuccess, OnPayFail;
  Event<std::string> OnLoginSuccess;  // The text is the sign, which the account centre needs for the login.
};

}  // namespace Ostra
