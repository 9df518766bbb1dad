#include "channels/Editions.h"

#include <algorithm>

#include "channels/PayParams.h"
#include "core/GameConfigManager.h"
#include "net/ServerInfo.h"
#include "net/XqProtocol.h"
#include "values/Json.h"

namespace Ostra {

namespace {

using Role = SubmitInfoParams;
constexpr int32_t bit(Role::Type type) { return 1 << type; }
constexpr int32_t kAllTypes =
    bit(Role::kLogin) | bit(Role::kCreatePlayer) | bit(Role::kEnterGame) | bit(Role::kLevelup) | bit(Role::kExit);

// Parameters of the request that registers an order. In "amount=Price", the parameter `amount` gets the order's Price.
constexpr const char* kOwnOrder = "body=ProductDesc subject=ProductName amount=Price passback=extension callbak=centre";
constexpr const char* kLntOrder =
    "roleID roleName roleLevel serverID serverName money=PriceMinute coin=coinNum productID=IAP "
    "productName=ProductName productDesc=ProductDesc extension device=sdk.Get_device imei=sdk.Get_imei "
    "token=sdk.Get_token userID=sdk.Get_userID username=sdk.Get_username channelID=sdk.Get_channelID "
    "subChannelID=sdk.Get_subChannelID sdkExtension=sdk.Get_sdkExtension sdkVersion=sdk.Get_sdkVersion "
    "osVersion=sdk.Get_osVersion commonData=sdk.Get_commonData packageVersion=sdk.Get_packageVersion";
constexpr const char* kLntOrderOnIos =
    "roleID roleName roleLevel serverID serverName money=PriceMinute coin=coinNum productID=IAP "
    "productName=ProductName productDesc=ProductDesc extension device=sdk.Get_device imei=sdk.Get_imei "
    "token=sdk.Get_token userID=sdk.Get_userID username=sdk.Get_username channelID=sdk.Get_channelID "
    "subChannelID=sdk.Get_subChannelID sdkExtension=sdk.Get_sdkExtension sdkVersion=sdk.Get_sdkVersion "
    "osVersion=sdk.Get_osVersion packageVersion=sdk.Get_packageVersion";

const Edition kEditions[] = {
    {
        .type = ChannelType::none_android,
        .channelId = "12210A4E0010020100",
        .platform = PlatformKind::Android,
        .sdk = "AosPaySDK",
        .paymentMethods =
            {
                {"ALiPayPay", "reply", "servlet/AliPayCreate", kOwnOrder},
                {"WeChatPay",
                    "reply.appid reply.partnerid reply.prepayid reply.package reply.noncestr reply.timestamp "
                    "reply.sign",
                    "servlet/WechatPayCreate", kOwnOrder},
            },
        .analytics = Edition::kProgress | Edition::kOrders,
    },
    {
        .type = ChannelType::none_ios,
        .channelId = "12200AJ33000000100",
        .platform = PlatformKind::Ios,
        .sdk = "IOSPaySDK",
        .hasBackButtonToLogin = false,
        .paymentMethods = {{"Pay", "IAP store roleID"}},
        .blocksFurtherPayments = true,
    },
    {
        .type = ChannelType::aoslnt,
        .channelId = "122100174010000200",
        .platform = PlatformKind::Android,
        .sdk = "LntSDK",
        .logout = "SwitchAcc",
        .reportsDevice = true,
        .quit = "",
        .reports = {{kAllTypes, "SubmitInfo",
            "dataType serverID serverName roleID roleName text:roleLevel vipLevel coinNum roleCTime"}},
        .paymentMethods = {{"Pay",
            "ProductName ProductDesc IAP Price ratio buyNum coinNum text:serverID serverName roleID roleName roleLevel "
            "vip reply.CporderID reply.orderID json.extension",
            "servlet/luntacreate", kLntOrder}},
        .analytics = Edition::kAll,
    },
    {
        .type = ChannelType::aoszj,
        .channelId = "122100040010000200",
        .platform = PlatformKind::Android,
        .sdk = "ZJSDK",
        .logout = "Logout",
        .change = "Login",
        .quit = "Quit",
        .reports = {{bit(Role::kLevelup), "ChangeLevel", "text:roleLevel '' text:serverID"}},
        .paymentMethods = {{"Pay", "ProductName ProductDesc roleID IAP PriceMinute extension"}},
        .analytics = Edition::kAll,
    },
    {
        .type = ChannelType::aostev,
        .channelId = "122020197010000100",
        .platform = PlatformKind::Android,
        .sdk = "TEVSDK",
        .logout = "Logout",
        .logsOutToChangeAccount = false,
        .change = "ChangeAccount",
        .personal = "Personal",
        .quit = "",
        .reports = {{bit(Role::kCreatePlayer), "GameCreatePlayer"}},
        .paymentMethods = {{"Pay", "value.orderid IAP ProductName Price CurrencyType ''", "servlet/TevCreate",
            "productID=ProductID uid=extension.a payAmount=PriceMinute activityId=extension.c "
            "activityItem=extension.d serverId=serverID"}},
    },
    {
        .type = ChannelType::aosvenn,
        .channelId = "122100154010000200",
        .platform = PlatformKind::Android,
        .sdk = "VennSDK",
        .logout = "Logout",
        .change = "Login",
        .quit = "Quit",
        .reports = {{kAllTypes, "SubmitInfo",
            "dataType serverID serverName roleID roleName text:roleLevel coinNum roleCTime roleCTime vipLevel"}},
        .paymentMethods = {{"Pay",
            "ProductID ProductName ProductDesc IAP float:PriceMinute ratio buyNum 0 text:serverID serverName roleID "
            "roleName roleLevel servlet.RvPay vip CurrencyType extension"}},
        .analytics = Edition::kAll,
    },
    {
        .type = ChannelType::aosykpla,
        .channelId = "122100184010000200",
        .platform = PlatformKind::Android,
        .sdk = "QuickSDK",
        .logout = "Logout",
        .change = "Login",
        .newUser = "GameRegistered",
        .reports =
            {
                {kAllTypes, "SubmitInfo", "roleID roleName text:roleLevel serverName vipLevel"},
                {bit(Role::kLogin), "GameStart"},
                {bit(Role::kLevelup), "Levelup", "roleLevel"},
            },
        .paymentMethods = {{"Pay", "ProductName IAP Price orderID extension roleID roleName roleLevel serverName vip"}},
        .analytics = Edition::kAll,
    },
    {
        .type = ChannelType::ioslnt,
        .channelId = "122000170000000200",
        .platform = PlatformKind::Ios,
        .sdk = "LntSDK",
        .logout = "Logout",
        .change = "Login",
        .reportsDevice = true,
        .reports = {{bit(Role::kLogin) | bit(Role::kCreatePlayer) | bit(Role::kLevelup), "SubmitInfo",
            "dataType roleID roleName text:roleLevel changeTime text:serverID serverName vipLevel text:roleCTime"}},
        .paymentMethods = {{"Pay",
            "roleID roleName roleLevel text:serverID serverName reply.orderID IAP ProductName ProductDesc PriceMinute "
            "json.extension coinNum",
            "/servlet/luntaioscreate", kLntOrderOnIos}},
        .analytics = Edition::kOrders,
    },
    {
        .type = ChannelType::ioszj,
        .channelId = "122000040000000200",
        .platform = PlatformKind::Ios,
        .sdk = "ZJSDK",
        .logout = "Logout",
        .change = "Login",
        .paymentMethods = {{"Pay", "IAP Price extension"}},
    },
    {
        .type = ChannelType::iostev,
        .channelId = "122020197000000100",
        .platform = PlatformKind::Ios,
        .sdk = "TEVSDK",
        .logout = "Logout",
        .logsOutToChangeAccount = false,
        .change = "ChangeAccount",
        .personal = "Personal",
        .reports = {{bit(Role::kCreatePlayer), "GameCreatePlayer"}},
        .paymentMethods = {{"Pay", "value.orderid IAP ProductName ProductDesc Price CurrencyType", "servlet/TevCreate",
            "productID=IAP uid=extension.a payAmount=PriceMinute activityId=extension.c activityItem=extension.d "
            "serverId=serverID"}},
    },
};

template <class Take>
void eachWord(std::string_view words, const Take& take) {
  while (!words.empty()) {
    const size_t end = std::min(words.find(' '), words.size());
    take(words.substr(0, end));
    words.remove_prefix(std::min(end + 1, words.size()));
  }
}

}  // namespace

const Edition* Edition::find(ChannelType type) {
  const Edition* const found = std::ranges::find(kEditions, type, &Edition::type);
  return found == std::end(kEditions) ? nullptr : found;
}

// --- Words.

std::string SDKValueResolver::servlet(std::string_view path) {
  constexpr std::string_view kServices = "dwr/{0}";
  std::string address = GameConfigManager::Instance().CurrentServerPath;
  const size_t end = address.find(kServices);
  return end == std::string::npos ? address : address.replace(end, kServices.size(), path);
}

Value SDKValueResolver::replied(std::string_view kind, std::string_view member) const {
  const Json answer = parseJson(reply, "the account centre's answer to an order");
  const Json& value = answer.at(member);
  if (kind == "json") return writeJson(value);
  return kind == "value" ? jsonText(value) : std::string(value.as_string());
}

Value SDKValueResolver::operator[](std::string_view word) const {
  if (word == "''") return std::string();
  if (word == "0") return 0;
  if (word == "reply") return reply;
  if (word == "centre") {
    const std::string address = servlet("");
    return address.substr(0, address.find_last_not_of('/') + 1);
  }
  if (word == "store") {  // the game server's URL for payments on iOS
    const ServerInfo* const server = ServerInfo::Current();
    std::string address = server ? server->URL : "";
    for (size_t at = 0; (at = address.find("dwr", at)) != std::string::npos;) address.replace(at, 3, "servlet/IOSPay");
    return address;
  }
  const size_t end = word.find_first_of(".:");
  if (end != std::string_view::npos) {
    const std::string_view kind = word.substr(0, end), rest = word.substr(end + 1);
    if (kind == "text") return (*this)[rest].text();
    if (kind == "float") return static_cast<float>(valueNumber((*this)[rest]).value_or(0));
    if (kind == "reply" || kind == "value" || kind == "json") return replied(kind, rest);
    if (kind == "servlet") return servlet("servlet/" + std::string(rest));
    if (kind == "sdk") return deviceSDKs().call(edition_.sdk, std::string(rest), {});
    if (kind == "extension")
      return jsonText(parseJson((*this)["extension"].as<std::string>(), "the extension of an order").at(rest));
  }
  if (!type_.field(word))
    throw Error("{} has no field '{}'. See the comment on SDKValueResolver in Editions.h.", type_.name(), word);
  return type_.get(record_, word);
}

SDKArguments SDKValueResolver::arguments(std::string_view words) const {
  SDKArguments told;
  eachWord(words, [&](std::string_view word) { told.emplace_back(word, (*this)[word]); });
  return told;
}

std::string SDKValueResolver::query(std::string_view words) const {
  std::string all;
  eachWord(words, [&](std::string_view word) {
    const size_t end = word.find('=');
    const Value value = (*this)[end == std::string_view::npos ? word : word.substr(end + 1)];
    const std::string text = value.is<float>() ? fmt::format("{:.7g}", value.as<float>()) : value.text();
    all += fmt::format("{}{}={}", all.empty() ? '?' : '&', word.substr(0, end), XqProtocol::encodePercent(text));
  });
  return all;
}

}  // namespace Ostra
