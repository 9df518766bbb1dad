#pragma once

#include <boost/asio.hpp>
#include <chrono>
#include <list>
#include <memory>
#include <vector>

namespace Ostra {

// A connection to a client. It closes when the last reference to it is released.
struct ClientConnection {
  using Clock = std::chrono::steady_clock;

  explicit ClientConnection(boost::asio::ip::tcp::socket s) : socket(std::move(s)) {}
  // Call it for each request: restarts the timeout of the connection.
  void noteRequest() { lastRequest = Clock::now(); }
  void close(bool hard = false);  // hard: resets the connection, so that unsent data is lost

  boost::asio::ip::tcp::socket socket;
  Clock::time_point lastRequest = Clock::now();
  std::chrono::seconds timeout = kTimeout;  // closes after this time without a request
  int64_t account = 0;                      // account of the logged-in player; 0: there is no login

  static constexpr std::chrono::seconds kTimeout{30};
};

// All connections of clients. A connection that is silent for too long is closed. If there are too many connections,
// the connection that has been silent for longest is closed; connections of logged-in players are closed last. But if
// logged-in players hold more than three quarters of the maximum, the account with the most connections loses one. So a
// client can't block other players, neither by connecting often nor by staying connected.
class ClientConnections {
public:
  explicit ClientConnections(size_t most = limitByHandles()) : most_(most) {}

  std::shared_ptr<ClientConnection> addConnection(boost::asio::ip::tcp::socket socket);
  void makeRoom();  // closes the connection that is the least important
  void closeIdle();

private:
  static size_t limitByHandles();
  std::vector<std::shared_ptr<ClientConnection>> openConnections();

  const size_t most_;
  std::list<std::weak_ptr<ClientConnection>> all_;
};

}  // namespace Ostra
