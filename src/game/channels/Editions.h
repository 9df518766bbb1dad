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
  // Platform of its SDK. On other platforms, the player logs in with an account of the game.
  PlatformKind platform;
  const char* sdk;  // name of the SDK

  // The publisher's own login. The texts are names of SDK methods. `logout` null: the publisher has no login.
  const char* logout = nullptr;
  bool logsOutToChangeAccount = true;  // a player who changes the account is logged out first
  const char* change = nullptr;    // called to change the account
  const char* newUser = nullptr;   // called after a new account was created
  bool reportsDevice = false;  // the client reports the device to the account centre, and the time online to the SDK
  const char* personal = nullptr;  // opens the publisher's pages about the player
  // Method for the back key; empty: the key does nothing; null: the game asks whether to quit.
  const char* quit = nullptr;
  bool hasBackButtonToLogin = true;  // the naming screen has a back button to the login

  // Reports about the player that the client sends to the SDK. `when` is a bit mask: bit n stands for the
  // SubmitInfoParams::Type n.
  struct Report {
    int32_t when;
    const char *method, *arguments = "";
  };
  std::vector<Report> reports;

  // The payment methods. PayParams::PayType is an index in this list.
  struct PaymentMethod {
    const char *method, *arguments;
    // Servlet of the account centre that registers the order first; null: the order goes directly to the SDK.
    const char* servlet = nullptr;
    const char* query = "";  // parameters of the servlet, as name=word, or only the word if the name is the same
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
//   reply.orderID, json.extension   field of this answer, as a text or as JSON
//   extension.a                     field of the order's own extension
//   sdk.Get_imei                    value that this method of the SDK returns
//   centre, servlet.RvPay           address of the account centre, and of one of its servlets
//   store                           address of the game server's servlet for paid orders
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
  std::string query(std::string_view words) const;  // "?name=value&...", encoded

  static std::string servlet(std::string_view path);  // returns the address of this servlet

private:
  Value replied(std::string_view member, bool asJson) const;

  const Edition& edition_;
  const Type& type_;
  const void* record_;
};

}  // namespace Ostra
