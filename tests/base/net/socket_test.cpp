#include <dlfcn.h>
#include <netdb.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "core/Bytes.h"
#include "core/EventHelper.h"
#include "net/HttpMessage.h"
#include "net/ServiceTest.h"
#include "net/SocketManager.h"

// Replaces the system's name lookup. The lookup of "slow.invalid" always fails. While `lookupsHang` is true, it first
// blocks, for about 20 seconds at most.
static std::atomic<bool> lookupsHang = false;
static std::atomic<int> lookupsBegun = 0;

extern "C" int getaddrinfo(const char* node, const char* service, const addrinfo* hints, addrinfo** found) {
  if (node && std::string_view(node) == "slow.invalid") {
    ++lookupsBegun;
    for (int i = 0; lookupsHang && i < 20'000; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return EAI_NONAME;
  }
  return reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"))(node, service, hints, found);
}

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = SocketManager::SocketStatus;

std::string frame(std::string_view payload) { return LocalService::frame(2, payload); }

// Passes a stream of bytes to a ByteBuffer in pieces of `length` bytes. Returns the payloads of the messages in it.
std::vector<std::string> split(std::string_view stream, size_t length) {
  std::vector<std::string> payloads;
  SocketManager::ByteBuffer buffer;
  buffer.OnMessageReady = [&](const SocketManager::Message& message) { payloads.push_back(*message.Bytes); };
  for (size_t at = 0; at < stream.size(); at += length) buffer.AddBytes(stream.substr(at, length));
  return payloads;
}

std::string rawFrame(int32_t length, int32_t payloadLength, std::string_view rest = {}) {
  ByteWriter bytes;
  for (const int32_t field : {length, 77, 2, payloadLength}) bytes.little<int32_t>(field);
  bytes.bytes(rest);
  return bytes.take();
}

TEST(ByteBuffer, MessagesAreJoinedFromPiecesOfAnySize) {
  // The third message has bytes behind its payload, which are ignored.
  const std::string stream =
      frame("one") + frame("") + rawFrame(12 + 5 + 3, 5, "three...") + frame(std::string(100, 'x'));
  for (const size_t length : {1, 2, 7, 16, 17, 4096})
    EXPECT_THAT(split(stream, length), ElementsAre("one", "", "three", std::string(100, 'x'))) << length;
  EXPECT_THAT(split(stream.substr(0, 15), 15), IsEmpty());
}

TEST(ByteBuffer, InvalidLengthsAreRefused) {
  const std::pair<int32_t, int32_t> kCases[] = {
      {11, 0}, {-1, 0}, {INT32_MIN, 0}, {INT32_MAX, 0}, {12, 1}, {20, -1}, {20, 9}};
  for (const auto& [length, payload] : kCases) EXPECT_THROW(split(rawFrame(length, payload), 5), Error) << length;
}

class Socket : public ServiceTest {
protected:
  Socket() {
    socket.Init();
    socket.OnStartConnect += [this] { events.push_back("start"); };
    socket.OnConnect += [this] { events.push_back("connect"); };
    socket.OnError += [this](int32_t code) { events.push_back(fmt::format("error {}", code)); };
    socket.AddReceiveEvent(2, [this](const SocketManager::Payload& payload) { received.push_back(*payload); });
  }

  void connect() {
    socket.Connect("127.0.0.1", local().gamePort());
    ASSERT_TRUE(stepUntil([&] { return socket.socketStatus() == Status::Idle && local().gameConnections() == 1; }));
  }
  bool fails() {
    return stepUntil([&] { return events.back().starts_with("error"); });
  }

  SocketManager& socket = SocketManager::Instance();
  std::vector<std::string> events, received;
};

TEST_F(Socket, ListenersCanSendAsSoonAsTheSocketConnects) {
  socket.OnConnect += [&] {
    EXPECT_EQ(socket.socketStatus(), Status::Idle);
    socket.Send(2, "1!#1!#First!#!#0!#0!#0");
    socket.Send(2, "1!#1!#Second!#!#0!#0!#0");
  };
  connect();
  ASSERT_TRUE(stepUntil([&] { return local().count("Second") == 1; }));
  EXPECT_EQ(local().count("First"), 1);
  EXPECT_THAT(events, ElementsAre("start", "connect"));
  socket.Close();
  EXPECT_TRUE(stepUntil([&] { return local().gameConnections() == 0; }));
  EXPECT_THAT(events, ElementsAre("start", "connect"));
}

TEST_F(Socket, OneMessageIsDeliveredPerFrame) {
  connect();
  local().sendBytes(frame("a") + frame("b") + frame("c"));
  ASSERT_TRUE(stepUntil([&] { return !received.empty(); }));
  EXPECT_THAT(received, ElementsAre("a"));
  frames(1);
  EXPECT_THAT(received, ElementsAre("a", "b"));
  frames(2);
  EXPECT_THAT(received, ElementsAre("a", "b", "c"));
}

TEST_F(Socket, RemovedListenerReceivesNothing) {
  int heard = 0;
  const Callback<const SocketManager::Payload&> listener = [&](const SocketManager::Payload&) { ++heard; };
  socket.AddReceiveEvent(2, listener);
  connect();
  local().sendBytes(frame("a"));
  ASSERT_TRUE(stepUntil([&] { return received.size() == 1; }));
  socket.RemoveReceiveEvent(2, listener);
  local().sendBytes(frame("b"));
  ASSERT_TRUE(stepUntil([&] { return received.size() == 2; }));
  EXPECT_EQ(heard, 1);
}

TEST_F(Socket, TenThousandMessagesArriveInOrder) {
  constexpr int kCount = 10'000;
  connect();
  std::string all;
  for (int i = 0; i < kCount; ++i) all += frame(std::to_string(i));
  local().sendBytes(all);
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while (received.size() < kCount && std::chrono::steady_clock::now() < end) frames(1, 0.001);
  ASSERT_EQ(received.size(), kCount);
  for (int i = 0; i < kCount; ++i) ASSERT_EQ(received[static_cast<size_t>(i)], std::to_string(i));
}

TEST_F(Socket, ReceivingPausesWhileTooManyMessagesWait) {
  boost::asio::io_context io;
  boost::asio::ip::tcp::acceptor acceptor(io, {boost::asio::ip::address_v4::loopback(), 0});
  socket.Connect("127.0.0.1", acceptor.local_endpoint().port());
  boost::asio::ip::tcp::socket server = acceptor.accept();
  server.non_blocking(true);
  const std::string message = frame(std::string(1 << 20, 'x'));
  size_t sent = 0;
  // Sends until the connection has accepted nothing for a while, and at least `messages` messages were sent since the
  // start of the test. Stops after 200 messages.
  const auto sendAtLeast = [&](size_t messages) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    for (int idle = 0; (idle < 50 || sent < messages * message.size()) && sent < 200 * message.size();) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << sent / message.size();
      boost::system::error_code full;
      const size_t at = sent % message.size();
      const size_t taken = server.write_some(boost::asio::buffer(message.data() + at, message.size() - at), full);
      sent += taken;
      idle = taken ? 0 : idle + 1;
      if (!taken) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  };
  constexpr size_t kMost = 90;  // about 64 messages may wait in the client; the system's buffers hold some more
  sendAtLeast(64);
  EXPECT_LE(sent / message.size(), kMost);
  frames(20);
  sendAtLeast(64);
  EXPECT_LE(sent / message.size(), kMost) << "more than half of the messages still wait, so receiving hasn't continued";
  frames(20);
  sendAtLeast(40 + 64);
}

