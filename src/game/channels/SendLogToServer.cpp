#include "channels/SendLogToServer.h"

#include "app/Platform.h"
#include "assets/GameVersionManager.h"
#include "channels/Channel.h"
#include "core/GameConfigManager.h"
#include "core/ThreadRun.h"
#include "net/HttpMessage.h"
#include "state/PlayerData.h"
#include "tables/TimeHelper.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

// Parts of log lines about network errors. Lines that contain one of them aren't sent.
constexpr std::string_view kNotSent[] = {"连接超时!", "SocketError:", "连接错误:"};

// Maximum of unanswered requests. Further lines are skipped, because the game needs the connections.
constexpr int kMaxUnanswered = 4;

}  // namespace

// Starts the upload of log lines. A line isn't sent at once, but by the main thread in the next frame at the latest: a
// worker thread may have written it, or the main thread in the middle of other work.
void SendLogToServer::Init() {
  ThreadRun::Initialize();
  listening_ = Log::listen(Log::From::AnyThread, [this](const LogLine& line) {
    if (!World::exists() || !World::current().playing() || (onMainThread() && isSending_)) return;
    ThreadRun::QueueOnMainThread(
        [this, line, time = World::current().clock.now()] { handleLogMessageReceived(line, time); });
  });
}

void SendLogToServer::handleLogMessageReceived(const LogLine& line, WallTime time) {
  if (std::ranges::any_of(kNotSent, [&](std::string_view part) { return line.text.find(part) != std::string::npos; }))
    return;
  isSending_ = true;
  try {
    const auto& player = GameData::PlayerData::Instance();
    sendLog({
        .uid = player.IsLogin() ? player.UserLongId() : 0,
        .channelId = Channel::Instance()->GetChannelID(),
        .logType = static_cast<int32_t>(line.kind),
        .log = line.text,
        .version = GameVersion::GameVersionManager::Instance().GameVersion,
        .deviceModel = service<Platform>().deviceModel,
        .dateTime = TimeHelper::DateTimeToJavaLongTime(time),
    });
  } catch (const std::exception&) {  // the line isn't sent
  }
  isSending_ = false;
}

void SendLogToServer::sendLog(const LogItem& item) {
  const std::string& address = GameConfigManager::Instance().PostLogPath;
  if (address.empty() || unanswered_ >= kMaxUnanswered) return;
  ++unanswered_;
  HttpMessage::RequestHttpThread(
      address, HttpMethods::Post, writeJson(TypeConverter<LogItem>::write(item)),
      [this](const std::string&) { --unanswered_; }, [this](HttpMessage&) { --unanswered_; }, HttpMessage::Report::No);
}

using LogItem = SendLogToServer::LogItem;
const MemberTable<LogItem> kLogItem = Members<&LogItem::uid, &LogItem::channelId, &LogItem::logType, &LogItem::log,
    &LogItem::version, &LogItem::deviceModel, &LogItem::dateTime>{};

}  // namespace Ostra
