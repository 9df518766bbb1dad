#pragma once

#include <optional>

#include "ClientTest.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class BattleScene;

// Tests the game through the actions of a player, such as a login and taps:
//
//   enterCity();
//   tapBuilding("GoldMine");
//   tap("收取");
//   leave();
class PlayerTest : public ClientTest {
protected:
  using ClientTest::ClientTest;

  // Gives every account a role on this server from now on, and removes the notices after the login.
  void haveRole(int server = 1);

  // Enters the city of a player with a role. `city` is merged into a new city.
  void enterCity(std::string_view city = {});

  // Continues the login until the city opens or a message appears. Returns the message like message(), or the player's
  // name. haveRole() sets the name to kInTheGame.
  std::string goOn();
  bool isInTheGame() const { return sees(kLord) || sees(kHall); }  // in the city or in its hall
  void signUp();                                                   // registers a new account and skips the prelude
  void comeBack();  // logs in with the account that signUp() has registered
  void leave();     // logs out of the city

  // Returns the tavern with these heroes, as an entry for the "instances" in a city's JSON. The ids of the heroes count
  // from 1.
  static JsonObject tavern(std::initializer_list<const char*> heroes);
  // Returns the city of a player with a tactic and nine strong heroes, five of them in the attack lineup. The
  // "instances" of `more` are added to the city, and its other members replace those of the city.
  static JsonObject warrior(const JsonObject& more = {});

  // --- Battles, from the field to the result.
  static std::shared_ptr<BattleScene> battle();  // null: no battle scene is open
  static vec2 freeGround();                      // a pixel where heroes can be deployed, if there is one
  void attack();                                 // starts the attack and waits for the fight
  void beatEverybody();                          // kills all enemies, however strong they are
  void win();
  void lose();
  void comeHome();  // returns to the city from the result screen

  // Taps where the tutorial's hand points, until `isThere` returns true.
  void follow(const std::function<bool()>& isThere, const std::string& what);
  static std::optional<vec2> hand();  // the pixel to which the tutorial's hand points; none: there is no hand

  static bool isRested();  // nothing is being built or upgraded, and all points that refill are full
  static Json playerData();
  // Returns the differences of two results of playerData(), one per line: "/city/10005/x is 15 and was 18".
  static std::string differences(const Json& now, const Json& before, const std::string& path = "");

  static int32_t levelOf(const std::string& codeName);
  static Ref<BuildingInfo> buildingOf(const std::string& codeName);
  static vec2 pixelOf(vec2 place);                // the pixel of a position on the ground; `place` is in cells
  void tapBuilding(const std::string& codeName);  // taps the building until it is selected
  // Returns the button of an offer in the open list; null: the list must be scrolled to reach it.
  static Ref<Object> buttonOf(const std::string& offer);
  // Taps the button of an offer in the open list; scrolls until the offer is visible.
  void take(const std::string& offer);
  void close(const std::string& screen);  // taps the close button of this screen
  void confirmPlacement();                // places the new building; if the shop opens again, closes it
  void recruit();                         // recruits the first hero, which is free
  void editACopy();                       // copies the city's layout to the second slot and edits the copy

  static constexpr const char *kLord = "Panel_PlayerMainView/Text_Name", *kLayouts = "Panel_EditModel",
                              *kHall = "Panel_InternalView";
  static constexpr const char* kInTheGame = "小明";
};

}  // namespace Ostra
