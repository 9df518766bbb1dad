#include "channels/SDKHelper.h"

#include "reflection/Type.h"

namespace Ostra {

// Native code for Android and iOS passes these names to OperatingSystem::message.
const MemberTable<SDKHelper> kSDKHelper = {
    {"LoginSuccess", &SDKHelper::hear<&SDKHelper::OnLoginSuccess>},
    {"LoginFail", &SDKHelper::hear<&SDKHelper::OnLoginFail>},
    {"LogoutSuccess", &SDKHelper::hear<&SDKHelper::OnLogoutSuccess>},
    {"LogoutFail", &SDKHelper::hear<&SDKHelper::OnLogoutFail>},
    {"PaySuccess", &SDKHelper::hear<&SDKHelper::OnPaySuccess>},
    {"PayFail", &SDKHelper::hear<&SDKHelper::OnPayFail>},
    {"ChangeAccountSuccess", &SDKHelper::hear<&SDKHelper::OnChangeAccountSuccess>},
    {"ChangeAccountFail", &SDKHelper::hear<&SDKHelper::OnChangeAccountFail>},
    {"UploadOnlineTime", &SDKHelper::hear<&SDKHelper::OnUploadOnlineTime>},
};

}  // namespace Ostra
