#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "values/Json.h"
#include "world/Clock.h"

namespace Ostra {

// How an answer goes wrong on its way.
struct Misbehaviour {
  int wait = 0;          // milliseconds before the answer
  bool silent = false;   // no answer, and the connection stays open
  bool refuse = false;   // the connection is reset instead
  int cut = -1;          // the connection closes after so many bytes of the answer
  int split = 0;         // the answer comes in pieces of so many bytes
  bool garble = false;   // bytes in the middle are changed
  int status = 0;        // the HTTP status, or the error code of a reply
  std::string redirect;  // HTTP only: the address to ask instead
};

// What others read in the midst of their texts: no mark stands in it, and it can be seen.
bool isPlayerName(std::string_view text);

// What the service answers: rows of data, and what it remembers. See README.md for the form of a row.
class Answers {
public:
  struct Answer {
    bool found = false;
    Json content;                // filled in
    std::filesystem::path file;  // instead of content: a file to hand out
    Misbehaviour but;
    std::string toProve;  // nothing is answered yet: the request lacks "proof", what is kept of this "ann:secret"
  };

  void read(const std::filesystem::path& folder);  // all *.json of it, by name
  // These come before all others. Throws for a row that isn't well formed.
  void add(const Json& rows, const std::filesystem::path& folder = {});

  // `request` holds what the request says: "path" or "message", "param0" and so on.
  // What no row answers, `otherwise` may.
  Answer answer(const JsonObject& request, const std::function<std::optional<Json>()>& otherwise = {});

  Json get(std::string_view path) const;  // of what is remembered: "accounts.ann.id"; null when there is none

  JsonObject state;  // what is remembered
  // What the last answer changed of it, by its first two steps: accounts.ann. They can be written, or taken back.
  struct Change {
    std::string kind, name;      // no name: the kind is a value itself
    std::optional<Json> before;  // none: it is new
  };
  std::vector<Change> changes;
  void remember(const std::vector<std::string>& path, Json value);  // null: it is forgotten
  void takeBack();
  const Json* remembered(const std::string& kind, const std::string& name) const;  // none: it is gone

  std::function<WallTime()> clock;  // empty: the computer's
  WallTime now() const;

private:
  struct Row {
    JsonObject when, is, isNot;
    JsonObject then;
    JsonObject with;
    Json answer;
    bool answers = false;
    std::string folder;
    std::optional<Misbehaviour> but;
    int times = -1;  // how often it still serves; -1: always
  };
  class Filling;

  Answer find(const JsonObject& request, const std::function<std::optional<Json>()>& otherwise);
  static Row readRow(const JsonObject& from, const std::filesystem::path& folder);
  static bool fits(const Row& row, const JsonObject& request, const Filling& filling);
  static std::filesystem::path fileFor(const Row& row, const JsonObject& request, const Filling& filling);

  std::vector<Row> rows_;
  JsonObject always_;         // what rows know from the beginning
  std::vector<Row*> served_;  // by the last answer, of those that don't serve always
};

}  // namespace Ostra
