#include "net/HttpItem.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <mutex>
#include <thread>

#include "core/LetterCase.h"
#include "core/Reflection.h"
#include "world/Global.h"

namespace Ostra {

namespace {

constexpr long kConnectionsPerHost = 50;
constexpr long kMostRedirects = 50;
constexpr long kMaxChunk = 512 << 10;           // size of libcurl's receive buffer in bytes; no chunk is larger
// Seconds without data until a response fails. If the request's Timeout is longer, that applies instead.
constexpr long kMaxSilence = 60;
constexpr size_t kMaxBody = size_t{256} << 20;  // limit for bodies that are kept in memory, in bytes

struct CurlErrorStatus {
  CURLcode code;
  WebExceptionStatus status;
};

constexpr CurlErrorStatus kFailures[] = {
    {CURLE_COULDNT_RESOLVE_HOST, WebExceptionStatus::NameResolutionFailure},
    {CURLE_COULDNT_RESOLVE_PROXY, WebExceptionStatus::ProxyNameResolutionFailure},
    {CURLE_COULDNT_CONNECT, WebExceptionStatus::ConnectFailure},
    {CURLE_RECV_ERROR, WebExceptionStatus::ReceiveFailure},
    {CURLE_SEND_ERROR, WebExceptionStatus::SendFailure},
    {CURLE_ABORTED_BY_CALLBACK, WebExceptionStatus::RequestCanceled},
    {CURLE_HTTP_RETURNED_ERROR, WebExceptionStatus::ProtocolError},
    {CURLE_TOO_MANY_REDIRECTS, WebExceptionStatus::ProtocolError},
    {CURLE_PARTIAL_FILE, WebExceptionStatus::ConnectionClosed},
    {CURLE_GOT_NOTHING, WebExceptionStatus::ConnectionClosed},
    {CURLE_PEER_FAILED_VERIFICATION, WebExceptionStatus::TrustFailure},
    {CURLE_SSL_CONNECT_ERROR, WebExceptionStatus::SecureChannelFailure},
    {CURLE_WEIRD_SERVER_REPLY, WebExceptionStatus::ServerProtocolViolation},
    {CURLE_OPERATION_TIMEDOUT, WebExceptionStatus::Timeout},
};

// Returns the value of the header `name` if `line` contains this header; else none.
std::optional<std::string_view> headerValue(std::string_view line, std::string_view name) {
  if (line.size() <= name.size() || line[name.size()] != ':' || !equalIgnoringCase(line.substr(0, name.size()), name))
    return std::nullopt;
  line.remove_prefix(name.size() + 1);
  const size_t first = line.find_first_not_of(" \t\r\n");
  if (first == std::string_view::npos) return "";
  return line.substr(first, line.find_last_not_of(" \t\r\n") - first + 1);
}

}  // namespace

std::string webExceptionName(WebExceptionStatus status) { return EnumHelper::GetName(status); }

std::string shownAddress(std::string_view url) { return std::string(url.substr(0, url.find_first_of("?#"))); }

namespace HttpRequest {

struct HttpItem::CurlRequest {
  CURL* easy = curl_easy_init();
  curl_slist* headers = nullptr;
  std::array<char, CURL_ERROR_SIZE> error{};

  ~CurlRequest() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  template <class T>
  void set(CURLoption option, T value) {
    curl_easy_setopt(easy, option, value);
  }
};

// The thread that all requests share.
class TransferThread {
public:
  TransferThread() {
    curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, kConnectionsPerHost);
    thread_ = std::thread([this] { run(); });
  }
  ~TransferThread() {
    ending_ = true;
    wake();
    thread_.join();
    for (const auto& item : running_) curl_multi_remove_handle(multi_, item->curlRequest_->easy);
    running_.clear();
    curl_multi_cleanup(multi_);
  }

