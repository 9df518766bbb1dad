#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Ostra {

struct HttpMethods {
  static constexpr const char *Get = "GET", *Post = "POST", *Put = "PUT", *Delete = "DELETE";
};

// The reason why a request has failed. Success: it hasn't failed.
enum class WebExceptionStatus : int32_t {
  Success,
  NameResolutionFailure,
  ConnectFailure,
  ReceiveFailure,
  SendFailure,
  PipelineFailure,
  RequestCanceled,
  ProtocolError,
  ConnectionClosed,
  TrustFailure,
  SecureChannelFailure,
  ServerProtocolViolation,
  KeepAliveFailure,
  Pending,
  Timeout,
  ProxyNameResolutionFailure,
  UnknownError,
  MessageLengthLimitExceeded,
  CacheEntryNotFound,
  RequestProhibitedByCachePolicy,
  RequestProhibitedByProxy,
};

namespace HttpRequest {

struct WebRequestData {
  std::string URL;
  std::string Method = HttpMethods::Get;
  int32_t Timeout = 10'000;  // maximum time until the headers arrive, in milliseconds
  std::vector<std::string> HeaderKeys, HeaderValues;
  std::string ContentType;
  std::string RequestBytes;
};

// The status of a response and the length of its body.
struct WebResponseHeaders {
  int32_t Status = 0;
  int64_t ContentLength = -1;  // -1: unknown
};

struct WebResponseData {
  std::string Bytes;
  std::string ResponseUri;
};

// A single HTTP request. It runs on the thread that all requests share. Its callbacks are called on that thread.
class HttpItem : public std::enable_shared_from_this<HttpItem> {
public:
  struct Callbacks {
    std::function<void(HttpItem&)> OnResponse;  // called when the headers of a successful response have arrived
    // Called for each chunk of the body if isActiveOnReadBytes is true; an empty chunk marks the end.
    std::function<void(HttpItem&, std::string_view chunk)> OnReadBytes;
    std::function<void(HttpItem&)> OnFinished, OnError;
  };

  HttpItem(WebRequestData data, bool isActiveOnReadBytes, Callbacks callbacks);
  ~HttpItem();

  void StartRequest();
  void StopRequest();  // call it on the main thread, at any time

  const WebRequestData& RequestData() const { return webRequestData_; }
  const WebResponseHeaders& Response() const { return response_; }
  WebResponseData& ResponseData() { return webResponseData_; }
  WebExceptionStatus ErrorStatus() const { return errorStatus_; }
  const std::string& ErrorText() const { return errorText_; }

private:
  friend class TransferThread;
  struct CurlRequest;  // the data of libcurl

  void prepare();
  void onHeader(std::string_view line);
  bool onBytes(std::string_view bytes);
  void onEnd(int code);

  WebRequestData webRequestData_;
  // True: the body is passed to OnReadBytes in chunks instead of being stored in ResponseData().
  bool isActiveOnReadBytes_;
  Callbacks callbacks_;
  std::unique_ptr<CurlRequest> curlRequest_;
  std::atomic<bool> isAbort_ = false;
  bool isRedirect_ = false;
  bool hasHttpHeaders_ = false;
  bool hasResponse_ = false;  // true: the main thread may read response_, so it doesn't change any more
  WebResponseHeaders response_;
  WebResponseData webResponseData_;
  WebExceptionStatus errorStatus_ = WebExceptionStatus::Success;
  std::string errorText_;
};

}  // namespace HttpRequest

std::string webExceptionName(WebExceptionStatus status);  // for example "ConnectFailure"

// Returns a URL for error messages. Its query is left out, because it may contain secret tokens.
std::string shownAddress(std::string_view url);

}  // namespace Ostra
