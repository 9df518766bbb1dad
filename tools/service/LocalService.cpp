#include "LocalService.h"

#include <boost/asio.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/interprocess/sync/file_lock.hpp>
#include <charconv>
#include <deque>
#include <fstream>
#include <future>
#include <set>
#include <thread>

#include "Answers.h"
#include "Cities.h"
#include "Password.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra {

namespace asio = boost::asio;
namespace fs = std::filesystem;
namespace http = boost::beast::http;
using asio::use_awaitable;
using asio::ip::tcp;

namespace {

constexpr std::string_view kSeparator = "!#", kLogin = "1";
constexpr int32_t kVerification = 1, kGameCommand = 2;
constexpr int32_t kLongestMessage = 16 << 20;
constexpr size_t kHeaderFields = 7;
constexpr int32_t kNotAllowed = -1, kLoggedInElsewhere = -4;  // what a reply's error says
constexpr int64_t kServerIds = 10'000'000;                    // a long id is user id * this + server id

template <class T>
T readNumber(std::string_view text, const char* what) {
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) throw Error("{} is no number", what);
  return number;
}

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

// "param0=a&param1=b"
void readForm(std::string_view form, JsonObject& into) {
  while (!form.empty()) {
    const std::string_view pair = form.substr(0, form.find('&'));
    form.remove_prefix(std::min(form.size(), pair.size() + 1));
    const size_t equals = pair.find('=');
    if (equals != std::string_view::npos) into[pair.substr(0, equals)] = decodePercent(pair.substr(equals + 1));
  }
}

std::string subjectOf(const JsonObject& request) {
  const Json* message = request.if_contains("message");
  return jsonText(message ? *message : request.at("path"));
}

struct Piece {
  std::string bytes;
  bool last = false;  // the connection closes after it
};

std::deque<Piece> pieces(std::string bytes, const Misbehaviour& but) {
  if (but.garble)
    for (size_t i = bytes.size() / 2; i < bytes.size() && i < bytes.size() / 2 + 8; ++i) bytes[i] ^= 0x55;
  const bool cut = but.cut >= 0;
  if (cut) bytes.resize(std::min(bytes.size(), static_cast<size_t>(but.cut)));
  const size_t length = but.split > 0 ? static_cast<size_t>(but.split) : std::max<size_t>(bytes.size(), 1);
  std::deque<Piece> result;
  for (size_t at = 0; at < bytes.size(); at += length) result.push_back({bytes.substr(at, length)});
  if (cut) result.push_back({{}, true});
  return result;
}

void closeHard(tcp::socket& socket) {
  boost::system::error_code ignored;
  socket.set_option(asio::socket_base::linger(true, 0), ignored);
  socket.close(ignored);
}

asio::awaitable<void> pause(std::chrono::milliseconds time) {
  asio::steady_timer timer(co_await asio::this_coro::executor, time);
  co_await timer.async_wait(use_awaitable);
}

}  // namespace

struct LocalService::Running {
  // One client of the game server. Answers may overtake each other, their bytes never mix.
  struct Game : std::enable_shared_from_this<Game> {
    Game(Running& r, tcp::socket s) : running(r), socket(std::move(s)) { running.games.insert(this); }
    ~Game() { running.games.erase(this); }

    void send(std::deque<Piece> added) {
      waiting.insert(waiting.end(), std::move_iterator(added.begin()), std::move_iterator(added.end()));
      if (!std::exchange(writing, true))
        asio::co_spawn(socket.get_executor(), write(shared_from_this()), asio::detached);
    }

    static asio::awaitable<void> write(std::shared_ptr<Game> self) {
      while (!self->waiting.empty()) {
        const Piece piece = std::move(self->waiting.front());
        self->waiting.pop_front();
        co_await asio::async_write(self->socket, asio::buffer(piece.bytes), use_awaitable);
        if (piece.last) self->socket.close();
        if (!self->waiting.empty()) co_await pause(std::chrono::milliseconds(1));  // so that pieces arrive as pieces
      }
      self->writing = false;
    }

    Running& running;
    tcp::socket socket;
    std::deque<Piece> waiting;
    bool writing = false;
    bool verified = false;
    std::optional<Cities::Player> player;  // who logged in on it
  };

