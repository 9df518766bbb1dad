#include "net/SocketManager.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <thread>

#include "core/Bytes.h"
#include "core/EventHelper.h"
#include "net/SocketItem.h"

namespace Ostra {

namespace {

// Receiving pauses when the waiting messages exceed one of these limits. It continues when at most half of each limit
// is left.
constexpr size_t kMostMessages = 1000;
constexpr size_t kMostBytes = 64 << 20;

}  // namespace

struct SocketManager::Thread {
  boost::asio::io_context io{1};
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work{io.get_executor()};
  std::thread thread{[this] { io.run(); }};

  ~Thread() {
    io.stop();
    thread.join();
  }
};

SocketManager& SocketManager::Instance() { return service<SocketManager>(); }
SocketManager::SocketManager() = default;
SocketManager::~SocketManager() { Close(); }

void SocketManager::Init() { OstraSynchronize::OstraSynchronizeScript::AddSynchronizeItem(*this); }

// Returns a callback for the connection's thread, which calls `change` with the state locked. If the connection has
// been replaced or closed meanwhile, the callback does nothing.
template <class Change>
auto SocketManager::ifCurrent(uint64_t connection, Change change) {
  return [this, connection, change](const auto&... arguments) {
    const std::scoped_lock lock(mutex_);
    using Result = decltype(change(arguments...));
    return connection == generation_ ? change(arguments...) : Result();
  };
}

void SocketManager::Connect(const std::string& address, int32_t port) {
  Close();
  ++connections_;
  if (!thread_) thread_ = std::make_unique<Thread>();
  uint64_t connection;
  {
    const std::scoped_lock lock(mutex_);
    connection = generation_;
    socketStatus_ = SocketStatus::None;
    byteBuffer_ = std::make_unique<ByteBuffer>();
    byteBuffer_->OnMessageReady = [this](Message message) {
      receivedBytes_ += message.Bytes->size();
      receiveMessageQueue_.push_back(std::move(message));
    };
  }
  SocketItem::Callbacks callbacks;
  callbacks.OnConnectFinished = ifCurrent(connection, [this] { socketStatus_ = SocketStatus::Connect; });
  callbacks.OnSendFinished = ifCurrent(connection, [this] {
    waitSendMessageQueue_.pop_front();
    if (socketStatus_ == SocketStatus::Sending) socketStatus_ = SocketStatus::Idle;
  });
  callbacks.OnReceiveData = ifCurrent(connection, [this](std::string_view bytes) { return receive(bytes); });
  callbacks.OnSocketError =
      ifCurrent(connection, [this](int32_t code, const std::string& why) { setError(code, why); });
  callbacks.OnServerClose = ifCurrent(connection, [this] { closedByServer_ = true; });
  const auto socket = socket_ = std::make_shared<SocketItem>(thread_->io, std::move(callbacks));
  EventHelper::Do(OnStartConnect);
  socket->Connect(address, port);
}

void SocketManager::Close() {
  if (const auto socket = std::exchange(socket_, nullptr)) socket->Close();
  const std::scoped_lock lock(mutex_);
  ++generation_;
  receiveMessageQueue_.clear();
  receivedBytes_ = 0;
  receivePaused_ = false;
  waitSendMessageQueue_.clear();
  errorText_.clear();
  closedByServer_ = false;
  socketStatus_ = SocketStatus::Close;
}

void SocketManager::Send(int32_t command, std::string_view payload) {
  ByteWriter frame;
  frame.little<int32_t>(payload.size() + 8);
  frame.little<int32_t>(command);
  frame.little<int32_t>(payload.size());
  frame.bytes(payload);
  const std::scoped_lock lock(mutex_);
  waitSendMessageQueue_.push_back(std::make_shared<std::string>(frame.take()));
  send();
}

// Messages can be sent from OnConnect until the end of the connection. At any other time, a message causes the error
// kNotConnected.
void SocketManager::send() {
  const bool isOpen = socketStatus_ == SocketStatus::Idle || socketStatus_ == SocketStatus::Sending;
  if (!isOpen || !socket_->IsConnected()) return setError(SocketError::kNotConnected, {});
  if (socketStatus_ == SocketStatus::Sending || waitSendMessageQueue_.empty()) return;
  socketStatus_ = SocketStatus::Sending;
  socket_->Send(waitSendMessageQueue_.front());
}

// Only the first error is kept.
void SocketManager::setError(int32_t code, const std::string& why) {
  if (socketStatus_ == SocketStatus::Error) return;
  socketStatus_ = SocketStatus::Error;
  socketError_ = code;
  errorText_ = why;
}

bool SocketManager::receive(std::string_view bytes) {
  byteBuffer_->AddBytes(bytes);
  receivePaused_ = receiveMessageQueue_.size() > kMostMessages || receivedBytes_ > kMostBytes;
  return !receivePaused_;
}

void SocketManager::AddReceiveEvent(int32_t command, Callback<const Payload&> handler) {
  receiveMessageEventDic_[command] += std::move(handler);
}

void SocketManager::RemoveReceiveEvent(int32_t command, const Callback<const Payload&>& handler) {
  const auto handlers = receiveMessageEventDic_.find(command);
  if (handlers != receiveMessageEventDic_.end()) handlers->second -= handler;
}

SocketManager::SocketStatus SocketManager::socketStatus() const {
  const std::scoped_lock lock(mutex_);
  return socketStatus_;
}

void SocketManager::Synchronize() {
  Message message;
  {
    const std::scoped_lock lock(mutex_);
    if (!receiveMessageQueue_.empty()) {
      message = std::move(receiveMessageQueue_.front());
      receiveMessageQueue_.pop_front();
      receivedBytes_ -= message.Bytes->size();
      if (receivePaused_ && receiveMessageQueue_.size() <= kMostMessages / 2 && receivedBytes_ <= kMostBytes / 2) {
        receivePaused_ = false;
        socket_->ReceiveOn();
      }
    }
  }
  if (message.Bytes) {
    lastPayload_ = message.Bytes;
    const auto handlers = receiveMessageEventDic_.find(message.CommandID);
    if (handlers != receiveMessageEventDic_.end())
      EventHelper::Do(handlers->second, message.Bytes);
    else
      EventHelper::DoException("Unknown command {} from the server", message.CommandID);
    message.Bytes.reset();
  }

  SocketStatus status;
  int32_t code;
  std::string why;
  {
    const std::scoped_lock lock(mutex_);
    if (closedByServer_ && receiveMessageQueue_.empty() && lastPayload_.expired())
      setError(SocketError::kNotConnected, {});
    else if (!waitSendMessageQueue_.empty() && socketStatus_ == SocketStatus::Idle)
      send();
    status = socketStatus_;
    code = socketError_;
    why = std::exchange(errorText_, {});
    if (status == SocketStatus::Connect) socketStatus_ = SocketStatus::Idle;
  }
  if (status == SocketStatus::Connect) EventHelper::Do(OnConnect);
  if (status != SocketStatus::Error) return;
  if (!why.empty()) EventHelper::DoException(why);
  EventHelper::Do(OnError, code);
  if (socketStatus() == SocketStatus::Error) Close();  // unless a listener has connected again
}

void SocketManager::ByteBuffer::AddBytes(std::string_view bytes) {
  while (!bytes.empty()) {
    if (headerSize_ < kHeader) {
      const size_t taken = bytes.copy(header_.data() + headerSize_, kHeader - headerSize_);
      bytes.remove_prefix(taken);
      headerSize_ += taken;
      readHeader();
      if (headerSize_ < kHeader) return;
    }
    const std::string_view payload = bytes.substr(0, payloadLeft_);
    payload_->append(payload);
    payloadLeft_ -= payload.size();
    bytes.remove_prefix(payload.size());
    const size_t rest = payloadLeft_ ? 0 : std::min(restLeft_, bytes.size());
    restLeft_ -= rest;
    bytes.remove_prefix(rest);
    if (payloadLeft_ || restLeft_) return;
    headerSize_ = 0;
    OnMessageReady({command_, std::move(payload_)});
  }
}

// The header of a received packet consists of the length of the rest of the packet, four unused bytes, the command and
// the length of the payload. Sent packets don't have the unused bytes.
void SocketManager::ByteBuffer::readHeader() {
  if (headerSize_ < kMinLen) return;
  ByteReader header(std::string_view(header_.data(), headerSize_));
  const auto length = header.little<int32_t>();
  constexpr auto kBeforePayload = static_cast<int32_t>(kHeader - sizeof length);
  if (length < kBeforePayload || length > kMaxLength)
    throw Error("The server sent a packet with the invalid length {}", length);
  if (headerSize_ < kHeader) return;
  header.little<int32_t>();
  command_ = header.little<int32_t>();
  const auto size = header.little<int32_t>();
  if (size < 0 || size > length - kBeforePayload)
    throw Error("The server sent a packet of {} bytes that can't contain its payload of {} bytes", length, size);
  payload_ = std::make_shared<std::string>();
  payload_->reserve(static_cast<size_t>(size));
  payloadLeft_ = static_cast<size_t>(size);
  restLeft_ = static_cast<size_t>(length - kBeforePayload - size);
}

}  // namespace Ostra
