#include "channels/PayHelper.h"

#include <charconv>
#include <chrono>

#include "account/PlayerInfo.h"
#include "assets/AssetItemManagers.h"
#include "channels/Channel.h"
#include "channels/ChannelEvents.h"
#include "core/RunPlatformHelper.h"
#include "state/CityPropertyValueData.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"
#include "tables/payTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

// The `extension` of an order. It tells the server which player gets which product.
struct JsonTest {
  int64_t a = 0;        // the player's id
  std::string b, c, d;  // b: id of the product in the table pay; c: the activity; d: the activity's item
  Json e;               // additional data for payment providers on Android
};

// Data for payment providers on Android. The fields are 1 (always), the account's id, the player's level, the server's
// name, the number of gems, the id of the edition, the price, the code of the currency, and the order's id.
struct JsonTestAndroid {
  int32_t b = 1;
  std::string c;
  int32_t d = 0;
  std::string e;
  double f = 0;
  std::string g;
  double h = 0;
  int32_t i = 0;
  std::string j;
};

namespace {

int32_t currencyCode(std::string_view currency) { return currency == "USD" ? 2 : currency == "EUR" ? 3 : 1; }

Global<WallTime> lastOrder;

// Returns a unique id for an order. It contains the time in whole seconds. If an earlier order has the same time, the
// new order gets the next free second.
std::string newOrderID(const std::string& roleID) {
  using std::chrono::seconds;
  *lastOrder = std::max<WallTime>(std::chrono::floor<seconds>(session().serverNow()), *lastOrder + seconds(1));
  return TimeHelper::FormatDate(*lastOrder, "yyyy_MM_dd_HH_mm_ss") + "_" + roleID;
}

void handleOnPaySuccess(std::string);
void handleOnPayFail(std::string why);

void stopListening() {
  ChannelEvents::Instance().OnPaySuccess -= &handleOnPaySuccess;
  ChannelEvents::Instance().OnPayFail -= &handleOnPayFail;
}
void handleOnPaySuccess(std::string) { stopListening(); }
void handleOnPayFail(std::string why) {
  stopListening();
  if (!why.empty()) screens().Alert("", why);
}

void startPayment(const PayParams& order) {
  stopListening();
  ChannelEvents::Instance().OnPaySuccess += &handleOnPaySuccess;
  ChannelEvents::Instance().OnPayFail += &handleOnPayFail;
  Channel::Instance()->Pay(order);
}

}  // namespace

double PayParams::exactPrice() const {
  const std::string text = fmt::format("{:.7g}", Price);
  double price = 0;
  std::from_chars(text.data(), text.data() + text.size(), price);
  return price;
}

SubmitInfoParams::SubmitInfoParams(int32_t type)
    : dataType(type),
      roleID(std::to_string(player().UserLongId())),
      roleName(player().name()),
      roleLevel(player().level()),
      roleCTime(GameData::CityPropertyValueData::Instance().GetLongValue(CityPropertyValueType::CreateTime)),
      vipLevel(std::to_string(VipData::Instance().VipLevel())),
      changeTime(std::to_string(TimeHelper::GetCurrentTimeUnix())) {
  userID = std::to_string(player().userId());
  if (const ServerInfo* const server = player().CurServerInfo()) {
    serverID = server->Id;
    serverName = server->Name;
  }
}

PayParams PayHelper::orderOf(const payTableItem& row, const std::string& activityId, const std::string& itemid) {
  constexpr float kHundredth = 100;
  PayParams order{.ProductID = row.ListID,
      .ProductName = textOf(row.NameTextID),
      .ProductDesc = textOf(row.InfoTextID),
      .IAP = row.PayID_Alias,
      .CurrencyType = row.Currency,
      .PriceMinute = row.CostNumber,
      .Price = static_cast<float>(row.CostNumber) / kHundredth,
      .coinNum = row.ResNumber,
      .userID = std::to_string(player().userId()),
      .roleID = std::to_string(player().UserLongId()),
      .roleName = player().name(),
      .roleLevel = player().level(),
      .vip = std::to_string(player().Vip_Level())};
  if (order.Price > 0) order.ratio = toInt(static_cast<float>(order.coinNum) / order.Price);
  if (const ServerInfo* const server = player().CurServerInfo()) {
    order.serverID = server->Id;
    order.serverName = server->Name;
  }
  order.orderID = newOrderID(order.roleID);

  JsonTest extension{player().UserLongId(), order.ProductID, activityId, itemid};
  if (RunPlatformHelper::IsAndroid())
    extension.e = TypeConverter<JsonTestAndroid>::write({.c = order.userID,
        .d = order.roleLevel,
        .e = order.serverName,
        .f = static_cast<double>(order.coinNum),
        .g = Channel::Instance()->GetChannelID(),
        .h = order.exactPrice(),
        .i = currencyCode(order.CurrencyType),
        .j = order.orderID});
  order.extension = writeJson(TypeConverter<JsonTest>::write(extension));
  return order;
}

