#pragma once

#include "net/ServerJsonPackage.h"
#include "values/Json.h"

namespace Ostra {

// The city in the smallest complete answer to a login: a town hall, a gate, and a tavern without heroes. Tests change
// the parts that they need.
inline Json cityAnswer() {
  return parseJson(R"({
    "name": "小明", "oUserId": 9, "level": 7, "gem": 50, "exp": 0, "createTime": 1600000000000,
    "userTodayOnlinTime": 60000, "userOnlinTime": 3600000,
    "propertyTimesMap": {}, "propertyStringValue": {"NowBuildingLineUpKey": "0", "NowGuide": ""},
    "propertyIntValue": {"ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 2, "UnitDraft3": 0},
    "propertyLongValue": {"LoginTime": 1700000000000, "GiftWeekVIPResetTime": 1700000600000},
    "arenaRank": {"attackTimes": 0, "buyCount": 0}, "affairVO": [],
    "userExInfoVO": {"featLevel": 1, "head": "1", "title": null, "activityTitle": null, "privilege": 0,
      "answer1Req": [], "answer2Req": [], "feat": null, "featTalent": null, "lawDailyTimes": 0},
    "recoverAtts": [
      {"codename": "Pnt_AP", "curPoint": 67, "maxPoint": 67, "lastRecoverMs": 1700000000000},
      {"codename": "Pnt_EP", "curPoint": 22, "maxPoint": 22, "lastRecoverMs": 1700000000000},
      {"codename": "Pnt_FP", "curPoint": 11, "maxPoint": 11, "lastRecoverMs": 1700000000000}],
    "tokens": [], "equipments": [], "item": {"goods": null}, "units": [], "unitRefreshInfo": null,
    "heroFragments": [], "unitFragments": [], "itemFragments": [], "equipmentFragments": [], "armorFragments": [],
    "collectionHero": {}, "collectionEquipment": {}, "collectionUnit": {},
    "instances": [
      {"pos": {"x": 20, "y": 20}, "codename": "TownHall", "level": 1, "instanceId": 1, "num": 0,
        "taskList": [], "buffs": []},
      {"pos": {"x": 2, "y": 22}, "codename": "Gate", "level": 1, "instanceId": 2, "endTime": 0,
        "taskList": [], "buffs": []},
      {"pos": {"x": 28, "y": 20}, "codename": "TrainHero", "level": 1, "instanceId": 3, "heros": [], "att": [],
        "herosDrink": [], "taskList": [], "buffs": []}],
    "cityVipInfo": {"vipLevel": 0, "vipExp": 0, "charge": 0, "firstCharge": 0, "dayPay": 0, "freeGem": 50, "payGem": 0,
      "playerType": 0, "buyVipGift": [], "vipBuyOil": 0, "vipBuyGold": 0, "vipBuyCube": 0},
    "record": {}, "buildingLineUp": null, "guides": [], "activitys": [], "achievement2s": []
  })",
      "the smallest city");
}

// Wraps the city in a reply of the game server.
inline ServerJsonPackage loginReply(Json city) {
  return ServerJsonPackage(writeJson({{"messageType", "1"}, {"error", 1},
      {"data", {{"clientActivityDefs", JsonArray()}, {"city", std::move(city)}}}}));
}

}  // namespace Ostra
