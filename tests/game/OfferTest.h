#pragma once

#include <set>

#include "../base/service/GameTablesOfContent.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "modes/StageScene.h"
#include "net/messages/MessageTable.h"
#include "panels/CityServices.h"
#include "raids/Raids.h"
#include "service/Cities.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"
#include "ui/WidgetTest.h"
#include "ui/widgets/GameButton.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// Checks that the client offers exactly what the service accepts. Each condition of a request is a row of a table:
//
//   {.name = "A draft needs room for the soldiers",
//       .request = C2S_Unit_Draft{"1"},
//       .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "1"); },
//       .lacks = R"({"units": [...]})"},
//
// The test first uses a player that meets all conditions. The client must offer the action, and the service must accept
// the request. Then the test merges `lacks` into the player's city, so that one condition isn't met. Now the client
// must not offer the action, and the service must refuse the request.
//
// The player has the city `kPlayerCity` and plenty of each item and token in the table req. `has` changes this city for
// a single case.
struct OfferCase {
  struct Request {
    template <class Asked>
    Request(const Asked& asked)
        : message(messageOf(typeOf<Asked>()).type), parameters(writeParameters(typeOf<Asked>(), &asked)) {}
    std::string message;
    std::vector<std::string> parameters;
  };

  const char* name;
  Request request;
  int64_t building = 0;  // instanceId of the building that the request concerns; 0: none
  // Asks the screen or its view model. A function that checks only one condition isn't enough, because the screen may
  // forget to call it.
  std::function<bool()> isOffered;
  // JSON that is merged into the player's city. Buildings are merged by their instanceId. All other lists are replaced.
  std::string has = "{}";
  // A change of the player's city, as JSON. After this change, the service must refuse the request. Empty: the service
  // must refuse the request without a change.
  std::string lacks;
};

// Returns a JSON list of `count` objects with these fields, such as R"("codeName": "Uni_daodun", "level": 1)". Their
// instanceIds count from 5001.
inline std::string listOf(int count, std::string_view fields) {
  std::string list;
  for (int i = 0; i < count; ++i) list += fmt::format("{}{{\"instanceId\": {}, {}}}", i ? ", " : "", 5001 + i, fields);
  return "[" + list + "]";
}

// Returns true if the player may take this offer.
inline bool isOpen(const Offer& offer) { return !offer.tid.empty() && offer.missing.empty(); }
inline bool isOpen(const std::vector<Offer>& offers, const std::string& tid) {
  const auto offer = std::ranges::find(offers, tid, &Offer::tid);
  return offer != offers.end() && isOpen(*offer);
}

// Runs frames until screens have opened or closed, and have filled their lists.
inline void waitForScreens() {
  for (int i = 0; i < 10; ++i) World::current().step(0.1);
}
// Opens a screen, and returns true if the player can tap this button there. In a list, any row can have the button.
template <class... Params>
bool canTap(const std::string& screen, const std::string& button, Params... params) {
  screens().Show(screen, params...);
  waitForScreens();
  const auto buttons = screens().Get(screen)->object().componentsBelow<GameButton>(Search::Active);
  const bool isThere = std::ranges::any_of(
      buttons, [&](const auto& each) { return each->object().name == button && each->IsButtonEnable; });
  screens().Close(screen);
  waitForScreens();
  return isThere;
}

class OfferTest : public WidgetTest {
protected:
  OfferTest() {
    pack("gameassets/firstload/shader", {{"WEFT/ImageGray.shader.json", "{}"}});
    AssetItemManager_FirstLoad::Instance().GetAssetItem("Shader");  // disabled buttons use this shader
    packTemplate("sceneprefab", "RedHintView", *readFile("content/GameAssets/ScenePrefab/RedHintView.template.json"));
    EXPECT_TRUE(loadContent());
    for (const StartupStep& service : playerServices()) service.start();
    startCityServices();
    startModes();
    Raids::start();
  }

  void check(const OfferCase& each) {
    SCOPED_TRACE(each.name);
    if (!each.lacks.empty()) {
      become(each.has);
      EXPECT_TRUE(each.isOffered()) << "the player meets all conditions, but the client doesn't offer it";
      EXPECT_EQ(refusalOf(each), "") << "the player meets all conditions, but the service refuses it";
    }
    become(each.has, each.lacks.empty() ? "{}" : each.lacks);
    EXPECT_FALSE(each.isOffered()) << "a condition isn't met, but the client offers it";
    EXPECT_NE(refusalOf(each), "") << "a condition isn't met, but the service accepts it";
  }

  static constexpr Cities::Player kPlayer{7, 1};

