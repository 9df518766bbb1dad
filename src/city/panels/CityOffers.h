#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "drawing/Texture.h"
#include "net/messages/ServerRecords.h"
#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"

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
};

struct CityOffer {
  std::string tid, name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  std::string time;  // how long it takes; empty: it stands at once
  std::vector<CostLine> costs;
  int32_t built = 0, most = 0;  // of a new building: how many there are, and may be
  std::string missing;          // why it can't be had now; empty: it can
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
  static std::vector<CostLine> gains(const std::vector<QDNWDef::DefReq>& gains);

  static void showGains(const std::vector<ServerDataSynchronize::ReqVO>& gains);  // what a reply says; equal ones as one
  static void useItem(const std::string& listID, Callback<> done);

  static void startUpgrade(std::shared_ptr<BuildingData> record);
  static void stopWork(std::shared_ptr<BuildingData> record);
  static void place(const std::string& tid, bool isDecoration);  // a new one, which the player puts somewhere
};

}  // namespace Ostra
