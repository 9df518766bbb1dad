#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/WaitMaskRequest.h"
#include "net/HttpRequestManager.h"

namespace Ostra {

// A request to a web service:
//
//   HttpMessage::RequestHttp(ServerPath::GetMaintainNotice(), HttpMethods::Get, "", {this, &Login::handleNotice});
//
// Unless a function says otherwise, responses arrive on the main thread, and a failure without onError shows the error
// dialog.
class HttpMessage {
public:
  using Pointer = std::shared_ptr<HttpMessage>;
  using OnText = Callback<const std::string&>;
  using OnBytes = std::function<void(std::string_view bytes)>;
  using OnError = Callback<HttpMessage&>;

  // Shows the wait mask until the request ends.
  static Pointer RequestHttp(const std::string& url, const std::string& method, const std::string& body,
      OnText onResponse, OnError onError = {});
  static Pointer RequestHttp(const std::string& url, const std::string& contentType, const std::string& method,
      const std::string& body, OnText onResponse, OnError onError = {});

  // Sends a request without the wait mask and the error dialog. With Report::Yes, a failure is logged. The upload of
  // the log uses Report::No, because a new line in the log would cause the next upload.
  enum class Report { Yes, No };
  static Pointer RequestHttpThread(const std::string& url, const std::string& method, const std::string& body,
      OnText onResponse, OnError onError = {}, Report report = Report::Yes);

  // Passes the response to `onFinish` as bytes, and shows no wait mask. If `chunked` is true, `onFinish` is called for
  // each chunk of the response on the network thread; an empty chunk marks the end.
  static Pointer RequestHttpReturnByte(const std::string& url, const std::string& method, bool chunked,
      const std::string& body, OnBytes onFinish, OnError onError = {});

  const OstraHttp::HttpRequestManager::Context& RequestContext() const { return requestContext_; }

private:
  using Status = OstraHttp::WebRequestContextStatus;
  using Context = OstraHttp::WebRequestContext;

  HttpMessage(const std::string& url, const std::string& method, const std::string& body, OnError onError);
  static Pointer start(Pointer message, void (HttpMessage::*handler)(Context&));
  void handleText(Context& context);
  void handleWithoutDialog(Context& context);
  void handleBytes(Context& context);
  void failed(const std::string& content);

  OstraHttp::HttpRequestManager::Context requestContext_;
  std::optional<WaitMaskRequest> waitMask_;
  OnText onResponse_;
  OnBytes onFinish_;
  OnError onError_;
};

}  // namespace Ostra
