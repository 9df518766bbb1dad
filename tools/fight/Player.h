#pragma once

#include <filesystem>

#include "modes/arena/ArenaListModel.h"
#include "net/messages/MessageTable.h"
#include "service/Cities.h"
#include "service/GameTables.h"
#include "world/World.h"

namespace Ostra {

// A client with somebody in it whom the local service has made up. Nobody hears what he does.
class Player {
public:
  struct Folders {
    std::filesystem::path content, package;  // as people edit it, and packed
  };
  explicit Player(const Folders& folders);

  void step();  // of a battle
  Cities& cities() { return cities_; }

  // So many heroes of a level, of all kinds in turn. Gives how strong they are together.
  static int32_t lineUp(int32_t count, int32_t level, int32_t firstKind);
  // A match against somebody whom the service finds. Heroes of these levels attack.
  Json match(const std::vector<int32_t>& levels, int32_t luck);

  // The heroes of these names, as the service tells of one side in the arena.
  Json sideOf(const std::vector<std::string>& heroes, int32_t level);

  // A new day. His city has this level, and his heroes have these.
  void wakeUp(int32_t level, const std::vector<int32_t>& heroes, int32_t luck);
  template <class Request>
  Json ask(const Request& request) {  // gives what the answer says
    return ask(messageOf(typeOf<Request>()).type, writeParameters(typeOf<Request>(), &request)).at("data");
  }
  void lineUpForDrill();                    // all kinds of heroes whom the season lets in, as many as it wants
  std::vector<ArenaListModel> opponents();  // whom the arena offers him

private:
  struct Folder {  // what the client keeps
    std::filesystem::path path;
    ~Folder() { std::filesystem::remove_all(path); }
  };
  Json ask(std::string_view message, std::vector<std::string> parameters);
  void stepUntil(const std::function<bool()>& isSo);

  const Folder data_;
  const GameTables tables_;
  Store store_{{}};
  Cities cities_;
  World world_;
  std::chrono::minutes later_{0};  // than the clock says
  const std::shared_ptr<void> faults_;
};

}  // namespace Ostra
