#pragma once

#include <optional>

#include "ClientTest.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class BattleScene;

// A player who gets into the game, and what he does there with a finger:
//
//   enterCity();
//   tapBuilding("GoldMine");
//   tap("收取");
//   leave();
class PlayerTest : public ClientTest {
protected:
  using ClientTest::ClientTest;

  // From now on every account has a role there. No notices keep the player.
  void haveRole(int server = 1);

  void enterCity(std::string_view city = {});  // with a role; a new city, with this laid over it

  // Follows the login into the game. Returns the message that comes up, or kInTheGame.
  std::string goOn();
  bool isInTheGame() const { return sees(kLord) || sees(kHall); }  // in the city, or in its hall
  void signUp();                                                   // as somebody new, up to the prelude's end
  void comeBack();                                                 // who signed up
  void leave();                                                    // the city, for the login

  // A tavern with these heroes, numbered from 1: one of the "instances" of a city.
  static JsonObject tavern(std::initializer_list<const char*> heroes);
  // The city of one with a tactic and nine strong heroes, five of whom are lined up for attack; with more things in it.
  static JsonObject warrior(const JsonObject& more = {});

  // --- Battles, from the field to the result.
  static std::shared_ptr<BattleScene> battle();  // none while he isn't in one
  static vec2 freeGround();                      // a pixel of the ground on which heroes may come
  void attack();                                 // until the fight is on
  void beatEverybody();                          // however strong they are
  void win();
  void lose();
  void comeHome();  // from the result

  void follow(const std::function<bool()>& isThere, const std::string& what);  // he does what the hand shows him
  static std::optional<vec2> hand();                                           // what it points at

  static bool isRested();  // nothing is being built, and all his points are there
  static Json whatHeHas();
  // Between two of these: "/city/10005/x is 15 and was 18", a line for each.
  static std::string differences(const Json& now, const Json& before, const std::string& path = "");

  static int32_t levelOf(const std::string& codeName);
  static Ref<BuildingInfo> buildingOf(const std::string& codeName);
  static vec2 pixelOf(vec2 place);                // of the ground, in cells
  void tapBuilding(const std::string& codeName);  // on the middle of its ground, until it is selected
  void take(const std::string& offer);            // of the list that is open, which he pulls until he sees it
  void close(const std::string& screen);          // with its button
  void recruit();                                 // the first hero, who is free
  void editACopy();                               // of the city's layout, in the second place, which the city takes

  static constexpr const char *kLord = "Panel_PlayerMainView/Text_Name", *kLayouts = "Panel_EditModel",
                              *kHall = "Panel_InternalView";
  static constexpr const char* kInTheGame = "小明";
};

}  // namespace Ostra