TEST_F(Socket, NewConnectionDiscardsWaitingMessages) {
  connect();
  local().sendBytes(frame("old 1") + frame("old 2"));
  ASSERT_TRUE(stepUntil([&] { return !received.empty(); }));
  connect();
  stepAWhile();
  EXPECT_THAT(received, ElementsAre("old 1"));
  EXPECT_THAT(events, ElementsAre("start", "connect", "start", "connect"));
}

TEST_F(Socket, EachFailureHasItsErrorCode) {
  // Sending without a connection and an orderly close by the server give the same error code.
  socket.Send(2, "too early");
  frames(1);
  EXPECT_THAT(events, ElementsAre("error 10057"));
  EXPECT_EQ(socket.socketStatus(), Status::Close);

  connect();
  local().sendBytes(frame("last words") + frame("and more"));
  local().closeGameConnections();
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error 10057");
  EXPECT_THAT(received, ElementsAre("last words", "and more"));

  connect();
  local().closeGameConnections(true);
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error 10054");

  connect();
  local().sendBytes(frame("cut off in the middle").substr(0, 25));
  stepAWhile();
  EXPECT_EQ(events.back(), "connect");
  local().closeGameConnections(true);
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error 10054");

  connect();
  local().sendBytes(rawFrame(20, 9));
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error -1");
  EXPECT_TRUE(log.take("packet of 20 bytes that can't contain its payload of 9 bytes"));

  events.push_back("");
  socket.Connect("127.0.0.1", 1);
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error 10061");

  events.push_back("");
  socket.Connect("there.is.no.such.host.invalid", 1);
  EXPECT_EQ(events.back(), "start");
  ASSERT_TRUE(fails());
  EXPECT_EQ(events.back(), "error -1");
  EXPECT_TRUE(log.take("域名解析后未找到ip地址:there.is.no.such.host.invalid"));
  EXPECT_EQ(socket.socketStatus(), Status::Close);
}

TEST_F(Socket, UnhandledCommandIsReported) {
  connect();
  local().sendBytes(LocalService::frame(9, "?") + frame("after"));
  ASSERT_TRUE(stepUntil([&] { return !received.empty(); }));
  EXPECT_TRUE(log.take("command 9"));
}

TEST_F(Socket, HangingNameLookupDoesntBlockTheClient) {
  OstraHttp::HttpRequestManager::Instance().Init();
  local().add(R"({"when": {"path": "/a"}, "answer": "ok"})");
  lookupsHang = true;
  socket.Connect("slow.invalid", 1);
  const auto slow = HttpMessage::RequestHttpThread("http://slow.invalid/", HttpMethods::Get, "", {});
  ASSERT_TRUE(stepUntil([] { return lookupsBegun == 2; }));
  OstraHttp::HttpRequestManager::Instance().StopResponse(slow->RequestContext());
  std::string said;
  HttpMessage::RequestHttpThread(
      local().address() + "/a", HttpMethods::Get, "", [&](const std::string& text) { said = text; });
  EXPECT_TRUE(stepUntil([&] { return said == "ok"; }));
  connect();
  socket.Connect("slow.invalid", 1);
  ASSERT_TRUE(stepUntil([] { return lookupsBegun == 3; }));
  const auto before = std::chrono::steady_clock::now();
  restart();
  EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(10));
  lookupsHang = false;
}

TEST_F(Socket, ListenerMayReconnectAfterAnError) {
  socket.OnError += [&](int32_t) { socket.Connect("localhost", local().gamePort()); };
  socket.Send(2, "too early");
  EXPECT_TRUE(stepUntil([&] { return socket.socketStatus() == Status::Idle; }));
}

}  // namespace
}  // namespace Ostra
