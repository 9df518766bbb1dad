#include "channels/SDKSimulator.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "app/Preferences.h"
#include "channels/Channel.h"
#include "channels/Editions.h"
#include "channels/PayHelper.h"
#include "net/HttpMessage.h"
#include "net/Messages.h"
#include "net/XqProtocol.h"
#include "net/messages/City.h"
#include "state/Gains.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/payTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/Offer.h"

namespace Ostra {

namespace {

std::string textIn(const SDKArguments& arguments, std::initializer_list<std::string_view> names) {
  for (const auto& [name, value] : arguments)
    if (std::ranges::count(names, name) > 0) return value.text();
  return {};
}

// Returns the JSON that tells the server which player gets which product. Some editions don't pass it to the SDK. Then
// it is built from the player's id and the product.
std::string extensionOf(const SDKArguments& arguments) {
  if (const std::string extension = textIn(arguments, {"extension"}); !extension.empty()) return extension;
  const std::string product = textIn(arguments, {"IAP"});
  for (const payTableItem& row : ExcelData::GetpayDic())
    if (row.PayID_Alias == product && row.ChannelID == Channel::Instance()->GetChannelID())
      return writeJson(JsonObject{{"a", textIn(arguments, {"roleID"})}, {"b", row.ListID.view()}});
  throw Error("No row of the table pay has the product '{}' for this edition", product);
}

std::string keyOfPlayer() { return fmt::format("AgreedOrders.{}", player().UserLongId()); }

}  // namespace

void SDKSimulator::install() {
  deviceSDKs().call = [this](const std::string& sdk, const std::string& method, const SDKArguments& arguments) {
    return call(sdk, method, arguments);
  };
  deviceSDKs().remind = [](const std::vector<Reminder>& reminders, int32_t) {
    for (const Reminder& each : reminders)
      Log::info("A phone would show this reminder in {}: {}. {}", DisplayItems::duration(each.seconds), each.title,
          each.text);
  };
  PlayerInfo::Instance().OnLogin += {this, &SDKSimulator::handleOnLogin};
}

Value SDKSimulator::call(const std::string& sdk, const std::string& method, const SDKArguments& arguments) {
  if (method == "Login") screens().Show("Panel_Login", "publisher");
  if (method == "ChangeAccount") service<OperatingSystem>().message(sdk, "ChangeAccountSuccess", "");
  if (method == "Quit") service<OperatingSystem>().quit();
  if (method == "Pay" || method == "ALiPayPay" || method == "WeChatPay") startPayment(sdk, arguments);
  return {};
}

// --- Payment.

void SDKSimulator::startPayment(const std::string& sdk, const SDKArguments& arguments) {
  const std::string order =
      textIn(arguments, {"reply", "reply.prepayid", "reply.CporderID", "reply.orderID", "value.orderid"});
  if (!order.empty()) return confirmPayment(sdk, order);
  HttpMessage::RequestHttp(
      SDKValueResolver::servlet("servlet/RvPay") + "?extension=" + XqProtocol::encodePercent(extensionOf(arguments)),
      HttpMethods::Get, "",
      [this, sdk](const std::string& answer) {
        confirmPayment(sdk, jsonText(parseJson(answer, "the answer to an order").at("orderID")));
      },
      [sdk](const HttpMessage&) { service<OperatingSystem>().message(sdk, "PayFail", textOf("UI_Pay_NoOrder")); });
}

void SDKSimulator::confirmPayment(const std::string& sdk, const std::string& order) {
  screens().Confirm(textOf("UI_Pay_Title"), textOf("UI_Pay_Pretended"), [this, sdk, order](bool agrees) {
    if (!agrees) return void(service<OperatingSystem>().message(sdk, "PayFail", ""));
    Orders all = undelivered();
    all.push_back(order);
    saveUndelivered(all);
    deliver(order, [sdk, order] { service<OperatingSystem>().message(sdk, "PaySuccess", order); });
  });
}

void SDKSimulator::deliver(const std::string& order, const Callback<>& done) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  Ostra::ask<Gains>(C2S_Charge{order}, "", 0, [order, done](const Gains& gains) {
    Orders left = undelivered();
    std::erase(left, order);
    saveUndelivered(left);
    showRewards(gains);
    done();
  });
}

void SDKSimulator::handleOnLogin() {
  for (const std::string& order : undelivered()) deliver(order, [] {});
}

SDKSimulator::Orders SDKSimulator::undelivered() {
  Orders orders;
  const Json kept = parseJson(service<Preferences>().getText(keyOfPlayer(), "[]"), "the undelivered orders");
  for (const Json& order : kept.as_array()) orders.push_back(jsonText(order));
  return orders;
}

void SDKSimulator::saveUndelivered(const Orders& orders) {
  service<Preferences>().setText(keyOfPlayer(), writeJson(TypeConverter<Orders>::write(orders)));
  service<Preferences>().save();
}

}  // namespace Ostra
