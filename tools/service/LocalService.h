#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "values/Json.h"
#include "world/FrameClock.h"

namespace Ostra {

// A local server that replaces the account centre, the file server and the game server. It runs on 127.0.0.1, in its
// own thread. Many answers come from JSON files: see PredefinedRequestAnswers.h.
class LocalService {
public:
  struct Options {
    std::filesystem::path answers;  // folder of the JSON files with answers; empty: only add() defines answers
    std::filesystem::path files;  // folder of the files that clients download; answers can contain its path as {files}
    // Path of the database with accounts and cities, without ".cities"; empty: the data is lost when the service ends.
    std::filesystem::path memory;
    // Program that simulates raids on absent players, with `files` as its package; empty: bots don't raid.
    std::filesystem::path fight;
    std::string verification;            // text with which a game connection must begin; empty: any
    uint16_t webPort = 0, gamePort = 0;  // 0: any free port
    bool keepsRequests = false;  // records the requests, so that requests() can return them; for tests and benchmarks
    // Called with each line of the log, such as one for each request. Runs on the service's thread, but during the
    // start on the caller's.
    std::function<void(const std::string&)> tell;
    // Called with errors, such as a damaged file, and with refusals that end the player's session. Empty: `tell` is
    // called.
    std::function<void(const std::string&)> tellError;
    std::function<WallTime()> clock;               // called on the service's thread; empty: the system's clock
  };

  explicit LocalService(Options options);
  ~LocalService();

  uint16_t webPort() const;
  uint16_t gamePort() const;
  std::string address() const;         // "http://127.0.0.1:PORT"
  std::string clientSettings() const;  // the client's resource "ServerPaths.json" for this service

  // Adds answers in the format of content/service/*.json. They have priority over all answers that were added earlier.
  void add(std::string_view rows);
  void add(const JsonObject& row);

  // Creates an account with a player on the first server if there is none yet. `city` overwrites members of its city:
  //   player("ann", R"({"gold": 9000, "instances": [{"codename": "Work", "pos": {"x": 9, "y": 9}}]})");
  // The first password that is sent for the account becomes its password.
  void player(std::string_view account, std::string_view city = "{}");
  JsonObject city(std::string_view account) const;  // returns the city as it is stored

  // Sends a push message or raw bytes to all game connections.
  void push(const Json& reply);
  void sendBytes(std::string bytes);
  void closeGameConnections(bool reset = false);

  // The newest requests, oldest first; empty without Options::keepsRequests. For example
  // {"message": "C2S_Building_Move", "param0": ...} or {"path": "/err", "body": ...}.
  std::vector<JsonObject> requests() const;
  // The newest request with this message type or path; empty: there is none.
  JsonObject request(std::string_view messageOrPath) const;
  int count(std::string_view messageOrPath) const;
  size_t gameConnections() const;
  Json remembered(std::string_view path) const;

  // Returns a frame as the game server sends it. Frames from clients have another header.
  static std::string frame(int32_t command, std::string_view payload);

private:
  struct Server;
  std::unique_ptr<Server> server_;
};

}  // namespace Ostra
