#include "net/SendJsonDataToServerHelper.h"

#include <algorithm>
#include <boost/asio/post.hpp>
#include <charconv>
#include <utility>

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "core/ThreadRun.h"
#include "net/ErrorDialog.h"
#include "net/ServerBytesMessage.h"
#include "net/XqProtocol.h"
#include "net/messages/MessageTable.h"
#include "tables/LanguageManager.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

// Seconds until all open requests that show the wait mask must be answered. Each new one restarts this time.
constexpr float kWaitResponseTimeOut = 20;

bool contains(const std::vector<std::string>& list, const std::string& text) {
  return std::ranges::find(list, text) != list.end();
}

}  // namespace

SendJsonDataToServerHelper& SendJsonDataToServerHelper::Instance() { return service<SendJsonDataToServerHelper>(); }

void SendJsonDataToServerHelper::Init() {
  ServerBytesMessage::Instance().OnResponseCommandID2 += {this, &SendJsonDataToServerHelper::handleCommandID2};
  SocketManager::Instance().OnError += {this, &SendJsonDataToServerHelper::handleOnError};
  SocketManager::Instance().OnStartConnect += {this, &SendJsonDataToServerHelper::stopWaiting};
  OstraSynchronize::OstraSynchronizeScript::AddSynchronizeItem(*this);
  ThreadRun::Initialize();
}

// --- Sending.

WallTime SendJsonDataToServerHelper::ServerNowTime() { return session().serverNow(); }

std::string SendJsonDataToServerHelper::messageHead(
    WallTime time, const std::string& messageType, const std::string& buildGroup, int64_t buildId, size_t parameters) {
  const auto milliseconds = std::chrono::floor<std::chrono::milliseconds>(time.time_since_epoch()).count();
  return fmt::format("{1}{0}{2}{0}{3}{0}{4}{0}{5}{0}{6}{0}{7}", XqProtocol::FenGeFu, session().userLongId(),
      session().serverId(), messageType, buildGroup, buildId, milliseconds, parameters);
}

void SendJsonDataToServerHelper::SendParam(
    const std::string& messageType, const std::string& buildGroup, int64_t buildId, const ValueList& arguments) {
  sendArguments({}, messageType, buildGroup, buildId, arguments);
}

void SendJsonDataToServerHelper::SendParam(WallTime time, const std::string& messageType, const std::string& buildGroup,
    int64_t buildId, const ValueList& arguments) {
  sendArguments(time, messageType, buildGroup, buildId, arguments);
}

void SendJsonDataToServerHelper::Send(
    const XqProtocol::IJsonProtocol& packet, const std::string& buildGroup, int64_t buildId) {
  sendBody({}, packet.MessageType(), buildGroup, buildId, static_cast<size_t>(packet.ParamsNumber()),
      packet.Serialize2Client());
}

void SendJsonDataToServerHelper::sendArguments(std::optional<WallTime> time, const std::string& messageType,
    const std::string& buildGroup, int64_t buildId, const ValueList& arguments) {
  // If the first argument is a list, it contains all arguments.
  if (!arguments.empty() && arguments.front().is<ValueList>())
    return sendArguments(time, messageType, buildGroup, buildId, arguments.front().as<ValueList>());
  std::vector<std::string> texts;
  for (const Value& argument : arguments) texts.push_back(argument.text());
  sendTexts(time, messageType, buildGroup, buildId, texts);
}

void SendJsonDataToServerHelper::SendRequest(const Type& request, const void* fields, const std::string& buildGroup,
    int64_t buildId, std::optional<WallTime> time) {
  sendTexts(time, messageOf(request).type, buildGroup, buildId, writeParameters(request, fields));
}

void SendJsonDataToServerHelper::SendFields(const std::string& messageType, const std::string& buildGroup,
    int64_t buildId, const Value& fields, std::optional<WallTime> time) {
  const NetworkMessageInfo* const row = findMessage(messageType);
  if (!row || !row->request) throw Error("Unknown message {}. MessageTable.cpp lists all messages.", messageType);
  const std::shared_ptr<void> request = row->request->make();
  row->request->setFields(fields, request.get());
  SendRequest(*row->request, request.get(), buildGroup, buildId, time);
}

