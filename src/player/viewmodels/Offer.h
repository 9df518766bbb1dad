#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "net/messages/ServerRecords.h"
#include "rules/Step.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"
#include "values/Value.h"

// What the player has, can have and waits for, looked up, priced and put into words: screens only lay it out.
namespace Ostra {

// A line of a price or a gain, as it is shown. What is reckoned with is a rules::Price.
struct CostLine {
  std::shared_ptr<Sprite> icon;
  int32_t num = 0;
  bool isEnough = false;
  int32_t has = -1;  // the player, of what is a price; -1 of what he gains
  std::string name;  // of a gain
  int32_t quality = 0;
  std::string group, listID;  // as item boxes take it

  static std::vector<CostLine> of(const std::vector<rules::Price>& prices);
  static std::vector<CostLine> ofReq(std::string_view reqListID);  // a row of the table; none for an empty id
  static std::vector<CostLine> asGains(std::vector<CostLine> lines);
};

// Whatever has a picture and a name: a hero, an item, an answer.
struct DisplayItem {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t quality = 0, num = 0;
  std::string missing;  // why it doesn't count now; empty: it does
};

// What the player may take for a price.
struct Offer {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  std::string time;  // how long it takes; empty: it stands at once
  std::vector<CostLine> costs;
  int32_t held = 0, most = 0;  // how many the player has, and may have or needs
  std::string missing;         // why it can't be had now; empty: it can

  bool canPay() const { return std::ranges::all_of(costs, &CostLine::isEnough); }
  void needs(bool isMet, std::string_view textId, const ValueList& arguments = {});  // says the first that isn't met
};

// What goes on for a while. Without a `tid` there is none.
struct Work {
  std::string tid, name;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  int32_t left = 0, total = 1;  // seconds
  std::string time;             // that is left
  std::vector<CostLine> costs;  // to end it now
  std::string missing;          // why that can't be; empty: it can

  void setTime(int32_t secondsLeft, int32_t secondsInAll);
  void priceToEnd();  // in gems, for the time that is left
};

struct DisplayItems {
  static DisplayItem of(const std::string& group, const std::string& type);  // "Ite", "Ite_AP_1"
  static std::vector<CostLine> gains(const std::vector<QDNWDef::DefReq>& gains);

  static std::string duration(int32_t seconds);  // "8分40秒", "3小时5分", "1天"
  static void useItem(const std::string& listID, Callback<> done);
};

}  // namespace Ostra