  explicit Running(Options o)
      : options(std::move(o)),
        web(io, {asio::ip::address_v4::loopback(), options.webPort}),
        game(io, {asio::ip::address_v4::loopback(), options.gamePort}) {
    answers.clock = options.clock;
    if (!options.answers.empty()) answers.read(options.answers);
    if (!options.memory.empty()) readMemory();
    hidePasswords();
    answers.state["web"] = fmt::format("http://127.0.0.1:{}", web.local_endpoint().port());
    answers.state["host"] = "127.0.0.1";
    answers.state["game_port"] = game.local_endpoint().port();
    answers.state["files"] = options.files.string();
    asio::co_spawn(io, accept(web, &Running::serveWeb), asio::detached);
    asio::co_spawn(io, accept(game, &Running::serveGame), asio::detached);
    thread = std::thread([this] { io.run(); });
  }

  // Two services would undo what the other one writes.
  void readMemory() {
    fs::create_directories(fs::absolute(options.memory).parent_path());
    const std::string lock = options.memory.string() + ".lock";
    std::ofstream(lock, std::ios::app).close();
    memoryLock = boost::interprocess::file_lock(lock.c_str());
    if (!memoryLock.try_lock())
      throw Error("{} is in use: the game already runs in another window", options.memory.string());
    if (const auto text = readFile(options.memory))
      answers.state = parseJson(*text, options.memory.string()).as_object();
  }

  // They used to be kept as they are.
  void hidePasswords() {
    if (JsonObject* const passwords = answers.state["passwords"].if_object())
      for (auto& [name, password] : *passwords)
        if (!isKeptPassword(jsonText(password))) password = keptPassword(jsonText(password));
  }

  ~Running() {
    io.stop();
    thread.join();
  }

  // Runs it on the service's thread and waits for what it gives.
  template <class F>
  auto ask(F function) {
    return asio::post(io, std::packaged_task<std::invoke_result_t<F>()>(std::move(function))).get();
  }

  asio::awaitable<void> accept(tcp::acceptor& acceptor, asio::awaitable<void> (Running::*serve)(tcp::socket)) {
    for (;;) {
      tcp::socket socket = co_await acceptor.async_accept(use_awaitable);
      socket.set_option(tcp::no_delay(true));
      asio::co_spawn(io, (this->*serve)(std::move(socket)), asio::detached);
    }
  }

  Answers::Answer answer(const JsonObject& request, Game* game = nullptr) {
    const std::string name = subjectOf(request);
    remember(request);
    try {
      Answers::Answer found =
          answers.answer(request, [&] { return game ? askCity(*game, request) : std::optional<Json>(); });
      say("{}{}", name, found.found ? "" : ": no row answers this");
      if (found.remembered && !options.memory.empty())
        replaceFile(options.memory, writeJson(answers.state, {.indent = true}));
      return found;
    } catch (const Refusal& refusal) {
      say("{} is refused: {}", name, refusal.what());
      return {.found = true, .but = {.status = kNotAllowed}};
    } catch (const std::exception& error) {
      say("{}: {}", name, error.what());
      return {.but = {.status = 500}};
    }
  }

  void remember(JsonObject request) {
    constexpr size_t kMost = 2000;
    requests.push_back(std::move(request));
    if (requests.size() > kMost) requests.pop_front();
  }

  // ---- Cities

  Cities& cities() {
    if (!kept) {
      static const GameTables tables(options.answers.parent_path());  // reading them takes a while
      const fs::path newCity = options.answers / "cities" / "new.json";
      kept.emplace(tables, parseJson(readFile(newCity).value_or(""), newCity.string()),
          options.memory.empty() ? fs::path() : fs::path(options.memory.string() + ".cities"));
    }
    return *kept;
  }

