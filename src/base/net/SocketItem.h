#pragma once

#include <atomic>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Ostra {

// A connection to the game server. It sends and receives on the thread of `io` and calls the callbacks there. Call its
// functions on the main thread.
class SocketItem : public std::enable_shared_from_this<SocketItem> {
public:
  static constexpr size_t MSG_MAX_LENGTH = 8192;  // maximum number of bytes that are received at once

  struct Callbacks {
    std::function<void()> OnConnectFinished, OnSendFinished, OnServerClose;
    std::function<bool(std::string_view bytes)> OnReceiveData;  // returns false to pause receiving until ReceiveOn()
    std::function<void(int32_t code, const std::string& why)> OnSocketError;
  };

  SocketItem(boost::asio::io_context& io, Callbacks callbacks);

  void Connect(const std::string& address, int32_t port);  // `address`: a host name, or an IPv4 or IPv6 address
  // Sends one message. Wait for OnSendFinished, which is called when all bytes are sent, before you send the next
  // message.
  void Send(std::shared_ptr<const std::string> bytes);
  void ReceiveOn();  // continues to receive after OnReceiveData has returned false
  void Close();
  bool IsConnected() const { return connected_; }

private:
  using Operation = boost::asio::awaitable<void>;
  template <class Step>
  void start(Step step);
  Operation connect(std::string address, int32_t port);
  Operation receive();
  Operation send(std::shared_ptr<const std::string> bytes);
  void catchSocketError(std::exception_ptr error);

  Callbacks callbacks_;
  boost::asio::ip::tcp::socket clientSocket_;
  boost::asio::steady_timer pauseTimer_;
  std::atomic<bool> connected_ = false, closed_ = false;
};

}  // namespace Ostra
