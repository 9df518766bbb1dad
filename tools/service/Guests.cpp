#include "Guests.h"

#include <sys/resource.h>

#include <algorithm>
#include <vector>

namespace Ostra {

void Guest::close(bool hard) {
  boost::system::error_code ignored;
  if (hard) socket.set_option(boost::asio::socket_base::linger(true, 0), ignored);
  socket.close(ignored);
}

// Files need handles, too.
Guests::Guests() {
  constexpr rlim_t kMost = 1000;
  rlimit handles{};
  getrlimit(RLIMIT_NOFILE, &handles);
  most_ = std::min(kMost, handles.rlim_cur / 2);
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
  const auto first = std::ranges::min_element(
      open, {}, [](const std::shared_ptr<Guest>& guest) { return std::pair(guest->isPlayer, guest->heard); });
  if (first != open.end()) (*first)->close(true);
}

void Guests::sendTheSilentAway() {
  for (const std::shared_ptr<Guest>& guest : present())
    if (Guest::Clock::now() - guest->heard > guest->patience) guest->close(true);
}

}  // namespace Ostra
