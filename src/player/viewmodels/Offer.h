#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "net/messages/ServerRecords.h"
#include "rules/UpgradeTerms.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"
#include "values/Value.h"

// Data for screens: what the player has, can buy and is waiting for, with prices and texts. Screens only display it.
namespace Ostra {

// An entry in a price or gain, ready for display. Computations use rules::Price.
struct CostLine {
  std::shared_ptr<Sprite> icon;
  int32_t num = 0;
  bool isEnough = false;
  int32_t has = -1;  // for prices: the number that the player has; -1 for gains
  std::string name;  // name of the item; only set by DisplayItems::gains
  int32_t quality = 0;
  std::string group, listID;  // parameters for an item box that shows the entry

  static std::vector<CostLine> of(const std::vector<rules::Price>& prices);
  static std::vector<CostLine> ofReq(std::string_view reqListID);  // for a row of the table req; empty for an empty id
  static std::vector<CostLine> asGains(std::vector<CostLine> lines);
  // Returns the reason why the player can't pay this price, such as a storage that is too small for it, or the material
  // that is missing and where the player gets it; empty: the player can pay.
  static std::string missingIn(const std::vector<CostLine>& price);
};

// Anything with a picture and a name, e.g. a hero, an item or an answer.
struct DisplayItem {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t quality = 0, num = 0;
  std::string missing;  // the reason why it isn't available; empty: it is available
};

// Something that the player can get for a price.
struct Offer {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  // A detail such as the duration, or the current stage and the chance of success of an upgrade. May be empty.
  std::string time;
  std::vector<CostLine> costs;
  int32_t held = 0, most = 0;  // `held`: the number that the player has. `most`: the maximum or the required number.
  std::string missing;         // the reason why it isn't available; empty: it is available
  bool lacksOnlyCosts = false;  // true: `missing` says that the player can't pay `costs`, and all else is met

  bool canPay() const { return std::ranges::all_of(costs, &CostLine::isEnough); }
  // If the condition isn't met, sets `missing` to this text. Keeps the text of an earlier condition, but not the one of
  // needsCosts: the player must learn first what money can't solve.
  void needs(bool isMet, std::string_view textId, const ValueList& arguments = {});
  void needsFunction(std::string_view listID);  // the same for a row of the table Function_unlock; empty: no condition
  void needsCosts();                            // the same for the condition that the player can pay `costs`

private:
  void lacks(std::string reason);
};

// A job in progress. An empty `tid` means that there is none.
struct Work {
  std::string tid, name;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  int32_t left = 0, total = 1;  // remaining time and total time, in seconds
  std::string time;             // remaining time of the job as text, such as "3小时5分"
  std::vector<CostLine> costs;  // the price for finishing the job at once
  std::string missing;          // the reason why the player can't finish the job at once; empty: the player can

  void setTime(int32_t secondsLeft, int32_t secondsInAll);
  void priceToEnd();  // sets the price in gems for the remaining time
};

struct DisplayItems {
  static DisplayItem of(const std::string& group, const std::string& type);  // for example of("Ite", "Ite_AP_1")
  static std::vector<CostLine> gains(const std::vector<QDNWDef::DefReq>& gains);

  static std::string duration(int32_t seconds);  // "8分40秒", "3小时5分", "1天"
  static void useItem(const std::string& listID, Callback<> done);
};

}  // namespace Ostra
