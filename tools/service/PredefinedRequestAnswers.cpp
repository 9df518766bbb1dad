#include "PredefinedRequestAnswers.h"

#include <algorithm>
#include <chrono>
#include <random>
#include <utility>

#include "Keys.h"
#include "PlayerId.h"
#include "RequestParser.h"
#include "reflection/Type.h"
#include "rules/Names.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra {

namespace {

// Splits a path: "a.{b.c}.d" -> "a", "{b.c}", "d".
std::vector<std::string_view> steps(std::string_view path) {
  std::vector<std::string_view> found;
  size_t start = 0;
  int depth = 0;
  for (size_t i = 0; i <= path.size(); ++i) {
    if (i == path.size() || (path[i] == '.' && depth == 0)) {
      found.push_back(path.substr(start, i - start));
      start = i + 1;
    } else if (path[i] == '{') {
      ++depth;
    } else if (path[i] == '}') {
      --depth;
    }
  }
  return found;
}

// The first "*" of a pattern matches any text.
bool fitsPattern(std::string_view pattern, std::string_view text) {
  const size_t star = pattern.find('*');
  if (star == std::string_view::npos) return pattern == text;
  return text.size() + 1 >= pattern.size() && text.starts_with(pattern.substr(0, star)) &&
         text.ends_with(pattern.substr(star + 1));
}

const Json* follow(const JsonObject& from, const std::vector<std::string>& path) {
  const Json* at = from.if_contains(path.front());
  for (size_t i = 1; at && i < path.size(); ++i) at = member(*at, path[i]);
  return at;
}

// Thrown when an answer needs a password hash that the request doesn't contain yet. The caller of answer() then
// computes the hash and repeats the request.
struct UncomputedPasswordHashError {
  std::string account;  // name and password, such as "ann:secret"
};

void put(JsonObject& into, const std::vector<std::string>& path, Json value) {
  JsonObject* at = &into;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    Json& next = (*at)[path[i]];
    at = next.is_object() ? &next.get_object() : &next.emplace_object();
  }
  (*at)[path.back()] = std::move(value);
}

void forget(JsonObject& from, const std::vector<std::string>& path) {
  JsonObject* at = &from;
  for (size_t i = 0; at && i + 1 < path.size(); ++i) {
    Json* const next = at->if_contains(path[i]);
    at = next ? next->if_object() : nullptr;
  }
  if (at) at->erase(path.back());
}

// Splits "ann:secret" into name and password. `before`: true: returns the name; false: returns the password.
Json besideColon(const Json& value, bool before) {
  const std::string text = jsonText(value);
  const size_t colon = std::min(text.find(':'), text.size());
  return Json(before ? text.substr(0, colon) : text.substr(std::min(colon + 1, text.size())));
}

// Functions that placeholders can use, such as "count:" in "{count:roles}".
struct PlaceholderValueConverter {
  std::string_view name;
  Json (*change)(const Json&);
};
constexpr PlaceholderValueConverter kPlaceholderFunctions[] = {
    {"text:", [](const Json& value) { return Json(jsonText(value)); }},
    {"number:", [](const Json& value) { return Json(readNumber<int64_t>(jsonText(value), "The value")); }},
    {"count:", [](const Json& named) { return Json(named.is_object() ? named.get_object().size() : 0); }},
    {"list:",  // converts a JSON object to a list of its values
        [](const Json& named) {
          JsonArray values;
          if (const auto* object = named.if_object())
            for (const auto& entry : *object) values.push_back(entry.value());
          return Json(values);
        }},
    {"player:",
        [](const Json& value) {
          return Json(PlayerId::of(readNumber<int64_t>(jsonText(value), "The player's id")).user);
        }},
    {"server:",
        [](const Json& value) {
          return Json(PlayerId::of(readNumber<int64_t>(jsonText(value), "The player's id")).server);
        }},
    {"isName:", [](const Json& value) { return Json(rules::isAccountName(jsonText(value))); }},
    {"isPlayerName:", [](const Json& value) { return Json(rules::isPlayerName(jsonText(value))); }},
    {"before:", [](const Json& value) { return besideColon(value, true); }},
    {"after:", [](const Json& value) { return besideColon(value, false); }},
};

constexpr std::string_view kProof = "proof:", kFree = "free:";
constexpr std::string_view kOwn[] = {"web", "host", "game_port", "files"};