void SendJsonDataToServerHelper::sendTexts(std::optional<WallTime> time, const std::string& messageType,
    const std::string& buildGroup, int64_t buildId, const std::vector<std::string>& parameters) {
  std::string body;
  for (const std::string& parameter : parameters) {
    body += XqProtocol::FenGeFu;
    body += XqProtocol::withoutSeparator(parameter);
  }
  sendBody(time, messageType, buildGroup, buildId, parameters.size(), body);
}

void SendJsonDataToServerHelper::sendBody(std::optional<WallTime> time, const std::string& messageType,
    const std::string& buildGroup, int64_t buildId, size_t parameters, const std::string& body) {
  if (!onMainThread())
    return ThreadRun::QueueOnMainThread(
        [=, this] { sendBody(time, messageType, buildGroup, buildId, parameters, body); });
  Send(messageType, messageHead(time ? *time : ServerNowTime(), messageType, buildGroup, buildId, parameters) + body);
}

void SendJsonDataToServerHelper::Send(const std::string& messageType, const std::string& text) {
  if (!onMainThread()) return ThreadRun::QueueOnMainThread([=, this] { Send(messageType, text); });
  if (GameConfigManager::IsGameEditor()) return;
  if (CheckNeedWaitResponse(messageType)) beginWait(messageType);
  ServerBytesMessage::Instance().SendCommandID2(text);
}

// --- Waiting for replies.

void SendJsonDataToServerHelper::AddNeedWaitReponseMessageTypesAndNotifyMessageTypes(
    std::vector<std::string> needWait, std::vector<std::string> notify) {
  needWaitReponseMessageTypes_ = std::move(needWait);
  notifyMessageTypes_ = std::move(notify);
}

bool SendJsonDataToServerHelper::CheckNeedWaitResponse(const std::string& messageType) const {
  if (needWaitReponseMessageTypes_) return contains(*needWaitReponseMessageTypes_, messageType);
  const NetworkMessageInfo* const row = findMessage(messageType);
  return row && row->waited;
}

bool SendJsonDataToServerHelper::IsNotifyMessageType(const std::string& messageType) const {
  if (notifyMessageTypes_) return contains(*notifyMessageTypes_, messageType);
  const NetworkMessageInfo* const row = findMessage(messageType);
  return row && row->pushed;
}

// One timer limits the time for all open requests that show the wait mask. Each new one restarts it.
void SendJsonDataToServerHelper::beginWait(const std::string& messageType) {
  waits_.push_back({messageType, {}});
  stopTimer();
  waitTimeout_ = CoolTimeManager::Instance().AddCoolTimeEvent(
      kWaitResponseTimeOut, {this, &SendJsonDataToServerHelper::handleWaitTimeout});
}

void SendJsonDataToServerHelper::endWait(const std::string& messageType) {
  const auto answered = std::ranges::find(waits_, messageType, &PendingReply::messageType);
  if (answered == waits_.end()) return;  // no request of this type blocks the screen
  waits_.erase(answered);
  if (waits_.empty()) stopTimer();
}

void SendJsonDataToServerHelper::handleWaitTimeout() {
  showErrorDialog(LanguageManager::GetLanguageText("prologue_name_Determine_01"),
      LanguageManager::GetLanguageText("WaitServerMessageTimeout"));
  Log::error("等待 {} 消息返回超时..", waits_.empty() ? "" : waits_.back().messageType);
  clearWaitResponse();
}

void SendJsonDataToServerHelper::clearWaitResponse() {
  SocketManager::Instance().Close();
  stopWaiting();
}

void SendJsonDataToServerHelper::stopWaiting() {
  stopTimer();
  waits_.clear();
  replyHandlers_.clear();
}

void SendJsonDataToServerHelper::stopTimer() {
  CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(waitTimeout_, nullptr));
}

// --- Receiving.

void SendJsonDataToServerHelper::AddCommandID2Event(const std::string& messageType, Handler handler) {
  onResponseCommandID2Dic_[messageType] += std::move(handler);
}

