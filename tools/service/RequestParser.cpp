#include "RequestParser.h"

#include <algorithm>
#include <vector>

#include "Keys.h"
#include "PlayerId.h"
#include "canvas/Unicode.h"

namespace Ostra {

namespace http = boost::beast::http;

namespace {

constexpr std::string_view kSeparator = "!#";
constexpr size_t kHeaderFields = 7;

std::string decodePercent(std::string_view text) {
  std::string decoded;
  for (size_t i = 0; i < text.size(); ++i) {
    int code = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr == text.data() + i + 3) {
      decoded += static_cast<char>(code);
      i += 2;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}

// Reads a form such as "param0=a&param1=b".
void readForm(std::string_view form, JsonObject& into) {
  while (!form.empty()) {
    const std::string_view pair = form.substr(0, form.find('&'));
    form.remove_prefix(std::min(form.size(), pair.size() + 1));
    const size_t equals = pair.find('=');
    if (equals != std::string_view::npos) into[pair.substr(0, equals)] = decodePercent(pair.substr(equals + 1));
  }
}

void checkTexts(const JsonObject& request) {
  for (const auto& entry : request) {
    const Json& value = entry.value();
    if (!isValidUtf8(entry.key()) || (value.is_string() && !isValidUtf8(value.get_string())))
      throw Error("The request isn't valid UTF-8");
    if (value.is_object()) checkTexts(value.get_object());
  }
}

}  // namespace

// Returns true if a web page may have sent the request. Such requests aren't allowed: a page that is open in a browser
// could act in the player's name, even under a host name that points to this computer.
static bool isForAPage(const http::request<http::string_body>& request) {
  const std::string_view host(request[http::field::host].data(), request[http::field::host].size());
  const std::string_view name = host.substr(0, host.find(':'));
  return request.count(http::field::origin) || request.count("Sec-Fetch-Site") ||
         (name != "127.0.0.1" && name != "localhost");
}

JsonObject readWebRequest(const http::request<http::string_body>& request) {
  if (isForAPage(request)) throw Error("Requests from web pages aren't allowed");
  const std::string_view target(request.target().data(), request.target().size());
  const size_t question = std::min(target.find('?'), target.size());
  JsonObject headers;
  for (const auto& field : request) {
    std::string name(field.name_string());
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    headers[name] = std::string_view(field.value().data(), field.value().size());
  }
  JsonObject parsed;
  if (question < target.size()) readForm(target.substr(question + 1), parsed);
  if (request.body().starts_with("param0=")) readForm(request.body(), parsed);
  parsed[key::kPath] = decodePercent(target.substr(0, question));
  parsed[key::kMethod] = std::string_view(request.method_string().data(), request.method_string().size());
  parsed[key::kBody] = request.body();
  parsed[key::kHeaders] = std::move(headers);
  for (const JsonKey own : {key::kProof, key::kProven, key::kTooManyGuesses})  // only the service sets these
    parsed.erase(own);
  checkTexts(parsed);
  return parsed;
}

JsonObject readGameMessage(std::string_view text) {
  constexpr std::string_view kLong = "C2S_Battle_Log";
  constexpr size_t kLongestOfOthers = 64 << 10;
  if (!isValidUtf8(text)) throw Error("The request isn't valid UTF-8");
  std::vector<std::string_view> fields;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(kSeparator, start), text.size());
    fields.push_back(text.substr(start, end - start));
    start = end + kSeparator.size();
  }
  if (fields.size() < kHeaderFields) throw Error("Found {} header fields instead of {}", fields.size(), kHeaderFields);
  if (text.size() > kLongestOfOthers && fields[2] != kLong)
    throw Error("{} is too long: {} bytes", fields[2], text.size());
  const auto count = readNumber<size_t>(fields[6], "The parameter count");
  size_t given = fields.size() - kHeaderFields;
  if (count == 0 && given == 1 && fields.back().empty()) given = 0;  // a body without parameters
  if (given != count) throw Error("Message {} has {} parameters, but its header says {}", fields[2], given, count);
  const PlayerId player = PlayerId::of(readNumber<int64_t>(fields[0], "The user id"));
  if (readNumber<int64_t>(fields[1], "The server id") != player.server)
    throw Error("Player {} isn't on server {}", fields[0], fields[1]);
  JsonObject parsed{{"message", fields[2]}, {"user", player.user}, {"server", player.server}, {"group", fields[3]},
      {"building", readNumber<int64_t>(fields[4], "The building id")},
      {"time", readNumber<int64_t>(fields[5], "The time")}};
  for (size_t i = 0; i < count; ++i) parsed[fmt::format("param{}", i)] = fields[kHeaderFields + i];
  return parsed;
}

}  // namespace Ostra