class StrictReading : public ReadContext {
public:
  using ReadContext::ReadContext;
  void fault(std::string_view what) override { throw Error("{}: {}", place(), what); }
};

template <class T>
T readStrictly(const JsonObject& from, const char* source) {
  for (const auto& entry : from)
    if (!typeOf<T>().field(entry.key())) throw Error("{}: unknown field '{}'", source, std::string(entry.key()));
  T made;
  StrictReading reading(source);
  typeOf<T>().readFields(from, &made, reading);
  return made;
}

}  // namespace

// Replaces placeholders such as "{path}" by values. Looks for a value in the constants of the `always` rows first, then
// in the request, then in the stored state.
class PredefinedRequestAnswers::Placeholders {
public:
  Placeholders(const JsonObject& request, PredefinedRequestAnswers& answers)
      : request_(request), answers_(answers), state_(answers.state), now_(answers.now()) {}

  std::vector<std::string> path(std::string_view text) const {
    std::vector<std::string> filled;
    for (const std::string_view step : steps(text)) filled.push_back(jsonText(fill(step)));
    return filled;
  }

  Json look(std::string_view text) const {
    if (text == "now_ms") return std::chrono::floor<std::chrono::milliseconds>(now_).time_since_epoch().count();
    if (text == "next") {
      const int64_t next = nextNumber();
      answers_.remember({"last"}, next);
      return next;
    }
    if (text.starts_with(kFree)) return free(path(text.substr(kFree.size())));
    if (text == "random") return Json(fmt::format("{:08x}", std::random_device()()));
    if (text.starts_with("json:")) {
      const std::string file = jsonText(fill(text.substr(5)));
      const auto content = readFile(file);
      return content ? parseJson(*content, file) : Json();
    }
    if (text.starts_with(kProof)) return proof(jsonText(look(text.substr(kProof.size()))));
    for (const auto& [name, change] : kPlaceholderFunctions)
      if (text.starts_with(name)) return change(look(text.substr(name.size())));
    const std::vector<std::string> where = path(text);
    if (const Json* const always = follow(answers_.always_, where)) return fillAll(*always);
    // Security: values such as "host" must come from the service, not from the client's request.
    const std::string kind = where.empty() ? "" : where[0];
    const bool isOwn = std::ranges::count(kOwn, kind) > 0 ||
                       std::ranges::count(answers_.changes, kind, &PredefinedRequestAnswers::StateChange::kind) > 0;
    const Json* found = isOwn ? nullptr : follow(request_, where);
    if (!found) found = follow(state_, where);
    return found ? *found : Json();
  }

  // Replaces the placeholders in a text. If the text is a single placeholder, the result keeps the type of the value:
  // it can be a number, for example.
  Json fill(std::string_view text) const {
    const size_t open = text.find('{');
    if (open == std::string_view::npos) return Json(text);
    if (open == 0 && closing(text, 0) == text.size() - 1) return look(text.substr(1, text.size() - 2));
    std::string filled;
    for (size_t at = 0; at < text.size();) {
      const size_t next = text.find('{', at);
      filled += text.substr(at, next - at);
      if (next == std::string_view::npos) break;
      const size_t end = closing(text, next);
      if (end == std::string_view::npos) return Json(filled + std::string(text.substr(next)));
      filled += jsonText(look(text.substr(next + 1, end - next - 1)));
      at = end + 1;
    }
    return Json(std::string_view(filled));
  }

  Json fillAll(const Json& from) const {
    if (const auto* text = from.if_string()) return fill(*text);
    if (const auto* array = from.if_array()) {
      JsonArray filled;
      for (const Json& entry : *array) filled.push_back(fillAll(entry));
      return filled;
    }
    if (const auto* object = from.if_object()) {
      JsonObject filled;
      for (const auto& entry : *object) filled[jsonText(fill(entry.key()))] = fillAll(entry.value());
      return filled;
    }
    return from;
  }

private:
  static size_t closing(std::string_view text, size_t open) {  // npos: no closing brace
    int depth = 0;
    for (size_t i = open; i < text.size(); ++i) {
      if (text[i] == '{') ++depth;
      if (text[i] == '}' && --depth == 0) return i;
    }
    return std::string_view::npos;
  }

  int64_t nextNumber() const {  // returns the next value of {next}
    const Json* const last = state_.if_contains(key::kLast);
    return last && last->is_int64() ? last->get_int64() + 1 : 1001;
  }

