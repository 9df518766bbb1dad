#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/Platform.h"
#include "channels/DeviceSDKs.h"
#include "channels/SDKConfigManager.h"
#include "reflection/Type.h"

namespace Ostra {

// The differences between the editions of the client. Each edition is a row in Editions.cpp. `arguments` and `query`
// contain words that SDKValueResolver replaces by values.
struct Edition {
  ChannelType type;
  const char* channelId;
  // The platform on which the SDK exists. On other platforms, the player logs in with an account of the game.
  PlatformKind platform;
  const char* sdk;  // name of the publisher's SDK

  // SDK method that logs the player out; null: the SDK has no login, and the player uses an account of the game.
  const char* logout = nullptr;
  bool logsOutToChangeAccount = true;  // before the player changes the account, the old account is logged out
  const char* change = nullptr;   // SDK method that opens the SDK's login, so that the player can change the account
  const char* newUser = nullptr;  // SDK method that is called after a new account was created
  bool reportsDevice = false;     // the client reports the device to the account centre, and the time online to the SDK
  const char* personal = nullptr;  // SDK method that opens the publisher's pages about the player
  // SDK method that is called for the back key; empty: nothing happens; null: the game asks whether to quit.
  const char* quit = nullptr;
  bool hasBackButtonToLogin = true;  // the naming screen has a back button to the login

  // A report about the player that the client sends to the SDK. `when` is a bit mask: bit n stands for the
  // SubmitInfoParams::Type n.
  struct PlayerReport {
    int32_t when;
    const char *method, *arguments = "";
  };
  std::vector<PlayerReport> reports;

  // A way to pay for an order. PayParams::PayType is an index in `paymentMethods`.
  struct PaymentMethod {
    const char *method, *arguments;
    // Servlet of the account centre that registers the order first; null: the order goes directly to the SDK.
    const char* servlet = nullptr;
    // Parameters of the request to the servlet. In "amount=Price roleID", the parameter `amount` is the order's Price,
    // and the parameter `roleID` is its roleID. See SDKValueResolver.
    const char* query = "";
  };
  std::vector<PaymentMethod> paymentMethods;
  bool blocksFurtherPayments = false;  // blocks further payments until the store has answered

  // Reports to the analytics SDK: the player's progress and use of gems, new orders, confirmed payments.
  enum Analytics : int32_t { kProgress = 1, kOrders = 2, kPayments = 4, kAll = 7 };
  int32_t analytics = 0;  // bit mask of Analytics

  static const Edition* find(ChannelType type);
};

// Resolves the words in the rows of Editions.cpp to values. A word is a field of the record (an order, or a report
// about the player), or one of these:
//
//   reply                           the account centre's answer to the order
//   reply.orderID                   field of the account centre's answer that must be a text
//   value.orderid, json.extension   field of the answer that is a text or a number; any field, as JSON
//   extension.a                     field of the order's `extension`, which is a JSON text
//   sdk.Get_imei                    value that this method of the SDK returns
//   centre, servlet.RvPay           address of the account centre, and of one of its servlets
//   store                           address of the game server's servlet for payments on iOS
//   text:roleLevel, float:Price     field, converted to another type
//   '', 0                           an empty text, the number 0
class SDKValueResolver {
public:
  template <class Record>
  SDKValueResolver(const Edition& edition, const Record& record)
      : edition_(edition), type_(typeOf<Record>()), record_(&record) {}
  std::string reply;  // the account centre's answer to the order; empty: the order isn't registered there

  Value operator[](std::string_view word) const;
  SDKArguments arguments(std::string_view words) const;
  // Returns the parameters of a request. For an order with the roleID 7 and the Price 6, "roleID amount=Price" becomes
  // "?roleID=7&amount=6".
  std::string query(std::string_view words) const;

  // Returns the address of a servlet of the account centre. `path`: such as "servlet/RvPay".
  static std::string servlet(std::string_view path);

private:
  Value replied(std::string_view kind, std::string_view member) const;

  const Edition& edition_;
  const Type& type_;
  const void* record_;
};

}  // namespace Ostra
