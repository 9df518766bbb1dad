#pragma once

#include <boost/interprocess/sync/file_lock.hpp>
#include <optional>

#include "Cities.h"
#include "LocalService.h"
#include "PredefinedRequestAnswers.h"
#include "ServiceDatabase.h"
#include "requests/Raids.h"

namespace Ostra {

// Answers one request after another, with a row of the PredefinedRequestAnswers, with data of the player's city, or
// with one of the WebHandlers. Changes are saved in one transaction before the client gets the answer. If that fails,
// they are undone.
class RequestProcessor {
public:
  explicit RequestProcessor(const LocalService::Options& options);

  struct PlayerConnection {                // a game connection
    std::optional<Cities::Player> player;  // none: not logged in
    WallTime silentUntil;                  // end of the last long silence, in which the client's requests didn't arrive
    WallTime::duration postponed{};        // how much later the requests from this silence count: see timeOf()
  };
  // `connection`: the connection of a game message; null: a web request or a new connection.
  PredefinedRequestAnswers::Answer answer(const JsonObject& request, PlayerConnection* connection = nullptr);

  // Creates an account with a player on the first server if there is none yet. `city` overwrites members of its city.
  void setUp(std::string_view account, const JsonObject& city);
  Cities::Player playerOf(std::string_view account) const;
  Cities& cities();

  void endRaid(BotRaid raid, const JsonArray& log);
  std::vector<Announcement> takeAnnouncements();  // the announcements of the last request

  std::function<void(const BotRaid&)> simulateRaid;  // set it before the first request: cities() copies it
  PredefinedRequestAnswers answers;

private:
  void readAccounts();
  void readOldAccounts(const std::filesystem::path& file);
  void saveChanges();
  void undoChanges();  // undoes the changes of a failed request
  void addWaitingMessages(const PlayerConnection& connection, std::string_view message, Json& answer);
  WallTime timeOf(PlayerConnection& connection, int64_t claimed) const;
  std::optional<Json> askCity(PlayerConnection& connection, const JsonObject& parsed);
  std::optional<Json> askWebHandler(const JsonObject& request);
  void logIn(PlayerConnection& connection, const Cities::Player& player);

  template <class... A>
  void say(fmt::format_string<A...> text, A&&... arguments) {
    if (options_.tell) options_.tell(fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  void sayError(fmt::format_string<A...> text, A&&... arguments) {
    if (options_.tellError) options_.tellError(fmt::format(text, std::forward<A>(arguments)...));
  }

  const LocalService::Options& options_;
  boost::interprocess::file_lock lock_;  // prevents a second service with the same files
  std::optional<ServiceDatabase> database_;
  std::optional<Cities> cities_;
};

}  // namespace Ostra
