#pragma once

#include <boost/asio.hpp>
#include <chrono>
#include <list>
#include <memory>
#include <vector>

namespace Ostra {

// One connection, as long as somebody holds it.
struct Guest {
  using Clock = std::chrono::steady_clock;

  explicit Guest(boost::asio::ip::tcp::socket s) : socket(std::move(s)) {}
  void hear() { heard = Clock::now(); }
  void close(bool hard = false);  // hard: without a farewell

  boost::asio::ip::tcp::socket socket;
  Clock::time_point heard = Clock::now();
  std::chrono::seconds patience{30};  // how long it may be silent
  bool isPlayer = false;
};

// All who are connected. Whoever is silent for too long has to go; when all places are taken, the one who was silent
// for longest, players last. So nobody can keep others out by coming often.
class Guests {
public:
  Guests();

  std::shared_ptr<Guest> welcome(boost::asio::ip::tcp::socket socket);
  void makeRoom();  // one has to go
  void sendTheSilentAway();

private:
  std::vector<std::shared_ptr<Guest>> present();

  size_t most_;
  std::list<std::weak_ptr<Guest>> all_;
};

}  // namespace Ostra
