#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "drawing/Texture.h"
#include "net/messages/ServerRecords.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"
#include "values/Value.h"

// What the city offers the player to build and to improve, ready to be shown.
namespace Ostra {

struct CostLine {
  std::shared_ptr<Sprite> icon;
  int32_t num = 0;
  bool isEnough = false;
  std::string name;  // of a gain
  int32_t quality = 0;
  std::string group, listID;  // as item boxes take it

  static std::vector<CostLine> of(std::vector<CostModel> lines);
  static std::vector<CostLine> ofReq(std::string_view reqListID);  // a row of the table; none for an empty id
};

struct CityOffer {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  std::string time;  // how long it takes; empty: it stands at once
  std::vector<CostLine> costs;
  int32_t built = 0, most = 0;  // of a new building: how many there are, and may be
  std::string missing;          // why it can't be had now; empty: it can

  bool canPay() const { return std::ranges::all_of(costs, &CostLine::isEnough); }
  void needs(bool isMet, std::string_view textId, const ValueList& arguments = {});  // says the first that isn't met
};

struct CityOffers {
  static CityOffer upgrade(const std::shared_ptr<BuildingData>& record);  // without a name: it is the last level
  static std::vector<CityOffer> buildings(const std::string& category);   // "Resource", "Function", "Defense"
  static std::vector<CityOffer> decorations();

  static CityOffer details(const std::shared_ptr<BuildingData>& record);  // of a building as it stands
  static std::vector<CostLine> lines(std::vector<CostModel> cost) { return CostLine::of(std::move(cost)); }
  static std::vector<CostLine> line(const ReqOneInfo& cost) {
    return lines({CostModel(cost.sGroupType, cost.sType, cost.nNum)});
  }
  static CityOffer thing(const std::string& group, const std::string& type);  // "Ite", "Ite_AP_1"; its quality as level
  static std::vector<CostLine> gains(const std::vector<QDNWDef::DefReq>& gains);

  static std::string duration(int32_t seconds);                 // "8分40秒", "3小时20分", "1天"
  static void show(const std::vector<QDNWDef::DefReq>& gains);  // what has come, equal ones as one
  static void showGains(const std::vector<ServerDataSynchronize::ReqVO>& gains) {  // as a reply tells them
    show(QDNWDef::DefInstance::createDefReqs(gains));
  }
  static void useItem(const std::string& listID, Callback<> done);

  // What a grown-up building can become, in the order of its choices, from 1 on.
  static std::vector<CityOffer> reforms(const std::shared_ptr<BuildingData>& record);
  static void reform(std::shared_ptr<BuildingData> record, int32_t choice);

  // The end of the gate's repair, for gems. `level`: the seconds that are left; 0: it is whole.
  static CityOffer repair(const std::shared_ptr<BuildingData>& gate);
  static void finishRepair(std::shared_ptr<BuildingData> gate);

  static void startUpgrade(std::shared_ptr<BuildingData> record);
  static void stopWork(std::shared_ptr<BuildingData> record);
  static void place(const std::string& tid, bool isDecoration);  // a new one, which the player puts somewhere
};

}  // namespace Ostra
