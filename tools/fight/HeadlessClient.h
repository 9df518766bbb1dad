#pragma once

#include <filesystem>

#include "match/BattleState.h"
#include "modes/arena/ArenaListModel.h"
#include "net/messages/MessageTable.h"
#include "service/Cities.h"
#include "service/GameTables.h"
#include "world/World.h"

namespace Ostra {

// A client without a window. Its player has a city in a local service, which runs in this process, without connections.
class HeadlessClient {
public:
  struct ContentFolders {
    std::filesystem::path content, package;  // the folder content/, and the folder with the packed content
  };
  explicit HeadlessClient(const ContentFolders& folders);

  // Runs a frame of the client. By default, it lasts as long as a step of a battle.
  void step(double seconds = 1. / BattleState::kStepsASecond);
  Cities& cities() { return cities_; }

  // Lines up `count` heroes of this level for attack. Their ids are taken in turn from Fight::heroes(), starting at the
  // index `firstKind`. Returns the heroes' total combat power.
  static int32_t lineUp(int32_t count, int32_t level, int32_t firstKind);
  // Returns the data of a raid on an opponent that the service finds. The attackers are heroes of these levels. `luck`
  // is the seed of the service's random numbers.
  Json match(const std::vector<int32_t>& levels, int32_t luck);

  // Returns these heroes as one side of an arena battle.
  Json sideOf(const std::vector<std::string>& heroes, int32_t level);

  // Starts a new day with a city of this level and heroes of these levels. `luck` is the seed of the service's random
  // numbers, and also determines which heroes the player has.
  void wakeUp(int32_t level, const std::vector<int32_t>& heroes, int32_t luck);
  template <class Request>
  Json ask(const Request& request) {  // returns the "data" of the reply
    return ask(messageOf(typeOf<Request>()).type, writeParameters(typeOf<Request>(), &request)).at("data");
  }
  void lineUpForDrill();                    // lines up as many heroes as the season requires, without forbidden careers
  std::vector<ArenaListModel> opponents();  // the opponents that the arena offers to the player

private:
  struct TemporaryFolder {  // the client's files; deleted at the end
    std::filesystem::path path;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
  };
  Json ask(std::string_view message, std::vector<std::string> parameters);
  void stepUntil(const std::function<bool()>& isSo);

  const TemporaryFolder data_;
  const GameTables tables_;
  ServiceDatabase database_{{}};
  Cities cities_;
  World world_;
  std::chrono::minutes later_{0};  // added to the current time in requests to the service
  const std::shared_ptr<void> faults_;
};

}  // namespace Ostra
