/*
 * Carries the events of running requests from the network thread to the listeners of their
 * contexts. The network thread only queues events under the mutex; Synchronize takes the queues
 * and lets handle update the context and its status. runningRequests_ decides which requests still
 * count: finishing, failing, stopping and timing out each remove the entry first, so later events
 * of that request find nothing and are dropped.
 */
#include "net/HttpRequestManager.h"

#include <utility>

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"

namespace Ostra::OstraHttp {

using HttpRequest::HttpItem;

void WebRequestContext::SetStatus(WebRequestContextStatus status) {
  // The status only moves forward: Response after WaitResponse passes, a repeated Response
  // doesn't. The second condition is needed because Error is greater than Finished and
  // StopResponse, yet must not replace them.
  if (status <= status_ || status_ >= WebRequestContextStatus::Finished) return;
  status_ = status;
  EventHelper::Do(OnStatusChange, *this);
  // The callback may hold a reference to this object. Then neither of them would be freed.
  if (status_ >= WebRequestContextStatus::Finished) OnStatusChange = nullptr;
}

void WebRequestContext::SetError(WebExceptionStatus status, std::string text) {
  // The error is stored first because the listener reads it during SetStatus.
  errorStatus_ = status;
  errorText_ = std::move(text);
  SetStatus(WebRequestContextStatus::Error);
}

HttpRequestManager& HttpRequestManager::Instance() { return service<HttpRequestManager>(); }

void HttpRequestManager::Init() { OstraSynchronize::OstraSynchronizeScript::AddSynchronizeItem(*this); }

void HttpRequestManager::Request(const Context& context) {
  HttpItem::Callbacks callbacks;
  callbacks.OnResponse = [this](HttpItem& item) { addEvent(Response, item); };
  callbacks.OnFinished = [this](HttpItem& item) { addEvent(Finished, item); };
  callbacks.OnError = [this](HttpItem& item) { addEvent(Error, item); };
  // Chunks bypass the queue and reach the caller directly on the network thread. The captured
  // context keeps OnReadBytes alive as long as the item has its callbacks.
  callbacks.OnReadBytes = [context](HttpItem&, std::string_view chunk) { context->OnReadBytes(chunk); };
  const auto item =
      std::make_shared<HttpItem>(context->RequestData, context->IsActiveOnReadBytes, std::move(callbacks));
  // The entry must exist before the first SetStatus, so that a listener which calls StopResponse
  // finds the request.
  runningRequests_[item] = {item, context, nullptr};
  context->SetStatus(WebRequestContextStatus::Init);
  item->StartRequest();
  context->SetStatus(WebRequestContextStatus::WaitResponse);
  // Timeout is in milliseconds and the timer takes seconds: 10'000 becomes 10. The first event
  // handled removes the timer, so it doesn't limit the transfer of the body after the headers.
  if (RunningRequest* running = find(item))  // unless a listener stopped it
    running->timeout = CoolTimeManager::Instance().AddCoolTimeEvent(
        static_cast<float>(context->RequestData.Timeout) * 0.001f, [this, item] { handleTimeout(item); });
}

void HttpRequestManager::StopResponse(const Context& context) {
  const auto found =
      std::ranges::find_if(runningRequests_, [&](const auto& entry) { return entry.second.context == context; });
  if (found != runningRequests_.end()) {
    // A copy, because removeHttpItem erases the entry that contains the key.
    const Item item = found->first;
    removeHttpItem(item);
    item->StopRequest();
  }
  context->SetStatus(WebRequestContextStatus::StopResponse);
}

void HttpRequestManager::addEvent(Stage stage, HttpItem& item) {
  // Runs on the network thread. The queued pointer keeps the item alive until the main thread has
  // handled it.
  const std::scoped_lock lock(mutex_);
  needSynchronize_[stage].push_back(item.shared_from_this());
}

void HttpRequestManager::Synchronize() {
  // All stages are taken at once: otherwise a request could finish before its response was handled.
  std::vector<Item> items[StageCount];
  {
    // The lock only covers the swap, so slow listeners don't block the network thread.
    const std::scoped_lock lock(mutex_);
    std::ranges::swap(items, needSynchronize_);
  }
  for (const Stage stage : {Response, Finished, Error})
    for (const Item& item : items[stage]) handle(stage, item);
}

// Events of a request that was stopped meanwhile are ignored.
void HttpRequestManager::handle(Stage stage, const Item& item) {
  RunningRequest* running = find(item);
  if (!running) return;
  removeTimeout(*running);
  // Copied because removeHttpItem erases the entry that `running` points to. A Response keeps its
  // entry, since the body is still to come.
  const Context context = running->context;
  if (stage == Response) {
    context->response_ = item->Response();
    context->SetStatus(WebRequestContextStatus::Response);
    return;
  }
  removeHttpItem(item);
  if (stage == Error) return fail(*context, item->ErrorStatus(), item->ErrorText());
  context->responseData_ = std::move(item->ResponseData());
  context->SetStatus(WebRequestContextStatus::Finished);
}

void HttpRequestManager::handleTimeout(const Item& item) {
  const Context context = removeHttpItem(item);
  item->StopRequest();
  // The context is null if the entry was already gone; then there is nobody to inform.
  if (context) fail(*context, WebExceptionStatus::Timeout, "连接超时！");
}

void HttpRequestManager::fail(WebRequestContext& context, WebExceptionStatus status, const std::string& text) {
  context.SetError(status, text);
  if (context.ReportsFailure) EventHelper::DoException("请求错误:{} {}", webExceptionName(status), text);
}

HttpRequestManager::RunningRequest* HttpRequestManager::find(const Item& item) {
  const auto found = runningRequests_.find(item);
  return found == runningRequests_.end() ? nullptr : &found->second;
}

void HttpRequestManager::removeTimeout(RunningRequest& running) {
  CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(running.timeout, nullptr));
}

HttpRequestManager::Context HttpRequestManager::removeHttpItem(const Item& item) {
  RunningRequest* running = find(item);
  if (!running) return nullptr;
  removeTimeout(*running);
  const Context context = running->context;
  runningRequests_.erase(item);
  return context;
}

void HttpRequestManager::Dispose() {
  while (!runningRequests_.empty()) {
    const Item item = runningRequests_.begin()->first;
    // Without its listener, the context reports nothing during shutdown and no longer keeps the
    // caller's objects alive.
    removeHttpItem(item)->OnStatusChange = nullptr;
    item->StopRequest();
  }
  const std::scoped_lock lock(mutex_);
  for (auto& items : needSynchronize_) items.clear();
}

}  // namespace Ostra::OstraHttp
