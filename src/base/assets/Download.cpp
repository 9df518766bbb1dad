#include "assets/Download.h"

#include "core/UtilityPath.h"
#include "net/HttpRequestManager.h"
#include "world/Files.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

Global<Ref<Download>> present;

// Converts an address to the path of a file. If the package is a single file, addresses of files in the package look
// like this: "jar:file:///data/game!/assets/VersionData.txt".
std::string localPath(const std::string& address) {
  constexpr std::string_view kPackage = "jar:file://", kInside = "!/assets/";
  const size_t end = address.find(kInside);
  if (end == std::string::npos) return UtilityPath::GetDir(address);
  return address.substr(kPackage.size(), end - kPackage.size()) + "/" + address.substr(end + kInside.size());
}

}  // namespace

Download& Download::Instance() {
  if (!*present) *present = makeObject("Download")->add<Download>();
  return **present;
}

RoutineHandle Download::DownFile(const std::string& address, OnFinished onFinished, OnError onError) {
  return start(
      fetch(address, [onFinished = std::move(onFinished), onError = std::move(onError)](const DownloadResult& got) {
        if (got.error.empty())
          onFinished(got);
        else
          onError(got.error);
      }));
}

RoutineHandle Download::DownFile(const std::string& address, std::function<void(const std::string& bytes)> onFinished) {
  return start(fetch(address, [onFinished = std::move(onFinished)](const DownloadResult& got) {
    if (got.error.empty() || got.error == noConnection) return onFinished(got.bytes);
    Log::error("{}", got.error);
  }));
}

void Download::logAddress(const std::string& address) { Log::info("{}", shownAddress(address)); }

Routine Download::fetch(std::string address, std::function<void(const DownloadResult&)> onDone) {
  DownloadResult got{address};
  if (address.starts_with("file:") || address.starts_with("jar:")) {
    co_await nextFrame();
    if (auto bytes = readFile(localPath(address)))
      got.bytes = std::move(*bytes);
    else
      got.error = fmt::format("There is no file {}", localPath(address));
  } else {
    const auto request = std::make_shared<OstraHttp::WebRequestContext>();
    request->RequestData.URL = address;
    request->ReportsFailure = false;
    OstraHttp::HttpRequestManager::Instance().Request(request);
    co_await until([request] { return request->Status() >= OstraHttp::WebRequestContextStatus::Finished; });
    got.bytes = request->ResponseData().Bytes;
    got.error = request->ErrorStatus() == WebExceptionStatus::ConnectFailure ? noConnection : request->ErrorText();
  }
  onDone(got);
}

const MemberTable<Download> kDownload = {};

}  // namespace Ostra
