#include "assets/DownloadAssetItem.h"

#include <filesystem>
#include <utility>

#include "assets/AssetLoadTypeManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/Md5Util.h"
#include "core/ThreadRun.h"
#include "net/HttpMessage.h"
#include "net/XqProtocol.h"
#include "tables/LanguageManager.h"
#include "world/Log.h"

namespace Ostra::GameVersion {

namespace {

using Files = AppPersistentDataPathFileHelper;

// Encodes a path, but keeps its slashes.
std::string encodePath(const std::string& path) {
  std::string encoded = XqProtocol::encodePercent(path);
  for (size_t slash; (slash = encoded.find("%2F")) != std::string::npos;) encoded.replace(slash, 3, "/");
  return encoded;
}

}  // namespace

DownloadAssetItem::DownloadAssetItem(std::string address, AssetVersionData file)
    : address_(std::move(address)), file_(std::move(file)) {}
DownloadAssetItem::~DownloadAssetItem() = default;

void DownloadAssetItem::Download() {
  try {
    startOver();
  } catch (const std::exception& error) {
    fail(error);
  }
}

void DownloadAssetItem::startOver() {
  if (!AssetLoadTypeManager::isAssetPath(file_.FilePath))
    throw Error("'{}' isn't the path of an asset", file_.FilePath);
  int attempt = 0;
  {
    const std::scoped_lock lock(mutex_);
    attempt = ++attempt_;
    received_ = 0;
    stream_ = std::make_unique<FileStream>(Files::FullPath(tempFilesFolder + file_.FilePath), FileMode::Create);
  }
  std::string url = address_;
  if (const size_t place = url.rfind("{0}"); place != std::string::npos)
    url.replace(place, 3, encodePath(file_.FilePath));
  message_ = HttpMessage::RequestHttpReturnByte(url, HttpMethods::Get, true, "",
      [self = weak_from_this(), attempt](std::string_view piece) {
        if (const auto item = self.lock()) item->receive(attempt, piece);
      },
      {shared_from_this(), &DownloadAssetItem::handleError});
}

void DownloadAssetItem::Dispose() {
  {
    const std::scoped_lock lock(mutex_);
    ++attempt_;
    stream_.reset();
  }
  if (const auto message = std::exchange(message_, nullptr))
    OstraHttp::HttpRequestManager::Instance().StopResponse(message->RequestContext());
}

// Receives a piece of the file; an empty piece marks the end. Then a worker checks and moves the file, because that
// would delay the other downloads here.
void DownloadAssetItem::receive(int attempt, std::string_view piece) {
  if (!piece.empty()) return write(attempt, piece);
  {
    const std::scoped_lock lock(mutex_);
    if (attempt != attempt_ || !stream_) return;
    hasArrived_ = true;
  }
  // `mutex_` must not be locked here, because RunAsync() may wait for a free thread.
  ThreadRun::RunAsync([self = shared_from_this(), attempt] { self->finish(attempt); });
}

void DownloadAssetItem::write(int attempt, std::string_view piece) {
  const std::scoped_lock lock(mutex_);
  if (attempt != attempt_ || !stream_) return;
  try {
    if (static_cast<int64_t>(piece.size()) > file_.FileSize - received_)
      throw Error("{} is longer than the {} bytes in the manifest", file_.FilePath, file_.FileSize);
    stream_->write(piece.data(), static_cast<std::streamsize>(piece.size()));
    received_ += static_cast<int64_t>(piece.size());
    OnDownload(static_cast<int64_t>(piece.size()));
  } catch (const std::exception& error) {
    stream_.reset();
    fail(error);
  }
}

void DownloadAssetItem::finish(int attempt) {
  const std::scoped_lock lock(mutex_);
  if (attempt != attempt_) return;
  try {
    putInPlace();
  } catch (const std::exception& error) {
    stream_.reset();
    fail(error);
  }
}

void DownloadAssetItem::putInPlace() {
  stream_->close();
  stream_.reset();
  const std::filesystem::path arrived = Files::FullPath(tempFilesFolder + file_.FilePath);
  const std::filesystem::path place = Files::FullPath(file_.FilePath);
  if (Files::GetLocalFileSizeByFullPath(arrived) != received_)
    return reportError(fmt::format("下载长度与记录长度不一致{}", tempFilesFolder));
  if (!GenUtil::Util::Md5Util::CheckMd5File(arrived, file_.FileMD5))
    throw Error("{} differs from the size or hash in the manifest", file_.FilePath);

  std::filesystem::create_directories(place.parent_path());
  std::filesystem::rename(arrived, place);
  ThreadRun::QueueOnMainThread([self = shared_from_this()] { self->OnDownloadFinished(*self); });
}

void DownloadAssetItem::handleError(HttpMessage& message) {
  const OstraHttp::WebRequestContext& context = *message.RequestContext();
  int64_t lost = 0;
  {
    const std::scoped_lock lock(mutex_);
    if (hasArrived_) return;  // after a long frame, a timeout can arrive later than the file
    stream_.reset();
    lost = std::exchange(received_, 0);
  }
  Log::error("下载资源失败: {} {}", webExceptionName(context.ErrorStatus()), shownAddress(context.RequestData.URL));
  if (context.ErrorStatus() != WebExceptionStatus::Timeout) return reportError();
  OnDownload(-lost);
  Download();
}

void DownloadAssetItem::fail(const std::exception& error) {
  Log::error("下载资源失败:/r/n{}", error.what());
  reportError();
}

void DownloadAssetItem::reportError(const std::string& text) {
  ThreadRun::QueueOnMainThread([self = shared_from_this(), text] {
    self->OnError(*self, text.empty() ? LanguageManager::GetLanguageFirstText("UI_ServerErrorMessgae_05") : text);
  });
}

}  // namespace Ostra::GameVersion
