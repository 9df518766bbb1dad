#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "values/Json.h"
#include "world/Clock.h"

namespace Ostra {

// Stands in for account centre, file server and game server on the loopback address, in a thread of its own. What it
// answers is data: see Answers.h.
class LocalService {
public:
  struct Options {
    std::filesystem::path answers;                 // the folder with the rows; empty: none but those added
    std::filesystem::path files;                   // what rows call {files}: a folder to hand out
    std::filesystem::path memory;                  // a file that keeps accounts over restarts; empty: none
    std::filesystem::path fight;                   // plays raids on who is away, with these files; empty: none come
    std::string verification;                      // what a game connection must begin with; empty: anything
    uint16_t webPort = 0, gamePort = 0;            // 0: any free one
    bool keepsRequests = false;                    // for requests(), which tests and benchmarks ask for
    std::function<void(const std::string&)> tell;  // a line for each request, on the service's thread
    std::function<WallTime()> clock;               // read there, too; empty: the computer's
  };

  explicit LocalService(Options options);
  ~LocalService();

  uint16_t webPort() const;
  uint16_t gamePort() const;
  std::string address() const;         // "http://127.0.0.1:PORT"
  std::string clientSettings() const;  // where it is to be found, as the client's resource "ServerPaths.json" says it

  // Rows that come before all others, as JSON.
  void add(std::string_view rows);
  void add(const JsonObject& row);

  // Somebody who has played already, on the first server. The city is a new one with this laid over it:
  //   player("ann", R"({"gold": 9000, "instances": [{"codename": "Work", "pos": {"x": 9, "y": 9}}]})");
  // The first password that is given becomes his.
  void player(std::string_view account, std::string_view city = "{}");
  JsonObject city(std::string_view account) const;  // as it is kept

  // To every game connection: an unasked reply, or bytes as they are.
  void push(const Json& reply);
  void sendBytes(std::string bytes);
  void closeGameConnections(bool reset = false);

  // What came in so far, oldest first, but no more than the last thousands: {"message": "C2S_PING", "param0": ...},
  // {"path": "/err", "body": ...}.
  std::vector<JsonObject> requests() const;
  // The newest of one message type or path; empty when there is none.
  JsonObject request(std::string_view messageOrPath) const;
  int count(std::string_view messageOrPath) const;
  size_t gameConnections() const;
  Json remembered(std::string_view path) const;

  // A frame as the game server sends it.
  static std::string frame(int32_t command, std::string_view payload);

private:
  struct Running;
  std::unique_ptr<Running> running_;
};

}  // namespace Ostra
