#include "assets/LoadCache.h"

#include <filesystem>
#include <future>

#include "assets/AssetPathManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/Md5Util.h"
#include "net/HttpItem.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra {

using GenUtil::Util::Md5Util;

Global<std::vector<std::string>> LoadCache::CacheList;

LoadCache::LoadCache() : resourceVersionName(AppPersistentDataPathFileHelper::BasePath() + "resourceVersion.txt") {}

bool LoadCache::CheckResourceVesion(const std::string& version) const {
  return readFile(resourceVersionName) == version;
}

bool LoadCache::DownloadFile(const std::string& address, const std::string& path, const std::string& md5) {
  std::promise<std::string> error;
  HttpRequest::HttpItem::Callbacks callbacks;
  callbacks.OnResponse = [](auto&) {};
  callbacks.OnFinished = [&](auto&) { error.set_value(""); };
  callbacks.OnError = [&](HttpRequest::HttpItem& item) { error.set_value(item.ErrorText()); };
  const auto item =
      std::make_shared<HttpRequest::HttpItem>(HttpRequest::WebRequestData{address}, false, std::move(callbacks));
  item->StartRequest();
  if (const std::string text = error.get_future().get(); !text.empty()) return Log::error("{}", text), false;

  const std::string& bytes = item->ResponseData().Bytes;
  if (!Md5Util::CheckMd5(bytes, md5)) return Log::error("file down error: {}", path), false;
  try {
    replaceFile(path, bytes);
    return true;
  } catch (const std::exception& failure) {
    return Log::error("{}", failure.what()), false;
  }
}

std::string LoadCache::GetMD5HashFromFile(const std::string& path) {
  try {
    FileStream file(path, FileMode::Open);
    return lowerCase(Md5Util::Md5Sum(file));
  } catch (const std::exception& error) {
    throw Error("GetMD5HashFromFile() fail,error:{}", error.what());
  }
}

std::string LoadCache::FileToString(const std::string& path) {
  try {
    return FileStream(path, FileMode::Open).restText();
  } catch (const std::exception&) {
    return "";
  }
}

bool LoadCache::IsExistFile(const std::string& path) { return std::filesystem::is_regular_file(path); }
bool LoadCache::IsExistDirectory(const std::string& path) { return std::filesystem::is_directory(path); }
void LoadCache::CreateDirectory(const std::string& path) { std::filesystem::create_directories(path); }

const MemberTable<LoadCache> kLoadCache = Members<&LoadCache::fileCount>{};

}  // namespace Ostra
