#pragma once

#include <string>
#include <vector>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "service/LocalService.h"

namespace Ostra {

// Sends arbitrary requests to the service. get(), post() and hear() wait for the answer, and throw if there is none.
class UntrustedClient {
public:
  explicit UntrustedClient(uint16_t port);

  struct HttpResponse {
    int status = 0;
    std::string body;
  };
  HttpResponse get(const std::string& path, const std::string& headers = "");
  HttpResponse post(const std::string& path, const std::string& body);

  // For the game port. Call verify() first: a connection begins with the service's verification text. If the service
  // has none, any text is right.
  void verify(std::string_view text);
  void say(std::string_view message, int64_t user, const std::vector<std::string>& parameters = {}, int64_t time = 0,
      int64_t building = 0);
  Json hear();  // waits for the next reply
  void send(std::string_view bytes);
  bool isDisconnected();  // true: the service has closed the connection, or has sent nothing for 20 seconds

  // Gives the service time to answer. Waits until the service has closed the connection of an invalid request. Usually
  // it has answered all earlier requests by then.
  static void letAnswer(const LocalService& service);

private:
  HttpResponse ask(const std::string& request);
  void sendFrame(int32_t command, std::string_view payload);
  std::string read(size_t bytes);

  boost::asio::io_context io_;
  boost::asio::ip::tcp::socket socket_{io_};
};

}  // namespace Ostra
