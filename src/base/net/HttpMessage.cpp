/*
 * Turns a web request into callbacks with its text, its bytes or its failure. Each request
 * function builds a message, fills the shared context and hands over to start, which installs one
 * of the three handlers as the status listener and gives the context to HttpRequestManager. The
 * handler then runs at every change of status, but only acts on the final ones.
 */
#include "net/HttpMessage.h"

#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "net/ErrorDialog.h"
#include "tables/LanguageManager.h"

namespace Ostra {

HttpMessage::HttpMessage(const std::string& url, const std::string& method, const std::string& body, OnError onError)
    : requestContext_(std::make_shared<Context>()), onError_(std::move(onError)) {
  requestContext_->RequestData.URL = url;
  requestContext_->RequestData.Method = method;
  requestContext_->RequestData.RequestBytes = body;
}

// The message stays alive until its request has ended, because the context refers to it.
HttpMessage::Pointer HttpMessage::start(Pointer message, void (HttpMessage::*handler)(Context&)) {
  // The context now holds the message and the message holds the context. SetStatus breaks this
  // cycle when it clears OnStatusChange at a final status.
  message->requestContext_->OnStatusChange = [message, handler](Context& context) { (*message.*handler)(context); };
  // Request sets the statuses Init and WaitResponse before it returns, so the handler already runs
  // inside this call. Callbacks and the wait mask must therefore be stored before start.
  OstraHttp::HttpRequestManager::Instance().Request(message->requestContext_);
  return message;
}

HttpMessage::Pointer HttpMessage::RequestHttp(
    const std::string& url, const std::string& method, const std::string& body, OnText onResponse, OnError onError) {
  return RequestHttp(url, "", method, body, std::move(onResponse), std::move(onError));
}

HttpMessage::Pointer HttpMessage::RequestHttp(const std::string& url, const std::string& contentType,
    const std::string& method, const std::string& body, OnText onResponse, OnError onError) {
  const Pointer message(new HttpMessage(url, method, body, std::move(onError)));
  message->requestContext_->RequestData.ContentType = contentType;
  message->onResponse_ = std::move(onResponse);
  message->waitMask_.emplace();
  return start(message, &HttpMessage::handleText);
}

HttpMessage::Pointer HttpMessage::RequestHttpThread(const std::string& url, const std::string& method,
    const std::string& body, OnText onResponse, OnError onError, Report report) {
  const Pointer message(new HttpMessage(url, method, body, std::move(onError)));
  message->requestContext_->ReportsFailure = report == Report::Yes;
  message->onResponse_ = std::move(onResponse);
  return start(message, &HttpMessage::handleWithoutDialog);
}

HttpMessage::Pointer HttpMessage::RequestHttpReturnByte(const std::string& url, const std::string& method, bool chunked,
    const std::string& body, OnBytes onFinish, OnError onError) {
  const Pointer message(new HttpMessage(url, method, body, std::move(onError)));
  // With chunks, onFinish goes into the context and onFinish_ stays empty, so handleBytes has
  // nothing to call at Finished.
  message->requestContext_->IsActiveOnReadBytes = chunked;
  (chunked ? message->requestContext_->OnReadBytes : message->onFinish_) = std::move(onFinish);
  return start(message, &HttpMessage::handleBytes);
}

void HttpMessage::handleText(Context& context) {
  // Init, WaitResponse and Response are lower than Finished and leave the mask on. The final
  // values get past this line, so StopResponse removes the mask too, but calls neither callback.
  if (context.Status() < Status::Finished) return;
  waitMask_.reset();
  if (context.Status() == Status::Finished) EventHelper::Do(onResponse_, context.ResponseData().Bytes);
  if (context.Status() == Status::Error)
    failed(
        LanguageManager::GetLanguageFirstText("UI_ServerErrorMessgae_15", {webExceptionName(context.ErrorStatus())}));
}

void HttpMessage::handleWithoutDialog(Context& context) {
  if (context.Status() == Status::Finished) EventHelper::Do(onResponse_, context.ResponseData().Bytes);
  if (context.Status() != Status::Error) return;
  if (context.ReportsFailure) EventHelper::DoException("连接错误:" + context.ErrorText());
  EventHelper::Do(onError_, *this);
}

void HttpMessage::handleBytes(Context& context) {
  if (context.Status() == Status::Finished && onFinish_) onFinish_(context.ResponseData().Bytes);
  if (context.Status() == Status::Error) failed(context.ErrorText());
}

void HttpMessage::failed(const std::string& content) {
  // onError_ replaces the dialog. It gets the message, whose RequestContext() provides the error
  // status and text.
  if (onError_) return EventHelper::Do(onError_, *this);
  showErrorDialog(LanguageManager::GetLanguageFirstText("UI_ServerErrorMessgae_13"), content,
      LanguageManager::GetLanguageFirstText("UI_ServerErrorMessgae_14"));
}

}  // namespace Ostra
