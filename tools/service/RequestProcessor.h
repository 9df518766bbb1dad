#pragma once

#include <boost/interprocess/sync/file_lock.hpp>
#include <optional>

#include "Answers.h"
#include "Cities.h"
#include "LocalService.h"
#include "Password.h"
#include "Store.h"
#include "requests/Raids.h"

namespace Ostra {

// Where one request after another is answered: by a row, or by the player's city. What that changes is written whole
// before anybody hears of it; when it can't be written, it didn't happen.
class RequestProcessor {
public:
  explicit RequestProcessor(const LocalService::Options& options);

  struct Visitor {                         // a connection of the game
    std::optional<Cities::Player> player;  // who logged in on it
  };
  Answers::Answer answer(const JsonObject& request, Visitor* visitor = nullptr);

  // As if he had registered, chosen the first server and taken his name there.
  void setUp(std::string_view account, const JsonObject& city);
  Cities::Player playerOf(std::string_view account) const;
  Cities& cities();

  void endRaid(BotRaid raid, const JsonArray& log);
  std::vector<Announcement> takeAnnouncements();  // of the last request

  std::function<void(const BotRaid&)> fightMeanwhile;  // for the cities, before they are asked for
  Answers answers;
  PasswordAttempts guesses;

private:
  void readMemory();
  void readOldMemory(const std::filesystem::path& file);
  void keepChanges();
  void takeBack();  // what a request did that failed
  void tellNews(const Visitor& visitor, std::string_view message, Json& answer);
  std::optional<Json> askCity(Visitor& visitor, const JsonObject& said);
  std::optional<Json> askCall(const JsonObject& request);
  void enter(Visitor& visitor, const Cities::Player& player);

  template <class... A>
  void say(fmt::format_string<A...> text, A&&... arguments) {
    if (options_.tell) options_.tell(fmt::format(text, std::forward<A>(arguments)...));
  }

  const LocalService::Options& options_;
  boost::interprocess::file_lock lock_;  // as long as this process lives
  std::optional<Store> store_;
  std::optional<Cities> cities_;
};

}  // namespace Ostra