  void add(std::shared_ptr<HttpItem> item) {
    {
      const std::scoped_lock lock(mutex_);
      added_.push_back(std::move(item));
    }
    wake();
  }
  void wake() { curl_multi_wakeup(multi_); }

private:
  void run() {
    while (!ending_) {
      startAdded();
      std::erase_if(running_, [this](const auto& item) {
        if (item->isAbort_) curl_multi_remove_handle(multi_, item->curlRequest_->easy);
        return item->isAbort_.load();
      });
      int open = 0, left = 0;
      curl_multi_perform(multi_, &open);
      while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
        if (message->msg == CURLMSG_DONE) end(message->easy_handle, message->data.result);
      curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
  }

  void startAdded() {
    const std::scoped_lock lock(mutex_);
    for (auto& item : added_) {
      curl_multi_add_handle(multi_, item->curlRequest_->easy);
      running_.push_back(std::move(item));
    }
    added_.clear();
  }

  void end(CURL* easy, CURLcode code) {
    const auto found =
        std::ranges::find_if(running_, [&](const auto& item) { return item->curlRequest_->easy == easy; });
    const auto item = *found;
    running_.erase(found);
    curl_multi_remove_handle(multi_, easy);
    item->onEnd(code);
  }

  CURLM* multi_ = curl_multi_init();
  std::atomic<bool> ending_ = false;
  std::mutex mutex_;
  std::vector<std::shared_ptr<HttpItem>> added_;
  std::vector<std::shared_ptr<HttpItem>> running_;  // needs no lock, because only `thread_` uses it while it runs
  std::thread thread_;
};

HttpItem::HttpItem(WebRequestData data, bool isActiveOnReadBytes, Callbacks callbacks)
    : webRequestData_(std::move(data)),
      isActiveOnReadBytes_(isActiveOnReadBytes),
      callbacks_(std::move(callbacks)),
      curlRequest_(std::make_unique<CurlRequest>()) {}
HttpItem::~HttpItem() = default;

void HttpItem::StartRequest() {
  webResponseData_.ResponseUri = webRequestData_.URL;
  prepare();
  service<TransferThread>().add(shared_from_this());
}

void HttpItem::StopRequest() {
  isAbort_ = true;
  service<TransferThread>().wake();
}

void HttpItem::prepare() {
  CurlRequest& curlRequest = *curlRequest_;
  curlRequest.set(CURLOPT_URL, webRequestData_.URL.c_str());
  // libcurl uses the proxy in the variable http_proxy, which can't reach the local service.
  if (webRequestData_.URL.starts_with("http://127.0.0.1:")) curlRequest.set(CURLOPT_PROXY, "");
  curlRequest.set(CURLOPT_PROTOCOLS_STR, "http,https");
  curlRequest.set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curlRequest.set(CURLOPT_FOLLOWLOCATION, 1L);
  curlRequest.set(CURLOPT_MAXREDIRS, kMostRedirects);
  curlRequest.set(CURLOPT_FAILONERROR, 1L);
  curlRequest.set(CURLOPT_NOSIGNAL, 1L);
  curlRequest.set(CURLOPT_QUICK_EXIT, 1L);      // a running name lookup doesn't delay other requests or the exit
  curlRequest.set(CURLOPT_HTTP09_ALLOWED, 1L);  // lets onBytes receive an answer without headers and report it
  curlRequest.set(CURLOPT_BUFFERSIZE, kMaxChunk);
  curlRequest.set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  curlRequest.set(CURLOPT_LOW_SPEED_TIME, std::max(kMaxSilence, webRequestData_.Timeout / 1000L + 1));
  curlRequest.set(CURLOPT_ERRORBUFFER, curlRequest.error.data());

  const std::string& method = webRequestData_.Method;
  const bool hasBody = method == HttpMethods::Post || !webRequestData_.RequestBytes.empty();
  if (hasBody) {
    curlRequest.set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(webRequestData_.RequestBytes.size()));
    curlRequest.set(CURLOPT_POSTFIELDS, webRequestData_.RequestBytes.data());
  }
  if (method != (hasBody ? HttpMethods::Post : HttpMethods::Get))
    curlRequest.set(CURLOPT_CUSTOMREQUEST, method.c_str());

  const auto addHeader = [&](const std::string& line) {
    curlRequest.headers = curl_slist_append(curlRequest.headers, line.c_str());
  };
  addHeader("Content-Type:" + (webRequestData_.ContentType.empty() ? "" : " " + webRequestData_.ContentType));
  addHeader("Expect:");  // removes the header, so that libcurl sends a body without asking the server first
  for (size_t i = 0; i < std::min(webRequestData_.HeaderKeys.size(), webRequestData_.HeaderValues.size()); ++i)
    addHeader(webRequestData_.HeaderKeys[i] + ": " + webRequestData_.HeaderValues[i]);
  curlRequest.set(CURLOPT_HTTPHEADER, curlRequest.headers);

