#pragma once

#include <boost/asio.hpp>
#include <chrono>
#include <list>
#include <memory>
#include <vector>

namespace Ostra {

// One connection, as long as somebody holds it.
struct ClientConnection {
  using Clock = std::chrono::steady_clock;

  explicit ClientConnection(boost::asio::ip::tcp::socket s) : socket(std::move(s)) {}
  void hear() { heard = Clock::now(); }
  void close(bool hard = false);  // hard: without a farewell

  boost::asio::ip::tcp::socket socket;
  Clock::time_point heard = Clock::now();
  std::chrono::seconds patience = kPatience;  // how long it may be silent
  int64_t account = 0;                        // whose player is in his city; 0: nobody's

  static constexpr std::chrono::seconds kPatience{30};
};

// All who are connected. Whoever is silent for too long has to go. When all places are taken the one who was silent for
// longest goes, players last; but some places are kept for those who log in, and then the account with the most players
// gives one up. So nobody can keep others out, neither by coming often nor by staying.
class ClientConnections {
public:
  explicit ClientConnections(size_t most = mostByHandles()) : most_(most) {}

  std::shared_ptr<ClientConnection> welcome(boost::asio::ip::tcp::socket socket);
  void makeRoom();  // one has to go
  void sendTheSilentAway();

private:
  static size_t mostByHandles();
  std::vector<std::shared_ptr<ClientConnection>> present();

  const size_t most_;
  std::list<std::weak_ptr<ClientConnection>> all_;
};

}  // namespace Ostra
