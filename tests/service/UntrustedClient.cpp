#include "UntrustedClient.h"

#include <sys/socket.h>

#include <cstring>

#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

#include "values/Error.h"

namespace Ostra {

namespace asio = boost::asio;

UntrustedClient::UntrustedClient(uint16_t port) {
  socket_.connect({asio::ip::address_v4::loopback(), port});
  const timeval patience{20, 0};
  setsockopt(socket_.native_handle(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
}

void UntrustedClient::send(std::string_view bytes) { asio::write(socket_, asio::buffer(bytes)); }

// Uses the system call directly, because it respects the time-out of the socket.
std::string UntrustedClient::read(size_t bytes) {
  std::string got(bytes, '\0');
  for (size_t at = 0; at < bytes;) {
    const ssize_t more = recv(socket_.native_handle(), got.data() + at, bytes - at, 0);
    if (more <= 0) throw Error("The service didn't answer, or closed the connection");
    at += static_cast<size_t>(more);
  }
  return got;
}

bool UntrustedClient::isDisconnected() {
  char byte = 0;
  return recv(socket_.native_handle(), &byte, 1, 0) <= 0;
}

void UntrustedClient::letAnswer(const LocalService& service) {
  UntrustedClient invalid(service.webPort());
  invalid.send("?\r\n\r\n");
  invalid.isDisconnected();
}

UntrustedClient::HttpResponse UntrustedClient::ask(const std::string& request) {
  send(request);
  std::string head;
  while (!head.ends_with("\r\n\r\n")) head += read(1);
  const size_t length = head.find("Content-Length: ") + 16;
  return {std::stoi(head.substr(9)), read(std::stoul(head.substr(length)))};
}

UntrustedClient::HttpResponse UntrustedClient::get(const std::string& path, const std::string& headers) {
  const char* const host = headers.starts_with("Host:") ? "" : "Host: 127.0.0.1\r\n";
  return ask(fmt::format("GET {} HTTP/1.1\r\n{}{}\r\n", path, host, headers));
}
UntrustedClient::HttpResponse UntrustedClient::post(const std::string& path, const std::string& body) {
  return ask(
      fmt::format("POST {} HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Length: {}\r\n\r\n{}", path, body.size(), body));
}

void UntrustedClient::sendFrame(int32_t command, std::string_view payload) {
  const auto size = static_cast<int32_t>(payload.size());
  const int32_t header[] = {size + 8, command, size};
  send(std::string(reinterpret_cast<const char*>(header), sizeof header).append(payload));
}

void UntrustedClient::verify(std::string_view text) { sendFrame(1, text); }

void UntrustedClient::say(std::string_view message, int64_t user, const std::vector<std::string>& parameters,
    int64_t time, int64_t building) {
  constexpr int64_t kServer = 1;
  std::string text = fmt::format("{}!#{}!#{}!#TownHall!#{}!#{}!#{}", user * 10'000'000 + kServer, kServer, message,
      building, time, parameters.size());
  for (const std::string& parameter : parameters) text += "!#" + parameter;
  if (parameters.empty()) text += "!#";
  sendFrame(2, text);
}

Json UntrustedClient::hear() {
  int32_t header[4];
  const std::string bytes = read(sizeof header);
  std::memcpy(header, bytes.data(), sizeof header);
  return parseJson(read(static_cast<size_t>(header[3])), "a reply");
}

}  // namespace Ostra