  std::optional<Json> askCity(Game& game, const JsonObject& said) {
    const std::string message = jsonText(said.at("message"));
    if (options.answers.empty() || !City::knows(message)) return {};
    const Cities::Player player{said.at("user").to_number<int64_t>(), said.at("server").to_number<int64_t>()};
    if (message == kLogin)
      enter(game, player);
    else if (game.player != player)
      throw Refusal("Nobody logged in here as {}", player.user);

    // A request may be on its way for a while, and a client's clock runs by what it last heard of this one.
    constexpr auto kBehind = std::chrono::minutes(1), kAhead = std::chrono::minutes(0);
    const WallTime now = answers.now(), claimed(std::chrono::milliseconds(said.at("time").to_number<int64_t>()));
    City::Request request{.message = message,
        .building = said.at("building").to_number<int64_t>(),
        .time = message == kLogin ? now : std::clamp<WallTime>(claimed, now - kBehind, now + kAhead)};
    for (int i = 0; const Json* parameter = said.if_contains(fmt::format("param{}", i)); ++i)
      request.parameters.push_back(jsonText(*parameter));
    JsonArray replies = cities().answer(player, request);
    if (message == kLogin || message == "C2S_Return_Home")
      replies.back().at("data").at("city").as_object()["name"] =
          answers.get(fmt::format("roles.{}.{}.userName", player.user, player.server));
    return replies.size() == 1 ? std::move(replies[0]) : Json(std::move(replies));
  }

  static constexpr int kFirstServer = 1;

  // As if he had registered, chosen the first server and taken his name there.
  void setUp(std::string_view account, const JsonObject& city) {
    const auto group = [this](const char* name) -> JsonObject& {
      Json& kept = answers.state[name];
      return kept.is_object() ? kept.get_object() : kept.emplace_object();
    };
    constexpr int64_t kFirst = 9000;
    const int64_t id = kFirst + static_cast<int64_t>(group("accounts").size());
    const std::string check = fmt::format("check{}", id);
    if (!group("accounts").contains(account)) {
      group("accounts")[account] = {{"id", id}, {"check", check}};
      group("checks")[check] = id;
      group("chosen")[std::to_string(id)] = kFirstServer;
      group("roles")[std::to_string(id)] = {
          {std::to_string(kFirstServer), {{"serverId", kFirstServer}, {"userName", account}}}};
    }
    cities().change(playerOf(account), city);
  }

  Cities::Player playerOf(std::string_view account) const {
    return {answers.get(fmt::format("accounts.{}.id", account)).to_number<int64_t>(), kFirstServer};
  }

  // A player is in one place only.
  void enter(Game& game, const Cities::Player& player) {
    for (Game* const other : games)
      if (other != &game && other->player == player) {
        other->player.reset();
        other->send(
            {{frame(kGameCommand, writeJson({{"messageType", ""}, {"error", kLoggedInElsewhere}, {"data", ""}}))},
                {{}, true}});
      }
    game.player = player;
  }

  template <class... A>
  void say(fmt::format_string<A...> text, A&&... arguments) {
    if (options.tell) options.tell(fmt::format(text, std::forward<A>(arguments)...));
  }

  // ---- Account centre and file server

  asio::awaitable<void> serveWeb(tcp::socket socket) {
    boost::beast::flat_buffer buffer;
    for (bool open = true; open;) {
      http::request_parser<http::string_body> parser;
      parser.body_limit(kLongestMessage);
      co_await http::async_read(socket, buffer, parser, use_awaitable);
      const http::request<http::string_body>& request = parser.get();
      const JsonObject said = describe(request);
      const Answers::Answer found = answer(said);
      if (found.but.wait) co_await pause(std::chrono::milliseconds(found.but.wait));
      if (found.but.refuse) closeHard(socket);
      if (found.but.silent) continue;
      for (const Piece& piece : pieces(respond(found), found.but)) {
        co_await asio::async_write(socket, asio::buffer(piece.bytes), use_awaitable);
        if (found.but.split) co_await pause(std::chrono::milliseconds(1));
        if (piece.last) socket.close();
      }
      open = request.keep_alive();
    }
  }

  static JsonObject describe(const http::request<http::string_body>& request) {
    const std::string_view target(request.target().data(), request.target().size());
    const size_t question = std::min(target.find('?'), target.size());
    JsonObject headers;
    for (const auto& field : request) {
      std::string name(field.name_string());
      std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
      headers[name] = std::string_view(field.value().data(), field.value().size());
    }
    JsonObject said;
    said["path"] = decodePercent(target.substr(0, question));
    said["method"] = std::string_view(request.method_string().data(), request.method_string().size());
    said["body"] = request.body();
    said["headers"] = std::move(headers);
    if (question < target.size()) readForm(target.substr(question + 1), said);
    if (request.body().starts_with("param0=")) readForm(request.body(), said);
    return said;
  }

