#include "LocalService.h"

#include <boost/asio.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <deque>
#include <future>
#include <set>
#include <thread>

#include "ClientConnections.h"
#include "Password.h"
#include "RaidSimulatorProcess.h"
#include "RequestParser.h"
#include "RequestProcessor.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra {

namespace asio = boost::asio;
namespace fs = std::filesystem;
namespace http = boost::beast::http;
using asio::use_awaitable;
using asio::ip::tcp;

namespace {

constexpr std::string_view kLogin = "1";
constexpr int32_t kVerification = 1, kGameCommand = 2;
// Maximum sizes in bytes. Only logged-in players may send long messages: otherwise all connections together could need
// too much memory.
constexpr int32_t kLongestVerification = 512, kLongestLogin = 64 << 10, kLongestMessage = 2 << 20;
constexpr int32_t kLongestWebRequest = 256 << 10;
constexpr int32_t kLoggedInElsewhere = -4;           // error code of a reply
constexpr size_t kMostUnread = 32 << 20;             // bytes that may wait for a client before it is disconnected
constexpr std::chrono::minutes kPlayersTimeout{15};  // clients send a heartbeat every 5 minutes

std::string subjectOf(const JsonObject& request) {
  const Json* message = request.if_contains(key::kMessage);
  return jsonText(message ? *message : request.at(key::kPath));
}

struct OutgoingChunk {
  std::string bytes;
  bool last = false;  // true: the connection closes after this chunk
};

std::deque<OutgoingChunk> chunks(std::string bytes, const NetworkFault& fault) {
  if (fault.garble)
    for (size_t i = bytes.size() / 2; i < bytes.size() && i < bytes.size() / 2 + 8; ++i) bytes[i] ^= 0x55;
  const bool cut = fault.cut >= 0;
  if (cut) bytes.resize(std::min(bytes.size(), static_cast<size_t>(fault.cut)));
  const size_t length = fault.split > 0 ? static_cast<size_t>(fault.split) : std::max<size_t>(bytes.size(), 1);
  std::deque<OutgoingChunk> result;
  for (size_t at = 0; at < bytes.size(); at += length) result.push_back({bytes.substr(at, length)});
  if (cut) result.push_back({{}, true});
  return result;
}

// Runs a function on the pool, and continues on the caller's thread with the result.
template <class F>
asio::awaitable<std::invoke_result_t<F>> runOn(asio::thread_pool& pool, F function) {
  return asio::co_spawn(
      pool, [=]() -> asio::awaitable<std::invoke_result_t<F>> { co_return function(); }, use_awaitable);
}

asio::awaitable<void> pause(std::chrono::milliseconds time) {
  asio::steady_timer timer(co_await asio::this_coro::executor, time);
  co_await timer.async_wait(use_awaitable);
}

}  // namespace

struct LocalService::Server {
  // A client of the game server. Answers may be sent in another order than the requests, but their bytes never mix.
  struct GameClientSession : std::enable_shared_from_this<GameClientSession> {
    GameClientSession(Server& r, std::shared_ptr<ClientConnection> g) : server(r), connection(std::move(g)) {
      server.games.insert(this);
    }
    ~GameClientSession() { server.games.erase(this); }

    void send(std::deque<OutgoingChunk> added) {
      for (const OutgoingChunk& chunk : added) unread += chunk.bytes.size();
      if (unread > kMostUnread) return connection->close(true);
      waiting.insert(waiting.end(), std::move_iterator(added.begin()), std::move_iterator(added.end()));
      if (!std::exchange(writing, true))
        asio::co_spawn(connection->socket.get_executor(), write(shared_from_this()), asio::detached);
    }

    int32_t longestMessage() const {
      return !verified ? kLongestVerification : !playerConnection.player ? kLongestLogin : kLongestMessage;
    }

    static asio::awaitable<void> write(std::shared_ptr<GameClientSession> self) {
      while (!self->waiting.empty()) {
        const OutgoingChunk chunk = std::move(self->waiting.front());
        self->waiting.pop_front();
        co_await asio::async_write(self->connection->socket, asio::buffer(chunk.bytes), use_awaitable);
        self->unread -= chunk.bytes.size();
        if (chunk.last) self->connection->close();
        // Pauses between two chunks: otherwise the client would receive them as one.
        if (!self->waiting.empty()) co_await pause(std::chrono::milliseconds(1));
      }
      self->writing = false;
    }

    Server& server;
    std::shared_ptr<ClientConnection> connection;
    std::deque<OutgoingChunk> waiting;
    size_t unread = 0;  // bytes that aren't sent yet
    bool writing = false;
    bool verified = false;
    RequestProcessor::PlayerConnection playerConnection;
  };

