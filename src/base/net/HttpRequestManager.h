#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "core/OstraSynchronize.h"
#include "net/HttpItem.h"

namespace Ostra {

struct CoolTimeInfo;

namespace OstraHttp {

enum class WebRequestContextStatus : int32_t { None, Init, WaitResponse, Response, Finished, StopResponse, Error };

// The caller's view of a request. The status never returns to an earlier value. Finished, StopResponse and Error are
// final.
class WebRequestContext {
public:
  // Set by the caller.
  HttpRequest::WebRequestData RequestData;
  bool IsActiveOnReadBytes = false;  // the body is passed to OnReadBytes in chunks and isn't stored in ResponseData()
  std::function<void(std::string_view chunk)> OnReadBytes;  // called on the network thread
  Callback<WebRequestContext&> OnStatusChange;
  bool ReportsFailure = true;  // false: a failure isn't logged, so that an upload of the log can't cause another upload

  WebRequestContextStatus Status() const { return status_; }
  const HttpRequest::WebResponseHeaders& Response() const { return response_; }  // set with the status Response
  // Valid if the status is Finished.
  const HttpRequest::WebResponseData& ResponseData() const { return responseData_; }
  WebExceptionStatus ErrorStatus() const { return errorStatus_; }
  const std::string& ErrorText() const { return errorText_; }

private:
  friend class HttpRequestManager;
  void SetStatus(WebRequestContextStatus status);
  void SetError(WebExceptionStatus status, std::string text);

  WebRequestContextStatus status_ = WebRequestContextStatus::None;
  HttpRequest::WebResponseHeaders response_;
  HttpRequest::WebResponseData responseData_;
  WebExceptionStatus errorStatus_ = WebExceptionStatus::Success;
  std::string errorText_;
};

// Manages all running requests. They run on the network thread. In each frame, the manager passes their events to the
// callers on the main thread.
class HttpRequestManager : public OstraSynchronize::IOstraSynchronize {
public:
  using Context = std::shared_ptr<WebRequestContext>;

  static HttpRequestManager& Instance();

  void Init();
  void Request(const Context& context);
  void StopResponse(const Context& context);
  size_t Running() const { return runningRequests_.size(); }
  void Synchronize() override;
  void Dispose() override;

private:
  using Item = std::shared_ptr<HttpRequest::HttpItem>;
  struct RunningRequest {
    Item item;
    Context context;
    std::shared_ptr<CoolTimeInfo> timeout;
  };
  enum Stage { Response, Finished, Error, StageCount };

  void addEvent(Stage stage, HttpRequest::HttpItem& item);
  void handle(Stage stage, const Item& item);
  void handleTimeout(const Item& item);
  RunningRequest* find(const Item& item);
  void removeTimeout(RunningRequest& running);
  Context removeHttpItem(const Item& item);
  static void fail(WebRequestContext& context, WebExceptionStatus status, const std::string& text);

  std::map<Item, RunningRequest> runningRequests_;

  std::mutex mutex_;
  std::vector<Item> needSynchronize_[StageCount];
};

}  // namespace OstraHttp
}  // namespace Ostra
