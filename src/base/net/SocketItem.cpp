#include "net/SocketItem.h"

#include <array>
#include <atomic>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <thread>

#include "net/SocketError.h"
#include "values/Error.h"

namespace Ostra {

namespace asio = boost::asio;
using asio::use_awaitable;
using asio::ip::tcp;

namespace {

constexpr auto kLookupCheckInterval = std::chrono::milliseconds(5);

// The system's name lookup can take long and can't be cancelled. It therefore runs on its own thread, and nothing waits
// for that thread.
struct HostLookup {
  std::atomic<bool> ended = false;
  tcp::resolver::results_type found;

  static std::shared_ptr<const HostLookup> start(const std::string& address, int32_t port) {
    const auto lookup = std::make_shared<HostLookup>();
    std::thread([lookup, address, port] {
      asio::io_context io;
      boost::system::error_code unknown;
      lookup->found = tcp::resolver(io).resolve(address, std::to_string(port), unknown);
      lookup->ended = true;
    }).detach();
    return lookup;
  }
};

}  // namespace

SocketItem::SocketItem(asio::io_context& io, Callbacks callbacks)
    : callbacks_(std::move(callbacks)), clientSocket_(io), pauseTimer_(io, asio::steady_timer::time_point::max()) {}

// Each operation keeps the connection alive until it has ended.
template <class Step>
void SocketItem::start(Step step) {
  asio::co_spawn(
      clientSocket_.get_executor(), [self = shared_from_this(), step]() -> Operation { co_await step(*self); },
      [self = shared_from_this()](std::exception_ptr error) {
        if (error) self->catchSocketError(error);
      });
}

void SocketItem::Connect(const std::string& address, int32_t port) {
  start([=](SocketItem& self) { return self.connect(address, port); });
}

void SocketItem::Send(std::shared_ptr<const std::string> bytes) {
  start([=](SocketItem& self) { return self.send(bytes); });
}

void SocketItem::ReceiveOn() {
  asio::post(clientSocket_.get_executor(), [self = shared_from_this()] { self->pauseTimer_.cancel(); });
}

void SocketItem::Close() {
  connected_ = false;
  if (closed_.exchange(true)) return;
  asio::post(clientSocket_.get_executor(), [self = shared_from_this()] {
    boost::system::error_code ignored;
    self->clientSocket_.close(ignored);
    self->pauseTimer_.cancel();
  });
}

SocketItem::Operation SocketItem::connect(std::string address, int32_t port) {
  // An IP address also uses the lookup, which returns it unchanged.
  const auto lookup = HostLookup::start(address, port);
  asio::steady_timer again(clientSocket_.get_executor());
  while (!lookup->ended) {
    if (closed_) co_return;
    again.expires_after(kLookupCheckInterval);
    co_await again.async_wait(use_awaitable);
  }
  if (lookup->found.empty()) throw Error("域名解析后未找到ip地址:{}", address);
  if (closed_) co_return;
  co_await asio::async_connect(clientSocket_, lookup->found, use_awaitable);  // tries one address after the other
  clientSocket_.set_option(tcp::no_delay(true));
  connected_ = true;
  callbacks_.OnConnectFinished();
  co_await receive();
}

SocketItem::Operation SocketItem::receive() {
  std::array<char, MSG_MAX_LENGTH> buffer;
  clientSocket_.non_blocking(true);
  while (!closed_) {
    boost::system::error_code error;
    const size_t count = clientSocket_.read_some(asio::buffer(buffer), error);
    if (error == asio::error::would_block) {
      co_await clientSocket_.async_wait(tcp::socket::wait_read, use_awaitable);
    } else if (error == asio::error::eof) {
      callbacks_.OnServerClose();
      Close();
    } else if (error) {
      throw boost::system::system_error(error);
    } else if (!callbacks_.OnReceiveData({buffer.data(), count}) && !closed_) {
      co_await pauseTimer_.async_wait(asio::redirect_error(use_awaitable, error));
    }
  }
}

SocketItem::Operation SocketItem::send(std::shared_ptr<const std::string> bytes) {
  co_await asio::async_write(clientSocket_, asio::buffer(*bytes), use_awaitable);
  callbacks_.OnSendFinished();
}

void SocketItem::catchSocketError(std::exception_ptr error) {
  if (closed_) return;
  int32_t code = SocketError::kNoCode;
  std::string why;
  try {
    std::rethrow_exception(error);
  } catch (const boost::system::system_error& known) {
    code = socketErrorCode(std::error_code(known.code()).default_error_condition());
  } catch (const std::exception& other) {
    why = other.what();
  }
  callbacks_.OnSocketError(code, why);
  Close();
}

}  // namespace Ostra