  static std::string respond(const Answers::Answer& found) {
    int status = found.but.status ? found.but.status : found.found ? 200 : 404;
    std::string body = jsonText(found.content);
    if (!found.file.empty()) {
      auto content = readFile(found.file);
      if (!content) status = 404;
      body = content ? std::move(*content) : "There is no such file";
    } else if (!found.found) {
      body = "No row answers this";
    }
    std::string head =
        fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\n", found.but.redirect.empty() ? status : 302,
            std::string_view(http::obsolete_reason(static_cast<http::status>(status))), body.size());
    if (!found.but.redirect.empty()) head += fmt::format("Location: {}\r\n", found.but.redirect);
    return head + "\r\n" + body;
  }

  // ---- Game server

  asio::awaitable<void> serveGame(tcp::socket accepted) {
    const auto game = std::make_shared<Game>(*this, std::move(accepted));
    const Answers::Answer greeting = answer({{"message", "connect"}});
    if (greeting.but.refuse) closeHard(game->socket);
    for (;;) {
      // The length of the rest, the command, the length of the payload, the payload.
      int32_t header[3];
      co_await asio::async_read(game->socket, asio::buffer(header), use_awaitable);
      const auto [length, command, size] = header;
      if (size < 0 || size > kLongestMessage || length != size + 8) {
        say("A frame with wrong lengths: {}, {}", length, size);
        closeHard(game->socket);
        co_return;
      }
      std::string payload(static_cast<size_t>(size), '\0');
      co_await asio::async_read(game->socket, asio::buffer(payload), use_awaitable);
      if (command == kVerification) game->verified = verify(payload);
      if (!game->verified && !options.verification.empty()) {
        say("A connection without the right verification is closed");
        game->socket.close();
        co_return;
      }
      if (command == kGameCommand) asio::co_spawn(io, reply(game, std::move(payload)), asio::detached);
    }
  }

  bool verify(std::string_view text) {
    const bool right = options.verification.empty() || text == options.verification;
    remember({{"message", "verification"}, {"right", right}});
    return right;
  }

  asio::awaitable<void> reply(std::shared_ptr<Game> game, std::string text) {
    JsonObject said;
    Answers::Answer found;
    try {
      said = readMessage(text);
      found = answer(said, game.get());
    } catch (const std::exception& error) {
      say("A message is refused: {}", error.what());
      remember({{"message", "refused"}, {"why", error.what()}});
      game->send({{frame(kGameCommand, R"({"messageType":"","error":-1,"data":""})")}});
      co_return;
    }
    if (found.but.wait) co_await pause(std::chrono::milliseconds(found.but.wait));
    if (found.but.refuse) closeHard(game->socket);
    if (found.but.silent || found.but.refuse || (!found.found && !found.but.status)) co_return;
    const JsonArray replies = found.content.is_array() ? found.content.get_array() : JsonArray{found.content};
    for (const Json& each : replies) {
      JsonObject whole{{"messageType", said.at("message")}, {"error", 1}};
      if (const JsonObject* given = each.if_object())
        for (const auto& entry : *given) whole[entry.key()] = entry.value();
      if (found.but.status) whole["error"] = found.but.status;
      game->send(pieces(frame(kGameCommand, writeJson(whole)), found.but));
    }
  }

  // Seven header fields and the parameters.
  static JsonObject readMessage(std::string_view text) {
    std::vector<std::string_view> fields;
    for (size_t start = 0; start <= text.size();) {
      const size_t end = std::min(text.find(kSeparator, start), text.size());
      fields.push_back(text.substr(start, end - start));
      start = end + kSeparator.size();
    }
    if (fields.size() < kHeaderFields) throw Error("{} header fields instead of {}", fields.size(), kHeaderFields);
    const auto count = readNumber<size_t>(fields[6], "The parameter count");
    size_t given = fields.size() - kHeaderFields;
    if (count == 0 && given == 1 && fields.back().empty()) given = 0;  // a body without parameters
    if (given != count) throw Error("{} has {} parameters and says {}", fields[2], given, count);
    const auto longId = readNumber<int64_t>(fields[0], "The user id");
    JsonObject said{{"message", fields[2]}, {"user", longId / kServerIds},
        {"server", readNumber<int64_t>(fields[1], "The server id")}, {"group", fields[3]},
        {"building", readNumber<int64_t>(fields[4], "The building id")},
        {"time", readNumber<int64_t>(fields[5], "The time")}};
    for (size_t i = 0; i < count; ++i) said[fmt::format("param{}", i)] = fields[kHeaderFields + i];
    return said;
  }

  Options options;
  boost::interprocess::file_lock memoryLock;  // as long as this process lives
  Answers answers;
  std::deque<JsonObject> requests;  // the newest ones
  std::set<Game*> games;
  std::optional<Cities> kept;
  asio::io_context io{1};
  tcp::acceptor web, game;
  std::thread thread;
};

