#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "assets/VersionRecords.h"
#include "world/Files.h"

namespace Ostra {
class HttpMessage;
}

namespace Ostra::GameVersion {

// Fetches one file of an update. It replaces the old one only when it is whole and is the one that the list names; the
// folders of the assets are all that it can write to.
class DownloadAssetItem : public std::enable_shared_from_this<DownloadAssetItem> {
public:
  static constexpr const char* tempFilesFolder = "tempFiles/";

  // The address holds {0} in place of the file's path.
  DownloadAssetItem(std::string address, AssetVersionData file);
  ~DownloadAssetItem();

  // From any thread.
  std::function<void(int64_t bytes)> OnDownload;  // below 0: these have to come again
  // On the main thread.
  std::function<void(DownloadAssetItem&)> OnDownloadFinished;
  std::function<void(DownloadAssetItem&, const std::string& text)> OnError;

  const AssetVersionData& File() const { return file_; }

  void Download();
  void Dispose();  // nothing of this is written or heard any more

private:
  void startOver();
  void receive(int attempt, std::string_view piece);
  void write(int attempt, std::string_view piece);
  void finish(int attempt);
  void putInPlace();
  void handleError(HttpMessage& message);
  void fail(const std::exception& error);
  void tell(const std::string& text = {});  // empty: that the download failed

  std::string address_;
  AssetVersionData file_;
  std::shared_ptr<HttpMessage> message_;

  std::mutex mutex_;  // pieces come on the requests' thread
  int attempt_ = 0;   // those of an earlier one are late
  std::unique_ptr<FileStream> stream_;
  int64_t received_ = 0;
  bool hasArrived_ = false;  // whole; what is left to do is done here
};

}  // namespace Ostra::GameVersion
