#include "Guests.h"

#include <sys/resource.h>

#include <algorithm>
#include <map>
#include <tuple>

namespace Ostra {

void Guest::close(bool hard) {
  boost::system::error_code ignored;
  if (hard) socket.set_option(boost::asio::socket_base::linger(true, 0), ignored);
  socket.close(ignored);
}

// Files need handles, too.
size_t Guests::mostByHandles() {
  constexpr rlim_t kMost = 1000;
  rlimit handles{};
  getrlimit(RLIMIT_NOFILE, &handles);
  return std::min(kMost, handles.rlim_cur / 2);
}

std::vector<std::shared_ptr<Guest>> Guests::present() {
  std::vector<std::shared_ptr<Guest>> open;
  all_.remove_if([&](const std::weak_ptr<Guest>& each) {
    const std::shared_ptr<Guest> guest = each.lock();
    const bool isGone = !guest || !guest->socket.is_open();
    if (!isGone) open.push_back(guest);
    return isGone;
  });
  return open;
}

std::shared_ptr<Guest> Guests::welcome(boost::asio::ip::tcp::socket socket) {
  auto guest = std::make_shared<Guest>(std::move(socket));
  all_.push_back(guest);
  if (all_.size() > most_ && present().size() > most_) makeRoom();
  return guest;
}

void Guests::makeRoom() {
  const auto open = present();
  std::map<int64_t, size_t> placesOf;
  for (const std::shared_ptr<Guest>& guest : open) ++placesOf[guest->account];
  const size_t players = open.size() - placesOf[0];
  const bool arePlayersTooMany = players > most_ / 4 * 3;
  const auto first = std::ranges::min_element(open, {}, [&](const std::shared_ptr<Guest>& guest) {
    const bool isPlayer = guest->account != 0;
    return std::tuple(
        isPlayer != arePlayersTooMany, isPlayer ? -static_cast<int64_t>(placesOf[guest->account]) : 0, guest->heard);
  });
  if (first != open.end()) (*first)->close(true);
}

void Guests::sendTheSilentAway() {
  for (const std::shared_ptr<Guest>& guest : present())
    if (Guest::Clock::now() - guest->heard > guest->patience) guest->close(true);
}

}  // namespace Ostra