void PayHelper::Pay(
    const std::string& payListID, const std::string&, const std::string& activityId, const std::string& itemid) {
  const payTableItem* const row = ExcelData::GetpayTableItem(payListID);
  if (!row) return;  // GetpayTableItem has logged the missing row
  const PayParams order = orderOf(*row, activityId, itemid);
  if (Channel::Instance()->GetChannelType() != "none_android") return startPayment(order);
  screens().Show("Dialog_PayStyle", Callback<int32_t>([order](int32_t style) {
    PayParams chosen = order;
    chosen.PayType = style;
    startPayment(chosen);
  }));
}

bool PayHelper::CanPay() {
  return Channel::Instance()->CanPay() && !GetPayTableItemsByAction(PayActionType::Empty).empty();
}

// --- Products.

std::vector<PayHelper::Row> PayHelper::GetPayTableItemsByAction(
    const std::string& actionType, const std::string& channel) {
  std::vector<Row> rows;
  for (const payTableItem& row : ExcelData::GetpayDic())
    if (row.Action == actionType && row.ChannelID == channel) rows.push_back(std::make_shared<payTableItem>(row));
  return rows;
}
std::vector<PayHelper::Row> PayHelper::GetPayTableItemsByAction(const std::string& actionType) {
  return GetPayTableItemsByAction(actionType, Channel::Instance()->GetChannelID());
}
PayHelper::Row PayHelper::GetPayTableItemByAction(const std::string& actionType, const std::string& channel) {
  const std::vector<Row> rows = GetPayTableItemsByAction(actionType, channel);
  return rows.empty() ? nullptr : rows.front();
}
PayHelper::Row PayHelper::GetPayTableItemByAction(const std::string& actionType) {
  return GetPayTableItemByAction(actionType, Channel::Instance()->GetChannelID());
}

std::shared_ptr<Sprite> PayHelper::GetMoneySprite(const std::string& costType) {
  return iconOf(IconType::ChargeIcon, "Icon_" + costType);
}

const MemberTable<JsonTest> kJsonTest = Members<&JsonTest::a, &JsonTest::b, &JsonTest::c, &JsonTest::d, &JsonTest::e>{};
const MemberTable<JsonTestAndroid> kJsonTestAndroid =
    Members<&JsonTestAndroid::b, &JsonTestAndroid::c, &JsonTestAndroid::d, &JsonTestAndroid::e, &JsonTestAndroid::f,
        &JsonTestAndroid::g, &JsonTestAndroid::h, &JsonTestAndroid::i, &JsonTestAndroid::j>{};

const MemberTable<PayParams> kPayParams = Members<&PayParams::PayType, &PayParams::ProductID, &PayParams::ProductName,
    &PayParams::ProductDesc, &PayParams::IAP, &PayParams::CurrencyType, &PayParams::PriceMinute, &PayParams::Price,
    &PayParams::ratio, &PayParams::buyNum, &PayParams::coinNum, &PayParams::serverID, &PayParams::serverName,
    &PayParams::userID, &PayParams::roleID, &PayParams::roleName, &PayParams::roleLevel, &PayParams::vip,
    &PayParams::orderID, &PayParams::extension>{};
const MemberTable<SubmitInfoParams> kSubmitInfoParams = Members<&SubmitInfoParams::dataType,
    &SubmitInfoParams::serverID, &SubmitInfoParams::serverName, &SubmitInfoParams::userID, &SubmitInfoParams::userName,
    &SubmitInfoParams::payLevel, &SubmitInfoParams::roleID, &SubmitInfoParams::roleName, &SubmitInfoParams::roleLevel,
    &SubmitInfoParams::extension, &SubmitInfoParams::roleCTime, &SubmitInfoParams::coinNum, &SubmitInfoParams::vipLevel,
    &SubmitInfoParams::changeTime>{};

const MemberTable<PayHelper> kPayHelper =
    Members<taking<const std::string&, const std::string&>(&PayHelper::GetPayTableItemsByAction),
        taking<const std::string&>(&PayHelper::GetPayTableItemsByAction),
        taking<const std::string&, const std::string&>(&PayHelper::GetPayTableItemByAction),
        taking<const std::string&>(&PayHelper::GetPayTableItemByAction), &PayHelper::GetMoneySprite, &PayHelper::CanPay,
        &PayHelper::Pay>{};
const MemberTable<PayActionType> kPayActionType = Members<&PayActionType::Empty, &PayActionType::Haojiao,
    &PayActionType::Tequan, &PayActionType::MonthCard, &PayActionType::MonthCard2, &PayActionType::Growth,
    &PayActionType::Growth2, &PayActionType::RmbShop, &PayActionType::Gift>{};
const MemberTable<PayCostType> kPayCostType = Members<&PayCostType::Rmb, &PayCostType::USD>{};

}  // namespace Ostra