void SendJsonDataToServerHelper::RemoveCommandID2Event(const std::string& messageType, const Handler& handler) {
  const auto handlers = onResponseCommandID2Dic_.find(messageType);
  if (handlers != onResponseCommandID2Dic_.end()) handlers->second -= handler;
}

void SendJsonDataToServerHelper::AwaitReply(const std::string& messageType, Handler handler) {
  replyHandlers_[messageType].push_back(std::move(handler));
}

void SendJsonDataToServerHelper::handleCommandID2(const SocketManager::Payload& payload) {
  boost::asio::post(parser_, [this, payload, connection = SocketManager::Instance().connection()] {
    ReceivedMessage parsed{connection};
    try {
      parsed.package.emplace(payload);
    } catch (const std::exception& error) {
      parsed.fault = error.what();
    }
    const std::scoped_lock lock(mutex_);
    waitResponseMessageQueue_.push_back(std::move(parsed));
  });
}

void SendJsonDataToServerHelper::Synchronize() {
  ReceivedMessage next;
  {
    const std::scoped_lock lock(mutex_);
    if (waitResponseMessageQueue_.empty()) return;
    next = std::move(waitResponseMessageQueue_.front());
    waitResponseMessageQueue_.pop_front();
  }
  // Messages of an old connection are ignored. Otherwise an error among them would close the new connection.
  if (next.connection != SocketManager::Instance().connection()) return;
  if (next.package)
    EventHelper::Do(Callback<>([&] { responseMessage(*next.package); }));
  else
    EventHelper::DoException(next.fault);
}

void SendJsonDataToServerHelper::Dispose() {
  const std::scoped_lock lock(mutex_);
  waitResponseMessageQueue_.clear();
}

void SendJsonDataToServerHelper::responseMessage(const ServerJsonPackage& package) {
  const Json* error = member(package.Json(), "error");
  if (!error || !error->is_int64() || !std::in_range<int32_t>(error->get_int64()))
    throw Error("A message from the server has no error code");
  if (*error != ErrorNo::HANDLE_FLAG_SUCCESS) return responseError(static_cast<int32_t>(error->get_int64()), package);

  const std::string type = package.MessageType();
  endWait(type);
  const Handler replyHandler = takeReplyHandler(type);
  const auto handlers = onResponseCommandID2Dic_.find(type);
  if (handlers == onResponseCommandID2Dic_.end() && !replyHandler) return;
  const Json* reason = member(package.Json(), "exInfo");
  const std::string exInfo = reason ? jsonText(*reason) : "";
  if (!exInfo.empty() && exInfo != "1") return EventHelper::Do(OnResponseExInfoType, type, exInfo);
  if (handlers != onResponseCommandID2Dic_.end()) EventHelper::Do(handlers->second, package);
  EventHelper::Do(replyHandler, package);
}

SendJsonDataToServerHelper::Handler SendJsonDataToServerHelper::takeReplyHandler(const std::string& messageType) {
  const auto open = replyHandlers_.find(messageType);
  if (open == replyHandlers_.end()) return {};
  Handler replyHandler = std::move(open->second.front());
  open->second.pop_front();
  if (open->second.empty()) replyHandlers_.erase(open);
  return replyHandler;
}

void SendJsonDataToServerHelper::responseError(int32_t code, const ServerJsonPackage& package) {
  Log::info("ErrorNo:{}", code);
  if (code == ErrorNo::HANDLE_FLAG_NO_CAN_REVENGE) {  // only this request failed; the session continues
    const std::string type = package.MessageType();
    endWait(type);
    takeReplyHandler(type);
    return EventHelper::Do(OnResponseCommandID2Error, code);
  }
  clearWaitResponse();
  EventHelper::Do(OnResponseCommandID2Error, code);
  if (code != ErrorNo::HANDLE_FLAG_LOGIN_EXCEPTION) return;
  const Json* data = member(package.Json(), "data");
  const std::string milliseconds = data ? jsonText(*data) : "";
  int64_t wait = 0;
  if (std::from_chars(milliseconds.data(), milliseconds.data() + milliseconds.size(), wait).ec != std::errc())
    throw Error("The server refuses the login, but the time until the next login isn't a number");
  hooks().loginCoolDown(wait);
}

}  // namespace Ostra