  explicit Server(Options o)
      : options(std::move(o)),
        processor(options),
        web(io, {asio::ip::address_v4::loopback(), options.webPort}),
        game(io, {asio::ip::address_v4::loopback(), options.gamePort}) {
    JsonObject& state = processor.answers.state;
    state[key::kWeb] = fmt::format("http://127.0.0.1:{}", web.local_endpoint().port());
    state[key::kHost] = "127.0.0.1";
    state[key::kGamePort] = game.local_endpoint().port();
    state[key::kFiles] = options.files.string();
    if (!options.fight.empty())
      processor.simulateRaid = [this](const BotRaid& raid) { asio::co_spawn(io, fight(raid), asio::detached); };
    asio::co_spawn(io, accept(web, &Server::serveWeb), asio::detached);
    asio::co_spawn(io, accept(game, &Server::serveGame), asio::detached);
    asio::co_spawn(io, watch(), asio::detached);
    thread = std::thread([this] { io.run(); });
  }

  ~Server() {
    io.stop();
    thread.join();
    fights.end();
    for (asio::thread_pool* const pool : {&proving, &registering, &fighting})
      pool->join();  // waits for tasks that still run, because they post their results to `io`
  }

  // Runs the function on the service's thread and returns its result.
  template <class F>
  auto ask(F function) {
    return asio::post(io, std::packaged_task<std::invoke_result_t<F>()>(std::move(function))).get();
  }

  asio::awaitable<void> accept(
      tcp::acceptor& acceptor, asio::awaitable<void> (Server::*serve)(std::shared_ptr<ClientConnection>)) {
    for (;;) {
      boost::system::error_code error;
      tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      if (error) {  // no handle is free, or the client has disconnected
        connections.makeRoom();
        co_await pause(std::chrono::milliseconds(20));
        continue;
      }
      socket.set_option(tcp::no_delay(true), error);
      asio::co_spawn(io, (this->*serve)(connections.addConnection(std::move(socket))), asio::detached);
    }
  }

  asio::awaitable<void> watch() {
    for (;;) {
      co_await pause(std::chrono::seconds(1));
      connections.closeIdle();
    }
  }

  void remember(JsonObject request) {
    constexpr size_t kMost = 2000;
    if (!options.keepsRequests) return;
    requests.push_back(std::move(request));
    if (requests.size() > kMost) requests.pop_front();
  }

  // Logs the player out of all other connections.
  void logOutElsewhere(GameClientSession& entered) {
    const std::string farewell = writeJson({{"messageType", ""}, {"error", kLoggedInElsewhere}, {"data", ""}});
    for (GameClientSession* const other : games)
      if (other != &entered && other->playerConnection.player == entered.playerConnection.player) {
        other->playerConnection.player.reset();
        other->connection->account = 0;
        other->connection->timeout = ClientConnection::kTimeout;  // for a client that doesn't receive `farewell`
        other->send({{frame(kGameCommand, farewell)}, {{}, true}});
      }
  }

  template <class... A>
  void say(fmt::format_string<A...> text, A&&... arguments) {
    if (options.tell) options.tell(fmt::format(text, std::forward<A>(arguments)...));
  }

  // --- Account centre and file server.

  asio::awaitable<void> serveWeb(std::shared_ptr<ClientConnection> connection) {
    boost::beast::flat_buffer buffer;
    for (bool open = true; open;) {
      http::request_parser<http::string_body> parser;
      parser.body_limit(kLongestWebRequest);
      co_await http::async_read(connection->socket, buffer, parser, use_awaitable);
      connection->noteRequest();
      const http::request<http::string_body>& request = parser.get();
      PredefinedRequestAnswers::Answer found{.fault = {.status = 400}};
      JsonObject parsed;
      try {
        parsed = readWebRequest(request);
        remember(parsed);
        found = processor.answer(parsed);
        for (const Announcement& each : processor.takeAnnouncements()) announce(each);
      } catch (const std::exception& error) {
        say("Refused a web request: {}", error.what());
      }
      while (!found.toProve.empty()) found = co_await checkPassword(parsed, found.toProve);
      if (found.fault.wait) co_await pause(std::chrono::milliseconds(found.fault.wait));
      if (found.fault.refuse) connection->close(true);
      if (found.fault.silent) continue;
      for (const OutgoingChunk& chunk : chunks(respond(found), found.fault)) {
        co_await asio::async_write(connection->socket, asio::buffer(chunk.bytes), use_awaitable);
        if (found.fault.split) co_await pause(std::chrono::milliseconds(1));
        if (chunk.last) connection->close();
      }
      open = request.keep_alive();
    }
  }

