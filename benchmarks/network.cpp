#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/json/parse.hpp>
#include <future>

#include "Bench.h"
#include "net/SendJsonDataToServerHelper.h"
#include "service/LocalService.h"
#include "values/Json.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

using boost::asio::ip::tcp;

// Returns an answer to a login with as many buildings as fit into about `length` bytes.
std::string loginAnswer(size_t length) {
  JsonArray buildings;
  std::string text;
  for (int64_t id = 9'000'000'000; text.size() * buildings.size() < length; ++id) {
    buildings.push_back(JsonObject{{"guid", id}, {"codeName", "Bui_Wall_01"}, {"level", id % 20}, {"x", id % 64},
        {"y", id % 61}, {"endTime", 1'700'000'000'000 + id}, {"name", "城墙"}, {"buffs", JsonArray{1, 2.5, nullptr}}});
    if (text.empty()) text = writeJson(buildings[0]);
  }
  return writeJson(JsonObject{{"messageType", "1"}, {"error", 1}, {"data", std::move(buildings)}});
}

// Measures the time from the first sent byte until the answer is parsed.
void measureLoginAnswer() {
  const std::string frame = LocalService::frame(2, loginAnswer(5'000'000));
  boost::asio::io_context io;
  tcp::acceptor acceptor(io, {boost::asio::ip::address_v4::loopback(), 0});

  bool arrived = false;
  auto& server = SendJsonDataToServerHelper::Instance();
  server.Init();
  server.AddCommandID2Event("1", [&](const ServerJsonPackage&) { arrived = true; });
  SocketManager::Instance().Init();
  SocketManager::Instance().Connect("127.0.0.1", acceptor.local_endpoint().port());
  tcp::socket toClient = acceptor.accept();

  tcp::socket plain(io);
  plain.connect(acceptor.local_endpoint());
  tcp::socket toPlain = acceptor.accept();

  const auto send = [&](tcp::socket& to) {
    return std::async(std::launch::async, [&] { boost::asio::write(to, boost::asio::buffer(frame)); });
  };
  ratio(
      "login_answer_to_recv_and_parse", 1.3,
      [&] {
        const auto sending = send(toClient);
        arrived = false;
        while (!arrived) World::current().step(0.001);
      },
      [&] {
        const auto sending = send(toPlain);
        std::string received(frame.size(), '\0');
        for (size_t at = 0; at < received.size();)
          at += plain.receive(boost::asio::buffer(received.data() + at, received.size() - at));
        benchmark::DoNotOptimize(boost::json::parse(std::string_view(received).substr(16)));
      });
}

const BenchmarkSuite kNetwork("network", [] {
  const World world;
  measureLoginAnswer();
});

}  // namespace
}  // namespace Ostra::bench
