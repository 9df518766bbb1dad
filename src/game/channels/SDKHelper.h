#pragma once

#include <string>

#include "core/EventHelper.h"
#include "objects/Component.h"

namespace Ostra {

// Receives the messages of the publisher's SDK and raises them as events. Its object has the name of the SDK. The text
// of an event comes from the SDK.
class SDKHelper : public Component {
public:
  Event<std::string> OnLoginSuccess, OnLoginFail, OnLogoutSuccess, OnLogoutFail, OnPaySuccess, OnPayFail,
      OnChangeAccountSuccess, OnChangeAccountFail, OnUploadOnlineTime;

  template <Event<std::string> SDKHelper::*event>
  void hear(std::string text) {
    EventHelper::Do(this->*event, text);
  }
};

}  // namespace Ostra