  // Computes the password hash that the answer to a login or registration needs, and then processes the request again
  // with this hash. Hashing is slow on purpose, so other requests are answered meanwhile. Logins and registrations have
  // separate threads, so that registrations can't delay logins.
  asio::awaitable<PredefinedRequestAnswers::Answer> checkPassword(JsonObject parsed, std::string toProve) {
    const size_t colon = std::min(toProve.find(':'), toProve.size());
    const std::string account = toProve.substr(0, colon),
                      password = toProve.substr(std::min(colon + 1, toProve.size()));
    const auto stored = [&] { return processor.answers.remembered("passwords", account); };
    if (const Json* const known = stored()) {
      const auto attempt = [this, account, password, hash = jsonText(*known), now = processor.answers.now()] {
        return passwordAttempts.check(account, password, hash, now);
      };
      const std::optional<std::string> proof = co_await runOn(proving, attempt);
      if (proof)
        parsed[key::kProof] = *proof;
      else
        parsed[key::kTooManyGuesses] = true;
    } else {
      parsed[key::kProof] = co_await runOn(registering, [password] { return hashPassword(password); });
      // If another client has registered this name meanwhile, the request starts again.
      if (stored()) parsed.erase(key::kProof);
    }
    if (parsed.contains(key::kProof)) parsed[key::kProven] = std::move(toProve);
    co_return processor.answer(parsed);
  }

  // Simulates the raid of a bot while the player is already in the city, and notifies the player at its end. If another
  // raid is still being simulated, this raid doesn't take place.
  asio::awaitable<void> fight(BotRaid raid) {
    if (std::exchange(isFighting, true)) co_return;
    say("A bot raids an absent player");
    try {
      const JsonArray log = co_await runOn(fighting, [&] { return fights.play(raid.match); });
      processor.endRaid(std::move(raid), log);
      say("The bot's raid has ended");
    } catch (const std::exception& error) {
      if (options.tellError) options.tellError(fmt::format("The bot's raid failed: {}", error.what()));
    }
    isFighting = false;
  }