  using Receive = size_t (*)(char*, size_t, size_t, HttpItem*);
  curlRequest.set(CURLOPT_HEADERDATA, this);
  curlRequest.set<Receive>(CURLOPT_HEADERFUNCTION, [](char* bytes, size_t, size_t count, HttpItem* self) {
    self->onHeader({bytes, count});
    return count;
  });
  curlRequest.set(CURLOPT_WRITEDATA, this);
  curlRequest.set<Receive>(CURLOPT_WRITEFUNCTION,
      [](char* bytes, size_t, size_t count, HttpItem* self) { return self->onBytes({bytes, count}) ? count : 0; });
}

// Called for each line of the headers; an empty line ends them. Headers of redirects and of failed requests aren't
// passed on. Trailers, which follow a body, are ignored.
void HttpItem::onHeader(std::string_view line) {
  if (hasResponse_) return;
  if (line.starts_with("HTTP/")) {
    hasHttpHeaders_ = true;
    isRedirect_ = false;
    response_ = {};
  } else if (headerValue(line, "location")) {
    isRedirect_ = true;
  } else if (const auto length = headerValue(line, "content-length")) {
    std::from_chars(length->data(), length->data() + length->size(), response_.ContentLength);
  } else if (line == "\r\n" && !isAbort_) {
    long status = 0;
    curl_easy_getinfo(curlRequest_->easy, CURLINFO_RESPONSE_CODE, &status);
    response_.Status = static_cast<int32_t>(status);
    hasResponse_ = status >= 200 && status < 400 && !(isRedirect_ && status >= 300);
    if (hasResponse_) callbacks_.OnResponse(*this);
  }
}

bool HttpItem::onBytes(std::string_view bytes) {
  if (isAbort_) return false;
  if (!hasHttpHeaders_) {
    errorStatus_ = WebExceptionStatus::ServerProtocolViolation;
    return false;
  }
  if (!isActiveOnReadBytes_) {
    if (webResponseData_.Bytes.size() + bytes.size() > kMaxBody) {
      errorStatus_ = WebExceptionStatus::MessageLengthLimitExceeded;
      return false;
    }
    webResponseData_.Bytes += bytes;
    return true;
  }
  try {
    callbacks_.OnReadBytes(*this, bytes);
    return true;
  } catch (const std::exception& error) {
    errorStatus_ = WebExceptionStatus::UnknownError;
    errorText_ = error.what();
    return false;
  }
}

void HttpItem::onEnd(int code) {
  if (isAbort_) return;
  if (code == CURLE_OK && (!isActiveOnReadBytes_ || onBytes({}))) return callbacks_.OnFinished(*this);
  if (errorStatus_ == WebExceptionStatus::Success) {
    const auto* known = std::ranges::find(kFailures, code, [](const CurlErrorStatus& row) { return int{row.code}; });
    errorStatus_ = known == std::end(kFailures) ? WebExceptionStatus::UnknownError : known->status;
  }
  const char* description =
      curlRequest_->error[0] ? curlRequest_->error.data() : curl_easy_strerror(static_cast<CURLcode>(code));
  errorText_ = fmt::format("{} {}: {}", webRequestData_.Method, shownAddress(webRequestData_.URL),
      errorText_.empty() ? description : errorText_);
  callbacks_.OnError(*this);
}

}  // namespace HttpRequest

const EnumTable<WebExceptionStatus> kWebExceptionStatus =
    Members<WebExceptionStatus::Success, WebExceptionStatus::NameResolutionFailure, WebExceptionStatus::ConnectFailure,
        WebExceptionStatus::ReceiveFailure, WebExceptionStatus::SendFailure, WebExceptionStatus::PipelineFailure,
        WebExceptionStatus::RequestCanceled, WebExceptionStatus::ProtocolError, WebExceptionStatus::ConnectionClosed,
        WebExceptionStatus::TrustFailure, WebExceptionStatus::SecureChannelFailure,
        WebExceptionStatus::ServerProtocolViolation, WebExceptionStatus::KeepAliveFailure, WebExceptionStatus::Pending,
        WebExceptionStatus::Timeout, WebExceptionStatus::ProxyNameResolutionFailure, WebExceptionStatus::UnknownError,
        WebExceptionStatus::MessageLengthLimitExceeded, WebExceptionStatus::CacheEntryNotFound,
        WebExceptionStatus::RequestProhibitedByCachePolicy, WebExceptionStatus::RequestProhibitedByProxy>{};

}  // namespace Ostra