LocalService::LocalService(Options options) : running_(std::make_unique<Running>(std::move(options))) {}
LocalService::~LocalService() = default;

uint16_t LocalService::webPort() const { return running_->web.local_endpoint().port(); }
uint16_t LocalService::gamePort() const { return running_->game.local_endpoint().port(); }
std::string LocalService::address() const { return fmt::format("http://127.0.0.1:{}", webPort()); }
std::string LocalService::clientSettings() const {
  const JsonObject environment{{"ServerPath", address() + "/UserServer/dwr/{0}"}, {"PostLogPath", address() + "/err"},
      {"TrackPath", address() + "/log"}, {"Verification", running_->options.verification}};
  return writeJson(JsonObject{{"Test", environment}}, {.indent = true});
}

void LocalService::add(std::string_view rows) {
  running_->ask([&] { running_->answers.add(parseJson(rows, "rows")); });
}
void LocalService::add(const JsonObject& row) {
  running_->ask([&] { running_->answers.add(row); });
}

void LocalService::push(const Json& reply) {
  JsonObject whole = reply.as_object();
  if (!whole.contains("error")) whole["error"] = 1;
  sendBytes(frame(kGameCommand, writeJson(whole)));
}

void LocalService::sendBytes(std::string bytes) {
  running_->ask([&] {
    for (Running::Game* game : running_->games) game->send({{bytes}});
  });
}

void LocalService::closeGameConnections(bool reset) {
  running_->ask([&] {
    for (Running::Game* game : running_->games) reset ? closeHard(game->socket) : game->socket.close();
  });
}

std::vector<JsonObject> LocalService::requests() const {
  return running_->ask([&] { return std::vector(running_->requests.begin(), running_->requests.end()); });
}

JsonObject LocalService::request(std::string_view messageOrPath) const {
  const std::vector<JsonObject> all = requests();
  const auto found =
      std::find_if(all.rbegin(), all.rend(), [&](const auto& one) { return subjectOf(one) == messageOrPath; });
  return found == all.rend() ? JsonObject() : *found;
}

int LocalService::count(std::string_view messageOrPath) const {
  const std::vector<JsonObject> all = requests();
  return static_cast<int>(
      std::count_if(all.begin(), all.end(), [&](const auto& one) { return subjectOf(one) == messageOrPath; }));
}

void LocalService::player(std::string_view account, std::string_view city) {
  const Json more = parseJson(city, "a player's city");
  running_->ask([&] { running_->setUp(account, more.as_object()); });
}

JsonObject LocalService::city(std::string_view account) const {
  return running_->ask([&] { return running_->cities().get(running_->playerOf(account)); });
}

size_t LocalService::gameConnections() const {
  return running_->ask([&] { return running_->games.size(); });
}

Json LocalService::remembered(std::string_view path) const {
  return running_->ask([&] { return running_->answers.get(path); });
}

std::string LocalService::frame(int32_t command, std::string_view payload) {
  const auto size = static_cast<int32_t>(payload.size());
  const int32_t header[] = {size + 12, 0, command, size};
  std::string bytes(reinterpret_cast<const char*>(header), sizeof header);
  return bytes.append(payload);
}

}  // namespace Ostra
