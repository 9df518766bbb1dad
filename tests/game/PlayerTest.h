#pragma once

#include <optional>

#include "ClientTest.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class BattleScene;

// A player who logs in and plays by touch:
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

  // Continues the login up to the city. Returns the text of the message that appears, or kInTheGame.
  std::string goOn();
  bool isInTheGame() const { return sees(kLord) || sees(kHall); }  // in the city or in its hall
  void signUp();                                                   // registers a new account and skips the prelude
  void comeBack();                                                 // logs in with the account of signUp()
  void leave();                                                    // logs out of the city

  // Returns a tavern with these heroes, for the "instances" of a city. Their ids count from 1.
  static JsonObject tavern(std::initializer_list<const char*> heroes);
  // Returns the city of a player with a tactic and nine strong heroes, five of them in the attack lineup. `more` is
  // added.
  static JsonObject warrior(const JsonObject& more = {});

  // --- Battles, from the field to the result.
  static std::shared_ptr<BattleScene> battle();  // null: no battle is running
  static vec2 freeGround();                      // a pixel of the ground where heroes can be deployed
  void attack();                                 // starts the attack and waits for the fight
  void beatEverybody();                          // kills all enemies, however strong they are
  void win();
  void lose();
  void comeHome();  // returns to the city from the result screen

  void follow(const std::function<bool()>& isThere, const std::string& what);  // taps where the tutorial's hand points
  static std::optional<vec2> hand();  // the pixel to which the tutorial's hand points; none: there is no hand

  static bool isRested();  // nothing is being built, and all action points are full
  static Json playerData();
  // Returns the differences of two results of playerData(), one per line: "/city/10005/x is 15 and was 18".
  static std::string differences(const Json& now, const Json& before, const std::string& path = "");

  static int32_t levelOf(const std::string& codeName);
  static Ref<BuildingInfo> buildingOf(const std::string& codeName);
  static vec2 pixelOf(vec2 place);                // the pixel of a place on the ground; `place` is in cells
  void tapBuilding(const std::string& codeName);  // taps the building until it is selected
  void take(const std::string& offer);            // takes an offer of the open list; scrolls until the offer is visible
  void close(const std::string& screen);          // taps its close button
  void recruit();                                 // recruits the first hero, which is free
  void editACopy();                               // copies the city's layout to the second slot and edits the copy

  static constexpr const char *kLord = "Panel_PlayerMainView/Text_Name", *kLayouts = "Panel_EditModel",
                              *kHall = "Panel_InternalView";
  static constexpr const char* kInTheGame = "小明";
};

}  // namespace Ostra
