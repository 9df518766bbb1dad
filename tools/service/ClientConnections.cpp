#include "ClientConnections.h"

#include <sys/resource.h>

#include <algorithm>
#include <map>
#include <tuple>

namespace Ostra {

void ClientConnection::close(bool hard) {
  boost::system::error_code ignored;
  if (hard) socket.set_option(boost::asio::socket_base::linger(true, 0), ignored);
  socket.close(ignored);
}

// Returns the maximum number of connections. Half of the file handles stay free for files.
size_t ClientConnections::limitByHandles() {
  constexpr rlim_t kMost = 1000;
  rlimit handles{};
  getrlimit(RLIMIT_NOFILE, &handles);
  return std::min(kMost, handles.rlim_cur / 2);
}

std::vector<std::shared_ptr<ClientConnection>> ClientConnections::openConnections() {
  std::vector<std::shared_ptr<ClientConnection>> open;
  all_.remove_if([&](const std::weak_ptr<ClientConnection>& each) {
    const std::shared_ptr<ClientConnection> connection = each.lock();
    const bool isGone = !connection || !connection->socket.is_open();
    if (!isGone) open.push_back(connection);
    return isGone;
  });
  return open;
}

std::shared_ptr<ClientConnection> ClientConnections::addConnection(boost::asio::ip::tcp::socket socket) {
  auto connection = std::make_shared<ClientConnection>(std::move(socket));
  all_.push_back(connection);
  if (all_.size() > most_ && openConnections().size() > most_) makeRoom();
  return connection;
}

void ClientConnections::makeRoom() {
  const auto open = openConnections();
  std::map<int64_t, size_t> placesOf;
  for (const std::shared_ptr<ClientConnection>& connection : open) ++placesOf[connection->account];
  const size_t players = open.size() - placesOf[0];
  const bool arePlayersTooMany = players > most_ / 4 * 3;
  const auto first = std::ranges::min_element(open, {}, [&](const std::shared_ptr<ClientConnection>& connection) {
    const bool isPlayer = connection->account != 0;
    return std::tuple(isPlayer != arePlayersTooMany,
        isPlayer ? -static_cast<int64_t>(placesOf[connection->account]) : 0, connection->lastRequest);
  });
  if (first != open.end()) (*first)->close(true);
}

void ClientConnections::closeIdle() {
  for (const std::shared_ptr<ClientConnection>& connection : openConnections())
    if (ClientConnection::Clock::now() - connection->lastRequest > connection->timeout) connection->close(true);
}

}  // namespace Ostra
