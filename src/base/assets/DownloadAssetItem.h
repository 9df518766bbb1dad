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

// Downloads a file of an update. The new file replaces the old one only after it was received completely and matches
// the manifest. Files outside the asset folders are refused.
class DownloadAssetItem : public std::enable_shared_from_this<DownloadAssetItem> {
public:
  static constexpr const char* tempFilesFolder = "tempFiles/";

  // {0} in the address is replaced by the path of the file.
  DownloadAssetItem(std::string address, AssetVersionData file);
  ~DownloadAssetItem();

  // Receives the number of new bytes. If it is negative, these bytes must be downloaded again. May be called on any
  // thread.
  std::function<void(int64_t bytes)> OnDownload;
  // These two callbacks are called on the main thread.
  std::function<void(DownloadAssetItem&)> OnDownloadFinished;
  std::function<void(DownloadAssetItem&, const std::string& text)> OnError;

  const AssetVersionData& File() const { return file_; }

  void Download();
  void Dispose();  // cancels the download

private:
  void startOver();
  void receive(int attempt, std::string_view piece);
  void write(int attempt, std::string_view piece);
  void finish(int attempt);
  void putInPlace();
  void handleError(HttpMessage& message);
  void fail(const std::exception& error);
  void reportError(const std::string& text = {});  // calls OnError; empty text: a general message

  std::string address_;
  AssetVersionData file_;
  std::shared_ptr<HttpMessage> message_;

  std::mutex mutex_;  // pieces arrive on the requests' thread
  int attempt_ = 0;   // number of the current attempt; data of earlier attempts is ignored
  std::unique_ptr<FileStream> stream_;
  int64_t received_ = 0;
  bool hasArrived_ = false;  // all bytes were received; a worker finishes the file
};

}  // namespace Ostra::GameVersion
