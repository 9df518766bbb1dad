#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "values/Json.h"
#include "world/FrameClock.h"

namespace Ostra {

// Network faults that an answer simulates.
struct NetworkFault {
  int wait = 0;          // milliseconds before the service answers
  bool silent = false;   // sends no answer, and keeps the connection open
  bool refuse = false;   // resets the connection instead of answering
  int cut = -1;          // closes the connection after this many bytes; -1: never
  int split = 0;         // sends the answer in pieces of this many bytes; 0: in one piece
  bool garble = false;   // changes bytes in the middle of the answer
  int status = 0;        // HTTP status, or error code of a game message; 0: unchanged
  std::string redirect;  // HTTP only: redirects to this address
};

// A table of answers from JSON files. The first row that fits a request and has an answer is used. Rows can also store
// values, and other rows can use them. README.md describes the rows.
class PredefinedRequestAnswers {
public:
  struct Answer {
    bool found = false;
    Json content;                // with all placeholders replaced
    std::filesystem::path file;  // the file to send instead of `content`
    NetworkFault fault;
    // If this text isn't empty, the caller must compute a password hash and repeat the request. The text contains the
    // name of the account and the password, such as "ann:secret".
    std::string toProve;
  };

  // Adds the rows of all *.json files in the folder. If rows of several files fit a request, the first file in
  // alphabetical order wins.
  void read(const std::filesystem::path& folder);
  // Adds answers in the format of content/service/*.json. They have priority over all answers that were added earlier.
  void add(const Json& rows, const std::filesystem::path& folder = {});

  // Returns the answer to a request with fields such as "path" or "param0". If the table has no answer, calls
  // `otherwise`.
  Answer answer(const JsonObject& request, const std::function<std::optional<Json>()>& otherwise = {});

  Json get(std::string_view path) const;  // returns a stored value, such as "accounts.ann.id"; null: there is none
  // Returns a constant that the JSON files define under the key "always", such as "servers"; null: there is none.
  Json always(std::string_view name) const;

  JsonObject state;  // the stored values, such as accounts and names of players
  // A value in `state` that the last answer changed. The caller must save it in the database, or call undoChanges().
  struct StateChange {
    std::string kind, name;      // the value is state[kind][name], or state[kind] if `name` is empty
    std::optional<Json> before;  // the value before the change; none: it didn't exist
  };
  std::vector<StateChange> changes;
  void remember(const std::vector<std::string>& path, Json value);  // stores a value in `state`; null removes it
  void undoChanges();
  // Returns the value `state[kind][name]`; if `name` is empty, `state[kind]`. Null: the value doesn't exist.
  const Json* remembered(const std::string& kind, const std::string& name) const;

  std::function<WallTime()> clock;  // empty: the system's clock
  WallTime now() const;

private:
  struct Row {
    JsonObject when, is, isNot;
    JsonObject then;
    JsonObject with;
    Json answer;
    bool answers = false;
    std::string folder;
    std::optional<NetworkFault> fault;
    int times = -1;  // how many more requests can use this row; -1: no limit
  };
  class Placeholders;

  Answer find(const JsonObject& request, const std::function<std::optional<Json>()>& otherwise);
  static Row readRow(const JsonObject& from, const std::filesystem::path& folder);
  static bool fits(const Row& row, const JsonObject& request, const Placeholders& filling);
  static std::filesystem::path fileFor(const Row& row, const JsonObject& request, const Placeholders& filling);

  std::vector<Row> rows_;
  JsonObject always_;           // constants from the JSON files, such as the list of servers
  std::vector<Row*> usedRows_;  // rows that the last answer used, if their number of uses is limited
};

}  // namespace Ostra
