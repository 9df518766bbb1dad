#pragma once

#include <string>

#include "core/EventHelper.h"
#include "objects/Component.h"

namespace Ostra {

// Stands on the object that is named like the publisher's SDK, and hears what that says. The texts are the publisher's
// own.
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
