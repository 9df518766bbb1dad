#pragma once

#include "GameTablesOfContent.h"
#include "net/messages/MessageTable.h"
#include "service/Cities.h"
#include "world/Files.h"

namespace Ostra {

inline constexpr Cities::Player kAnn{7, 1};

// Tests the service with the city of a new player with 9,000 gold and no items.
class ServiceCity : public testing::Test {
protected:
  void SetUp() override {
    city();  // creates the city
    JsonObject rich = cities.get(kAnn);
    rich["gold"] = 9000;
    rich["item"] = {{"goods", JsonArray()}};
    rich["secrets"].as_object()["seed"] = 1;
    rich["secrets"].as_object()["isForeseen"] = true;
    cities.set(kAnn, rich);
  }

  static Cities open(ServiceDatabase& store) {
    return Cities(tablesOfContent(), parseJson(*readFile("content/service/cities/new.json"), "new.json"), store);
  }

  JsonArray send(std::string_view message, std::vector<std::string> parameters = {}, int64_t building = 0) {
    const JsonArray replies = cities.answer(kAnn, {message, building, now, "", std::move(parameters)});
    expectThatThePlayerWaits(message, replies);
    return replies;
  }
  // If a request costs something, the player must wait for its answer. Otherwise they could spend the same gold twice.
  // The messages in kBattles are exceptions: they are followed by a change of scenes, or the controls must stay free
  // because the battle is running.
  static void expectThatThePlayerWaits(std::string_view message, const JsonArray& replies) {
    static constexpr std::string_view kBattles[] = {"C2S_PVE_Init", "C2S_PVE_Event_Init", "C2S_PVE_Level_InitUnit",
        "C2S_ClimbingTower_Init", "C2S_Affair_Init", "C2S_Explore_Event_Start", "C2S_Battle_Log",
        "C2S_Battle_Use_Drug"};
    const auto isCost = [](const Json& reply) { return reply.at("messageType") == "C2S_Cost_Push"; };
    if (std::ranges::any_of(replies, isCost) && std::ranges::count(kBattles, message) == 0)
      EXPECT_TRUE(findMessage(message)->waited) << message;
  }
  JsonObject city() { return send("C2S_Return_Home").back().at("data").at("city").as_object(); }
  Json thing(int64_t id) {
    const JsonObject told = city();
    for (const Json& each : told.at("instances").as_array())
      if (each.at("instanceId") == id) return each;
    return {};
  }
  void have(std::string_view more) { cities.change(kAnn, parseJson(more, "more").as_object()); }
  int64_t amountOf(const char* what) { return cities.get(kAnn).at(what).to_number<int64_t>(); }
  // Returns the gains and costs that the pushes before a reply contain, such as "-Gold 200, Exp_City 10".
  static std::string pushes(const JsonArray& replies) {
    std::string all;
    for (const Json& push : replies)
      if (const JsonObject* data = push.at("data").if_object(); data && data->contains("mgsId"))
        for (const Json& entry : data->at("data").as_array())
          all += fmt::format("{}{}{} {}", all.empty() ? "" : ", ", push.at("messageType") == "C2S_Cost_Push" ? "-" : "",
              jsonText(entry.at("type")), jsonText(entry.at("num")));
    return all;
  }

  static constexpr int64_t kHall = 10000, kVault = 10003, kMine = 10005, kTree = 10007;
  // The level and the building that raids and camps require. A new player has neither.
  static constexpr const char* kRaider =
      R"({"level": 2, "instances": [{"codename": "FeiTing", "pos": {"x": 9, "y": 5}}]})";

  ServiceDatabase store{{}};
  Cities cities = open(store);
  WallTime now{std::chrono::hours(24 * 365 * 50)};
};

}  // namespace Ostra
