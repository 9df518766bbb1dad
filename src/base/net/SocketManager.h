#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "core/OstraSynchronize.h"
#include "net/SocketError.h"
#include "world/Event.h"

namespace Ostra {

class SocketItem;

// The only connection to the game server. A message is sent as a packet with a command number and a payload. After an
// error, the manager neither connects again nor repeats a message. In each frame of the game, it calls the handlers of
// at most one message, and raises OnConnect or OnError at most once.
class SocketManager : public OstraSynchronize::IOstraSynchronize {
public:
  enum class SocketStatus { None, Connect, Idle, Sending, Error, Close };
  using Payload = std::shared_ptr<const std::string>;  // shared, so that listeners can keep it without a copy
  struct Message {
    int32_t CommandID = 0;
    Payload Bytes;
  };
  class ByteBuffer;

  static SocketManager& Instance();
  SocketManager();
  ~SocketManager() override;

  void Init();
  void Connect(const std::string& address, int32_t port);
  void Close();
  void Send(int32_t command, std::string_view payload);
  void AddReceiveEvent(int32_t command, Callback<const Payload&> handler);
  void RemoveReceiveEvent(int32_t command, const Callback<const Payload&>& handler);
  void Synchronize() override;
  void Dispose() override { Close(); }

  SocketStatus socketStatus() const;
  // Returns the number of the current connection. Use it to ignore events of an earlier connection.
  uint64_t connection() const { return connections_; }

  Event<> OnStartConnect, OnConnect;
  Event<int32_t> OnError;  // an error code: see socketErrorName()

private:
  struct Thread;

  void send();
  void setError(int32_t code, const std::string& why);
  bool receive(std::string_view bytes);
  template <class Change>
  auto ifCurrent(uint64_t connection, Change change);

  std::map<int32_t, Event<const Payload&>> receiveMessageEventDic_;
  std::shared_ptr<SocketItem> socket_;
  uint64_t connections_ = 0;
  // The last payload that was passed to handlers. It expires when all of them have processed it. Only then is it
  // reported that the server has closed the connection.
  std::weak_ptr<const std::string> lastPayload_;

  // Shared with the connection's thread.
  mutable std::mutex mutex_;
  // Increased by each Close(). Events of an earlier connection have an older number and are ignored.
  uint64_t generation_ = 0;
  SocketStatus socketStatus_ = SocketStatus::None;
  int32_t socketError_ = 0;
  std::string errorText_;        // details about socketError_ for the log
  bool closedByServer_ = false;  // the server has closed the connection; reported after all earlier messages
  std::unique_ptr<ByteBuffer> byteBuffer_;
  std::deque<Message> receiveMessageQueue_;
  size_t receivedBytes_ = 0;
  bool receivePaused_ = false;
  // Messages that wait to be sent. While the status is Sending, the first one is being sent.
  std::deque<std::shared_ptr<const std::string>> waitSendMessageQueue_;

  std::unique_ptr<Thread> thread_;
};

// Splits the received bytes into messages. Throws an Error for an invalid packet.
class SocketManager::ByteBuffer {
public:
  std::function<void(Message)> OnMessageReady;

  void AddBytes(std::string_view bytes);

private:
  static constexpr size_t kHeader = 16;
  static constexpr size_t kMinLen = 12;  // number of bytes that must have arrived before the length of a packet is read
  static constexpr int32_t kMaxLength = 64 << 20;

  void readHeader();

  std::array<char, kHeader> header_;
  size_t headerSize_ = 0;
  int32_t command_ = 0;
  std::shared_ptr<std::string> payload_;
  // Missing bytes of the payload, and of the part behind the payload, which is ignored.
  size_t payloadLeft_ = 0, restLeft_ = 0;
};

}  // namespace Ostra
