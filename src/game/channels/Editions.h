#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/Platform.h"
#include "channels/DeviceSDKs.h"
#include "channels/SDKConfigManager.h"
#include "values/Type.h"

namespace Ostra {

// By what editions differ. Each is a row in Editions.cpp. What an SDK's method is told are words: see SDKWords.
struct Edition {
  ChannelType type;
  const char* channelId;
  PlatformKind platform;  // where its SDK is. Elsewhere each edition logs in with accounts of the game's own
  const char* sdk;        // its name there

  // The publisher's own login. Without a way out of it there is none.
  const char* logout = nullptr;
  bool changingLogsOut = true;     // who wants another account is logged out first
  const char* change = nullptr;    // and then this
  const char* newUser = nullptr;   // hears of an account that was made just now
  bool isToldOfDevice = false;     // the account centre hears on what people play, the SDK how long
  const char* personal = nullptr;  // the publisher's pages about the player
  const char* quit = nullptr;      // the back key. Empty: nothing; none: the game asks whether to leave
  bool namingLeadsBack = true;     // from the naming screen to the login

  // What it hears of the role, and when: a bit for each SubmitInfoParams::Type.
  struct Report {
    int32_t when;
    const char *method, *arguments = "";
  };
  std::vector<Report> reports;

  // How an order is paid, by PayParams::PayType.
  struct Route {
    const char *method, *arguments;
    const char* servlet = nullptr;  // of the account centre, which keeps the order first; none: the SDK does
    const char* query = "";         // what that is told: name=word, or a word that is its own name
  };
  std::vector<Route> routes;
  bool paysOneByOne = false;  // the next one when the store has answered

  enum Analytics : int32_t { kPlay = 1, kOrders = 2, kPayments = 4, kAll = 7 };
  int32_t analytics = 0;  // what the analysis of the game hears of

  static const Edition* find(ChannelType type);
};

// What the words of these rows stand for: the fields of an order, or of what is reported; and
//
//   reply.orderID, json.extension   what the account centre said of the order, as a text or as JSON
//   extension.a                     what the order's own extension says
//   sdk.Get_imei                    what the SDK says of the device
//   servlet.RvPay, centre           addresses of the account centre; store: of the game server, for paid orders
//   text:roleLevel, float:Price     a field, as another kind of value
//   '', 0                           these themselves
class SDKWords {
public:
  template <class Record>
  SDKWords(const Edition& edition, const Record& record)
      : edition_(edition), type_(typeOf<Record>()), record_(&record) {}
  std::string reply;

  Value operator[](std::string_view word) const;
  SDKArguments arguments(std::string_view words) const;
  std::string query(std::string_view words) const;  // "?name=value&...", encoded

  static std::string servlet(std::string_view path);  // its address

private:
  Value replied(std::string_view member, bool asJson) const;

  const Edition& edition_;
  const Type& type_;
  const void* record_;
};

}  // namespace Ostra