  // Returns the first free name: "player1001", "player1002"...
  Json free(std::vector<std::string> where) const {
    const std::string start = where.back();
    for (int64_t number = nextNumber();; ++number) {
      where.back() = start + std::to_string(number);
      if (!follow(state_, where)) return Json(where.back());
    }
  }

  // Returns the hash of the password in `account`, a text such as "ann:secret". If the request doesn't contain the hash
  // yet, throws an UncomputedPasswordHashError.
  Json proof(const std::string& account) const {
    const Json* const proven = request_.if_contains(key::kProven);
    if (proven && jsonText(*proven) == account) return request_.at(key::kProof);
    throw UncomputedPasswordHashError{account};
  }

  const JsonObject& request_;
  PredefinedRequestAnswers& answers_;
  JsonObject& state_;
  WallTime now_;
};

WallTime PredefinedRequestAnswers::now() const {
  return clock ? clock() : std::chrono::floor<WallTime::duration>(std::chrono::system_clock::now());
}

void PredefinedRequestAnswers::read(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".json") files.push_back(entry.path());
  std::sort(files.rbegin(), files.rend());  // add() puts rows in front: the first file must be added last
  for (const auto& file : files) {
    try {
      add(parseJson(*readFile(file), file.filename().string()), folder);
    } catch (const std::exception& error) {
      throw Error("Reading {}: {}", file.string(), error.what());
    }
  }
}

void PredefinedRequestAnswers::add(const Json& rows, const std::filesystem::path& folder) {
  std::vector<Row> added;
  const auto read = [&](const JsonObject& row) {
    if (const Json* const always = row.if_contains(key::kAlways))
      for (const auto& entry : always->as_object()) always_[entry.key()] = entry.value();
    else
      added.push_back(readRow(row, folder));
  };
  if (const auto* array = rows.if_array())
    for (const Json& row : *array) read(row.as_object());
  else
    read(rows.as_object());
  rows_.insert(rows_.begin(), std::move_iterator(added.begin()), std::move_iterator(added.end()));
}

PredefinedRequestAnswers::Row PredefinedRequestAnswers::readRow(
    const JsonObject& from, const std::filesystem::path& folder) {
  Row row;
  for (const auto& entry : from) {
    const std::string_view key = entry.key();
    const Json& value = entry.value();
    if (key == "when") {
      row.when = value.as_object();
    } else if (key == "is") {
      row.is = value.as_object();
    } else if (key == "not") {
      row.isNot = value.as_object();
    } else if (key == "then") {
      row.then = value.as_object();
    } else if (key == "with") {
      row.with = value.as_object();
    } else if (key == "answer") {
      row.answer = value;
      row.answers = true;
    } else if (key == "from") {  // the answer is in a file of its own
      const std::filesystem::path file = folder / jsonText(value);
      const auto text = readFile(file);
      if (!text) throw Error("The answer file '{}' doesn't exist", file.string());
      row.answer = parseJson(*text, file.string());
      row.answers = true;
    } else if (key == "folder") {  // sends files from this folder
      row.folder = jsonText(value);
      row.answers = true;
    } else if (key == "but") {
      row.fault = readStrictly<NetworkFault>(value.as_object(), "but");
    } else if (key == "times") {
      row.times = static_cast<int>(value.as_int64());
    } else {
      throw Error("Unknown key '{}' in a table of answers. tools/service/README.md lists the keys.", key);
    }
  }
  return row;
}

bool PredefinedRequestAnswers::fits(const Row& row, const JsonObject& request, const Placeholders& filling) {
  const auto all = [&](const JsonObject& conditions, const auto& test) {
    return std::all_of(conditions.begin(), conditions.end(), test);
  };
  return all(row.when, [&](const auto& entry) {
    const Json* said = request.if_contains(entry.key());
    return said && fitsPattern(jsonText(entry.value()), jsonText(*said));
  }) && all(row.is, [&](const auto& entry) {
    // `null` in the row means that there must be no value. A placeholder without a value never fits.
    const Json found = filling.look(entry.key());
    return found == filling.fillAll(entry.value()) && found.is_null() == entry.value().is_null();
  }) && all(row.isNot, [&](const auto& entry) { return filling.look(entry.key()) != filling.fillAll(entry.value()); });
}

const Json* PredefinedRequestAnswers::remembered(const std::string& kind, const std::string& name) const {
  return name.empty() ? state.if_contains(kind) : follow(state, {kind, name});
}

