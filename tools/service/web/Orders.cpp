#include "../WebHandlers.h"
#include "tables/payTableItem.h"

// Orders without a payment provider: the player isn't charged. The message C2S_Charge pays them.
namespace Ostra {

namespace {

std::string place(const WebCall& call, const std::string& longId, const std::string& item) {
  const int64_t player = PlayerId::read(longId);
  if (!call.cities.has(PlayerId::of(player)) || !call.cities.tables().get<payTableItem>().find(item))
    throw Refusal("The order of '{}' failed: the player or the row of the table pay doesn't exist", item);
  return call.cities.orders.add(player, item);
}

// The parameter is {"a": the player's long id, "b": the row of the table pay, ...}.
std::string order(const WebCall& call, std::string_view parameter) {
  const Json wanted = parseJson(call.text(parameter), "an order");
  return place(call, jsonText(wanted.at("a")), jsonText(wanted.at("b")));
}

Json alipay(const WebCall& call) { return Json(order(call, "passback")); }

Json wechat(const WebCall& call) {
  return {{"prepayid", order(call, "passback")}, {"appid", ""}, {"partnerid", ""}, {"package", ""}, {"noncestr", ""},
      {"timestamp", ""}, {"sign", ""}};
}

Json lunta(const WebCall& call) {
  const std::string made = order(call, "extension");
  return {{"CporderID", made}, {"orderID", made}, {"extension", call.text("extension")}};
}

// Some app shops send their own product id: the column PayID_Alias.
Json tev(const WebCall& call) {
  std::string item = call.text("productID");
  for (const payTableItem& row : call.cities.tables().get<payTableItem>())
    if (row.PayID_Alias == item) {
      item = std::string(row.ListID);
      break;
    }
  return {{"orderid", place(call, call.text("uid"), item)}};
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