  // Gives the player the city `kPlayerCity` with these changes, on the service and in the client.
  template <class... Changes>
  void become(const Changes&... changes) {
    cities_.set(kPlayer, newCity_.as_object());
    cities_.change(kPlayer, wealth());
    // Begins the day, which resets the daily counters.
    cities_.answer(kPlayer, {.message = "C2S_Return_Home", .time = wallTime});
    for (const std::string_view text : {std::string_view(kPlayerCity), std::string_view(changes)...}) {
      JsonObject more = parseJson(text, text).as_object();
      JsonObject city = cities_.get(kPlayer);
      for (auto& [key, value] : more) value = merged(city[key], value);
      cities_.change(kPlayer, more);
    }
    const JsonArray replies = cities_.answer(kPlayer, {.message = "C2S_Return_Home", .time = wallTime});
    PlayerInfo& player = PlayerInfo::Instance();
    if (PlayerInfo::Pd().IsLogin()) player.Logout();
    player.Login(ServerJsonPackage(writeJson(replies.back())));
    framesUntil([] { return PlayerInfo::Pd().IsLogin(); });
  }

  const Json newCity_ = parseJson(*readFile("content/service/cities/new.json"), "new.json");
  ServiceDatabase store_{{}};
  Cities cities_{tablesOfContent(), newCity_, store_};

private:
  static const char* const kPlayerCity;

  static Json merged(const Json& below, const Json& above) {
    if (!below.is_object() || !above.is_object()) return above;
    JsonObject both = below.as_object();
    for (const auto& [key, value] : above.as_object()) both[key] = merged(both[key], value);
    return both;
  }

  // Returns changes to a city that give the player many of each item and token in the table req.
  static JsonObject wealth() {
    constexpr int32_t kMany = 100'000;
    std::set<std::string> items, tokens;
    for (const reqTableItem& row : tablesOfContent().get<reqTableItem>())
      for (const rules::Price& price : rules::pricesOf(tablesOfContent(), row.ListID))
        if (price.catalog == "Ite" || price.catalog == "Tok")
          (price.catalog == "Ite" ? items : tokens).insert(price.type);
    const auto listed = [](const std::set<std::string>& types) {
      JsonArray all;
      for (const std::string& type : types) all.push_back({{"type", type}, {"num", kMany}});
      return all;
    };
    return {{"item", {{"goods", listed(items)}}}, {"tokens", listed(tokens)}};
  }

  std::string refusalOf(const OfferCase& each) {  // empty: the service accepts the request
    try {
      cities_.answer(kPlayer, {each.request.message, each.building, wallTime, "", each.request.parameters});
      return "";
    } catch (const Refusal& refusal) {
      return refusal.what();
    }
  }
};

// The city of a player who meets the conditions of most requests. Heroes 101 to 103 are in the attack lineup. Hero 104
// is in no lineup.
inline const char* const OfferTest::kPlayerCity = R"({
  "level": 60, "exp": 0, "gold": 2000000, "food": 2000000, "gem": 50000,
  "userExInfoVO": {"featLevel": 5},
  "propertyIntValue": {"Honor": 5000},
  "cityVipInfo": {"vipLevel": 5},
  "instances": [
    {"instanceId": 10000, "level": 10},
    {"instanceId": 10002, "level": 5, "heros": [
      {"instanceId": 101, "codeName": "Her_yunque", "level": 30, "attackStatus": 1},
      {"instanceId": 102, "codeName": "Her_tiechui", "level": 30, "attackStatus": 1},
      {"instanceId": 103, "codeName": "Her_liehuo", "level": 30, "attackStatus": 1},
      {"instanceId": 104, "codeName": "Her_yunque", "level": 1}]},
    {"instanceId": 1, "codename": "Work", "level": 5, "pos": {"x": 5, "y": 5}},
    {"instanceId": 2, "codename": "Draft", "level": 5, "pos": {"x": 5, "y": 9}},
    {"instanceId": 3, "codename": "TechLab", "level": 5, "pos": {"x": 9, "y": 5}},
    {"instanceId": 4, "codename": "Altar", "level": 5, "pos": {"x": 9, "y": 9}},
    {"instanceId": 5, "codename": "Market", "level": 1, "pos": {"x": 13, "y": 5}},
    {"instanceId": 6, "codename": "FeiTing", "level": 1, "pos": {"x": 33, "y": 10}},
    {"instanceId": 7, "codename": "Arena", "level": 1, "pos": {"x": 36, "y": 20}}],
  "attackLineup": {"spells": [], "lineupHeros": [
    {"heroId": 101, "attackIndex": 1, "pos": {"x": 0, "y": 0}},
    {"heroId": 102, "attackIndex": 2, "pos": {"x": 0, "y": 0}},
    {"heroId": 103, "attackIndex": 3, "pos": {"x": 0, "y": 0}}]}
})";

}  // namespace Ostra
