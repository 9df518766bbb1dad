#include "../WebHandlers.h"
#include "tables/payTableItem.h"

// Purchases with real money, but without a payment provider: the player isn't charged. These requests create an order.
// The message C2S_Charge then delivers it.
namespace Ostra {

namespace {

std::string place(const WebRequest& request, const std::string& longId, const std::string& item) {
  const int64_t player = PlayerId::read(longId);
  if (!request.cities.has(PlayerId::of(player)) || !request.cities.tables().get<payTableItem>().find(item))
    throw Refusal("The order of '{}' failed: there is no such player or product", item);
  return request.cities.orders.add(player, item);
}

// The parameter is {"a": the player's long id, "b": the id of a row in the table pay, ...}.
std::string order(const WebRequest& request, std::string_view parameter) {
  const Json wanted = parseJson(request.text(parameter), "an order");
  return place(request, jsonText(wanted.at("a")), jsonText(wanted.at("b")));
}

Json alipay(const WebRequest& request) { return Json(order(request, "passback")); }

Json wechat(const WebRequest& request) {
  return {{"prepayid", order(request, "passback")}, {"appid", ""}, {"partnerid", ""}, {"package", ""}, {"noncestr", ""},
      {"timestamp", ""}, {"sign", ""}};
}

Json lunta(const WebRequest& request) {
  const std::string made = order(request, "extension");
  return {{"CporderID", made}, {"orderID", made}, {"extension", request.text("extension")}};
}

// Some clients send the app shop's id of the product. The table pay has this id in the column PayID_Alias.
Json tev(const WebRequest& request) {
  std::string item = request.text("productID");
  for (const payTableItem& row : request.cities.tables().get<payTableItem>())
    if (row.PayID_Alias == item) {
      item = std::string(row.ListID);
      break;
    }
  return {{"orderid", place(request, request.text("uid"), item)}};
}

const WebHandlers kOrders = {
    {"AliPayCreate", &alipay},
    {"RvPay", &lunta},
    {"TevCreate", &tev},
    {"WechatPayCreate", &wechat},
    {"luntacreate", &lunta},
    {"luntaioscreate", &lunta},
};

}  // namespace
}  // namespace Ostra