  static std::string respond(const PredefinedRequestAnswers::Answer& found) {
    int status = found.fault.status ? found.fault.status : found.found ? 200 : 404;
    std::string body = jsonText(found.content);
    if (!found.file.empty()) {
      auto content = readFile(found.file);
      if (!content) status = 404;
      body = content ? std::move(*content) : "The file doesn't exist";
    } else if (!found.found) {
      body = "No row answers this request";
    }
    std::string head =
        fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\n", found.fault.redirect.empty() ? status : 302,
            std::string_view(http::obsolete_reason(static_cast<http::status>(status))), body.size());
    if (!found.fault.redirect.empty()) head += fmt::format("Location: {}\r\n", found.fault.redirect);
    return head + "\r\n" + body;
  }

  // --- Game server.

  asio::awaitable<void> serveGame(std::shared_ptr<ClientConnection> connection) {
    const auto game = std::make_shared<GameClientSession>(*this, connection);
    remember({{"message", "connect"}});
    const PredefinedRequestAnswers::Answer greeting = processor.answer({{"message", "connect"}});
    if (greeting.fault.refuse) connection->close(true);
    for (;;) {
      // A frame from a client: length of the rest, command, length of the payload, payload.
      int32_t header[3];
      co_await asio::async_read(connection->socket, asio::buffer(header), use_awaitable);
      const auto [length, command, size] = header;
      if (size < 0 || size > game->longestMessage() || length != size + 8) {
        say("Closed a connection: a message has the invalid lengths {} and {}", length, size);
        connection->close(true);
        co_return;
      }
      std::string payload(static_cast<size_t>(size), '\0');
      co_await asio::async_read(connection->socket, asio::buffer(payload), use_awaitable);
      connection->noteRequest();
      if (command == kVerification) game->verified = verify(payload);
      if (!game->verified && !options.verification.empty()) {
        say("Closed a connection: the verification text is wrong");
        connection->close();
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

  asio::awaitable<void> reply(std::shared_ptr<GameClientSession> game, std::string text) {
    JsonObject parsed;
    PredefinedRequestAnswers::Answer found;
    std::vector<Announcement> news;
    try {
      parsed = readGameMessage(text);
      remember(parsed);
      found = processor.answer(parsed, &game->playerConnection);
      news = processor.takeAnnouncements();
      if (game->playerConnection.player && textIn(parsed, key::kMessage) == kLogin) {
        game->connection->account = game->playerConnection.player->user;
        game->connection->timeout = kPlayersTimeout;
        logOutElsewhere(*game);
      }
    } catch (const std::exception& error) {
      say("Refused a message: {}", error.what());
      remember({{"message", "refused"}, {"why", error.what()}});
      game->send({{frame(kGameCommand, R"({"messageType":"","error":-1,"data":""})")}});
      co_return;
    }
    if (found.fault.wait) co_await pause(std::chrono::milliseconds(found.fault.wait));
    if (found.fault.refuse) game->connection->close(true);
    if (found.fault.silent || found.fault.refuse) co_return;
    if (!found.found && !found.fault.status) {
      if (options.answers.empty()) co_return;   // a test without a folder of answers sends them itself, with push()
      found.content = {{"exInfo", "unknown"}};  // the client may wait for a reply
    }
    const JsonArray replies = found.content.is_array() ? found.content.get_array() : JsonArray{found.content};
    for (const Json& each : replies) {
      JsonObject whole{{"messageType", parsed.at(key::kMessage)}, {"error", 1}};
      if (const JsonObject* given = each.if_object())
        for (const auto& entry : *given) whole[entry.key()] = entry.value();
      if (found.fault.status) whole[key::kError] = found.fault.status;
      game->send(chunks(frame(kGameCommand, writeJson(whole)), found.fault));
    }
    for (const Announcement& each : news) announce(each);
  }

  void announce(const Announcement& news) {
    const JsonObject message = {{"messageType", "C2S_Roll_Msg_Send"}, {"error", 1}, {"data", news.text}};
    for (GameClientSession* const online : games)
      if (online->playerConnection.player && online->playerConnection.player->server == news.server)
        online->send({{frame(kGameCommand, writeJson(message))}});
  }

  const Options options;
  RequestProcessor processor;
  std::deque<JsonObject> requests;  // the newest requests, for requests()
  std::set<GameClientSession*> games;
  ClientConnections connections;
  RaidSimulatorProcess fights{options.fight, options.files};
  bool isFighting = false;
  PasswordAttempts passwordAttempts;  // used only on the thread of `proving`
  asio::thread_pool proving{1}, registering{1}, fighting{1};
  asio::io_context io{1};
  tcp::acceptor web, game;
  std::thread thread;
};

LocalService::LocalService(Options options) {
  if (!options.tellError) options.tellError = options.tell;
  server_ = std::make_unique<Server>(std::move(options));
}
LocalService::~LocalService() = default;

uint16_t LocalService::webPort() const { return server_->web.local_endpoint().port(); }
uint16_t LocalService::gamePort() const { return server_->game.local_endpoint().port(); }
std::string LocalService::address() const { return fmt::format("http://127.0.0.1:{}", webPort()); }
std::string LocalService::clientSettings() const {
  const JsonObject environment{{"ServerPath", address() + "/UserServer/dwr/{0}"}, {"PostLogPath", address() + "/err"},
      {"TrackPath", address() + "/log"}, {"Verification", server_->options.verification}};
  return writeJson(JsonObject{{"Test", environment}}, {.indent = true});
}

void LocalService::add(std::string_view rows) {
  server_->ask([&] { server_->processor.answers.add(parseJson(rows, "rows")); });
}
void LocalService::add(const JsonObject& row) {
  server_->ask([&] { server_->processor.answers.add(row); });
}

void LocalService::push(const Json& reply) {
  JsonObject whole = reply.as_object();
  if (!whole.contains(key::kError)) whole[key::kError] = 1;
  sendBytes(frame(kGameCommand, writeJson(whole)));
}

void LocalService::sendBytes(std::string bytes) {
  server_->ask([&] {
    for (Server::GameClientSession* game : server_->games) game->send({{bytes}});
  });
}

void LocalService::closeGameConnections(bool reset) {
  server_->ask([&] {
    for (Server::GameClientSession* game : server_->games) game->connection->close(reset);
  });
}

std::vector<JsonObject> LocalService::requests() const {
  return server_->ask([&] { return std::vector(server_->requests.begin(), server_->requests.end()); });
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
  server_->ask([&] { server_->processor.setUp(account, more.as_object()); });
}

// Returns a copy with its own memory, because the service's thread frees the memory of the JSON that it parsed.
JsonObject LocalService::city(std::string_view account) const {
  JsonObject city;
  server_->ask([&] { city = server_->processor.cities().get(server_->processor.playerOf(account)); });
  return city;
}

size_t LocalService::gameConnections() const {
  return server_->ask([&] { return server_->games.size(); });
}

Json LocalService::remembered(std::string_view path) const {
  return server_->ask([&] { return server_->processor.answers.get(path); });
}

std::string LocalService::frame(int32_t command, std::string_view payload) {
  const auto size = static_cast<int32_t>(payload.size());
  const int32_t header[] = {size + 12, 0, command, size};
  std::string bytes(reinterpret_cast<const char*>(header), sizeof header);
  return bytes.append(payload);
}

}  // namespace Ostra
