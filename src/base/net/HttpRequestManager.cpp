#include "net/HttpRequestManager.h"

#include <utility>

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"

namespace Ostra::OstraHttp {

using HttpRequest::HttpItem;

void WebRequestContext::SetStatus(WebRequestContextStatus status) {
  if (status <= status_ || status_ >= WebRequestContextStatus::Finished) return;
  status_ = status;
  EventHelper::Do(OnStatusChange, *this);
  // The callback may keep this object alive.
  if (status_ >= WebRequestContextStatus::Finished) OnStatusChange = nullptr;
}

void WebRequestContext::SetError(WebExceptionStatus status, std::string text) {
  errorStatus_ = status;
  errorText_ = std::move(text);
  SetStatus(WebRequestContextStatus::Error);
}

HttpRequestManager& HttpRequestManager::Instance() { return service<HttpRequestManager>(); }

void HttpRequestManager::Init() { OstraSynchronize::OstraSynchronizeScript::AddSynchronizeItem(*this); }

void HttpRequestManager::Request(const Context& context) {
  HttpItem::Callbacks callbacks;
  callbacks.OnResponse = [this](HttpItem& item) { note(Response, item); };
  callbacks.OnFinished = [this](HttpItem& item) { note(Finished, item); };
  callbacks.OnError = [this](HttpItem& item) { note(Error, item); };
  callbacks.OnReadBytes = [context](HttpItem&, std::string_view chunk) { context->OnReadBytes(chunk); };
  const auto item =
      std::make_shared<HttpItem>(context->RequestData, context->IsActiveOnReadBytes, std::move(callbacks));
  live_[item] = {item, context, nullptr};
  context->SetStatus(WebRequestContextStatus::Init);
  item->StartRequest();
  context->SetStatus(WebRequestContextStatus::WaitResponse);
  if (Live* live = find(item))  // unless a listener stopped it
    live->timeout = CoolTimeManager::Instance().AddCoolTimeEvent(
        static_cast<float>(context->RequestData.Timeout) * 0.001f, [this, item] { handleTimeout(item); });
}

void HttpRequestManager::StopResponse(const Context& context) {
  const auto found = std::ranges::find_if(live_, [&](const auto& entry) { return entry.second.context == context; });
  if (found != live_.end()) {
    const Item item = found->first;
    removeHttpItem(item);
    item->StopRequest();
  }
  context->SetStatus(WebRequestContextStatus::StopResponse);
}

void HttpRequestManager::note(Stage stage, HttpItem& item) {
  const std::scoped_lock lock(mutex_);
  needSynchronize_[stage].push_back(item.shared_from_this());
}

void HttpRequestManager::Synchronize() {
  for (const Stage stage : {Response, Finished, Error}) {
    std::vector<Item> items;
    {
      const std::scoped_lock lock(mutex_);
      items.swap(needSynchronize_[stage]);
    }
    for (const Item& item : items) handle(stage, item);
  }
}

// Events of a request that was stopped meanwhile are ignored.
void HttpRequestManager::handle(Stage stage, const Item& item) {
  Live* live = find(item);
  if (!live) return;
  removeTimeout(*live);
  const Context context = live->context;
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
  if (context) fail(*context, WebExceptionStatus::Timeout, "连接超时！");
}

void HttpRequestManager::fail(WebRequestContext& context, WebExceptionStatus status, const std::string& text) {
  context.SetError(status, text);
  if (context.ReportsFailure) EventHelper::DoException("请求错误:{} {}", webExceptionName(status), text);
}

HttpRequestManager::Live* HttpRequestManager::find(const Item& item) {
  const auto found = live_.find(item);
  return found == live_.end() ? nullptr : &found->second;
}

void HttpRequestManager::removeTimeout(Live& live) {
  CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(live.timeout, nullptr));
}

HttpRequestManager::Context HttpRequestManager::removeHttpItem(const Item& item) {
  Live* live = find(item);
  if (!live) return nullptr;
  removeTimeout(*live);
  const Context context = live->context;
  live_.erase(item);
  return context;
}

void HttpRequestManager::Dispose() {
  while (!live_.empty()) {
    const Item item = live_.begin()->first;
    removeHttpItem(item)->OnStatusChange = nullptr;
    item->StopRequest();
  }
  const std::scoped_lock lock(mutex_);
  for (auto& items : needSynchronize_) items.clear();
}

}  // namespace Ostra::OstraHttp