void PredefinedRequestAnswers::remember(const std::vector<std::string>& path, Json value) {
  const std::string name = path.size() > 1 ? path[1] : "";
  // A path such as "accounts." has no name under which the value can be stored.
  if (path.size() > 1 && name.empty()) return;
  const auto isIt = [&](const StateChange& change) { return change.kind == path[0] && change.name == name; };
  if (std::ranges::none_of(changes, isIt)) {
    const Json* const before = remembered(path[0], name);
    changes.push_back({path[0], name, before ? std::optional(*before) : std::nullopt});
  }
  if (value.is_null())
    forget(state, path);
  else
    put(state, path, std::move(value));
}

void PredefinedRequestAnswers::undoChanges() {
  for (Row* const row : usedRows_) ++row->times;
  usedRows_.clear();
  for (const StateChange& change : changes) {
    JsonObject* const group = change.name.empty() ? &state : state[change.kind].if_object();
    const std::string& name = change.name.empty() ? change.kind : change.name;
    if (!group) continue;
    if (change.before)
      (*group)[name] = *change.before;
    else
      group->erase(name);
  }
  changes.clear();
}

PredefinedRequestAnswers::Answer PredefinedRequestAnswers::answer(
    const JsonObject& request, const std::function<std::optional<Json>()>& otherwise) {
  changes.clear();
  usedRows_.clear();
  try {
    return find(request, otherwise);
  } catch (const UncomputedPasswordHashError& missing) {
    undoChanges();
    return {.toProve = missing.account};
  }
}

PredefinedRequestAnswers::Answer PredefinedRequestAnswers::find(
    const JsonObject& request, const std::function<std::optional<Json>()>& otherwise) {
  const Placeholders filling(request, *this);
  Answer answer;
  bool misbehaves = false;
  std::vector<const JsonObject*> changes;
  for (Row& row : rows_) {
    if (row.times == 0 || !fits(row, request, filling)) continue;
    if (row.times > 0) {
      --row.times;
      usedRows_.push_back(&row);
    }
    if (row.fault && !std::exchange(misbehaves, true)) answer.fault = *row.fault;
    for (const auto& entry : row.then) remember(filling.path(entry.key()), filling.fillAll(entry.value()));
    if (!row.with.empty()) changes.push_back(&row.with);
    if (!row.answers) continue;
    answer.found = true;
    if (row.folder.empty())
      answer.content = filling.fillAll(row.answer);
    else if (answer.file = fileFor(row, request, filling); answer.file.empty())
      answer.fault.status = 404;
    break;
  }
  if (!answer.found && otherwise)
    if (std::optional<Json> other = otherwise()) {
      answer.found = true;
      answer.content = std::move(*other);
    }
  if (!answer.found) return answer;
  // Applies the rows in reverse order, so that the first row wins if several rows set the same value.
  for (auto change = changes.rbegin(); change != changes.rend(); ++change)
    for (const auto& entry : **change)
      put(answer.content.as_object(), filling.path(entry.key()), filling.fillAll(entry.value()));
  return answer;
}

// Returns the file that a request asks for. The `*` at the end of the row's path stands for the file's path inside the
// row's folder. Returns an empty path if the file would be outside of the folder.
std::filesystem::path PredefinedRequestAnswers::fileFor(
    const Row& row, const JsonObject& request, const Placeholders& filling) {
  const std::string asked = jsonText(request.at(key::kPath)), pattern = jsonText(row.when.at(key::kPath));
  const std::filesystem::path rest = std::string_view(asked).substr(pattern.size() - pattern.ends_with('*'));
  if (rest.is_absolute() || std::find(rest.begin(), rest.end(), "..") != rest.end()) return {};
  return jsonText(filling.fill(row.folder)) / rest;
}

Json PredefinedRequestAnswers::get(std::string_view path) const {
  const std::vector<std::string_view> where = steps(path);
  const Json* found = follow(state, {where.begin(), where.end()});
  return found ? *found : Json();
}

Json PredefinedRequestAnswers::always(std::string_view name) const {
  const Json* const found = always_.if_contains(name);
  return found ? *found : Json();
}

const MemberTable<NetworkFault> kInjectedFault =
    Members<&NetworkFault::wait, &NetworkFault::silent, &NetworkFault::refuse, &NetworkFault::cut, &NetworkFault::split,
        &NetworkFault::garble, &NetworkFault::status, &NetworkFault::redirect>{};

}  // namespace Ostra
