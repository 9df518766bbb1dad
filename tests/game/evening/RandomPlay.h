#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <string>
#include <vector>

#include "../PlayerTest.h"

namespace Ostra {

// Collects the service's log lines. The service calls hear() on its own thread, until the test object is destroyed.
class ServiceLog {
public:
  void hear(const std::string& line);
  // Returns how often the log has these lines. The line of an accepted request is its type.
  int count(const std::vector<const char*>& messages);
  std::vector<std::string> takeRefused();  // returns the refusals and faults since the last call

private:
  std::mutex mutex_;
  std::map<std::string, int> answered_;
  std::vector<std::string> refused_;
};

// Plays at random: taps, drags, and actions that random touches would reach too rarely, while connections are lost and
// time passes. The service must accept each request, no fault may be logged, and every screen must have a way out. At
// the end, the client and the service must have the same data.
//
// A patient player gives the service time to answer. An impatient player taps again before the answer is there, and
// just before and after the end of countdowns.
class RandomPlay : public PlayerTest {
protected:
  explicit RandomPlay(std::shared_ptr<ServiceLog> service = std::make_shared<ServiceLog>());

  struct Game {
    std::string city;  // name of a city in cities.json
    bool isPatient = true;
    // The environment variables OSTRA_SEED and OSTRA_MINUTES replace these values.
    int seed = 1;
    int minutes = 5;  // of game time, without logins
  };
  void play(const Game& game);

  // Returns how often the player has done something, such as {"built", 3}.
  std::vector<std::pair<const char*, int>> done() const;
  int minutes() const { return game_.minutes; }

private:
  struct Action {
    const char* name;
    int weightIfPatient, weightIfImpatient;  // relative frequency
    void (RandomPlay::*make)();
  };
  static const std::vector<Action> kActions, kBattleActions;

  void enter();  // logs in, unless the player is in the game
  void doSomething();
  void checkFaults();
  void expectNoRefusal();
  void comeBack();
  void leaveAndComeBack();
  void expectSameDataAfterLogin();

  // --- Touches.
  void tapAnywhere();
  void tapAButton();
  void dragAnywhere();
  void goBack();
  void loseTheConnection();
  void passTime();

  // --- Impatience.
  void click(std::string_view name);
  void tapOneOf(const std::vector<Ref<Object>>& buttons);
  void tapAt(vec2 place);
  void waitForAnEnd();
  void waitForACountdown();
  void moveClockCloseTo(WallTime end);
  void moveClock(WallTime to);
  void actAtTheEndOfWork();
  void exploreABuilding();
  void exploreTheMenu();
  void explore();
  void returnToAScreen();
  void stayAway();
  void readReports();
  void attackWhileLeaving();

  // --- Actions that random touches would reach too rarely.
  void build();
  void useABuilding();
  void upgradeABuilding();
  void moveABuilding();
  void dragABuilding();
  void changeALayout();
  void raid();
  void startBattleFromMap();
  void duel();
  void attackBySurprise();
  void begin();
  void deployHeroes();
  void watch();
  void leaveABattle();

  void leaveTheLayoutEditor();
  bool goHome();
  static std::vector<Ref<Object>> reachable(std::string_view name);
  bool touch(std::string_view name, int patience = 4);
  bool touchABuilding();
  void rest() { step(10); }
  void waitForLastAnswers();

  int below(size_t end) { return std::uniform_int_distribution(0, static_cast<int>(end) - 1)(random_); }
  vec2 anywhere();

  Game game_;
  std::mt19937 random_;
  std::string lastActions_;
  std::map<std::string, int> taps_;  // how often each button was tapped, by its path
  // How the player got to the present screen, and to the last one before the return to the city. A step returns false
  // if it isn't possible any more.
  std::vector<std::function<bool()>> way_, lastWay_;
  vec2 touched_{0};  // pixel of the last building that was tapped
  const std::shared_ptr<ServiceLog> service_;
};

}  // namespace Ostra
