#include "FuzzTarget.h"
#include "net/SocketManager.h"

// The messages must be the same whether the stream arrives at once or byte by byte.
void Ostra::tryBytes(std::string_view bytes) {
  const auto split = [&](size_t length) {
    std::vector<std::string> messages;
    SocketManager::ByteBuffer buffer;
    buffer.OnMessageReady = [&](const SocketManager::Message& message) { messages.push_back(*message.Bytes); };
    try {
      for (size_t at = 0; at < bytes.size(); at += length) buffer.AddBytes(bytes.substr(at, length));
    } catch (const Error&) {
      messages.emplace_back("refused");
    }
    return messages;
  };
  if (split(1) != split(bytes.size() + 1)) __builtin_trap();
}
