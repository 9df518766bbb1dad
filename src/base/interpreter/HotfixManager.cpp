#include "interpreter/HotfixManager.h"

#include "assets/AssetItemManagers.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/RunTimer.h"
#include "interpreter/ScriptDomain.h"

namespace Ostra {

namespace {

std::vector<std::string> linesOf(const std::string& text) {
  std::vector<std::string> lines;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find('\n', start), text.size());
    std::string line = text.substr(start, end - start);
    if (line.ends_with('\r')) line.pop_back();
    if (!line.empty()) lines.push_back(std::move(line));
    start = end + 1;
  }
  return lines;
}

std::optional<std::string> loadPatch(const std::string& name) {
  if (const auto patch = AssetItemManager_HotfixFile::Instance().GetAssetItem(name)) return patch->bytes;
  EventHelper::DoException("未找到热更补丁:{}", name);
  return std::nullopt;
}

}  // namespace

HotfixManager::~HotfixManager() = default;

void HotfixManager::Init(const Callback<>& onInitFinished) {
  if (loading_) return onInitFinished_.push_back(onInitFinished);
  if (init_ || GameConfigManager::Instance().CloseHotfix) return EventHelper::Do(onInitFinished);
  init_ = true;
  const auto list = AssetItemManager_HotfixFile::Instance().GetAssetItem(HotfixItemFileName);
  if (!list) return EventHelper::Do(onInitFinished);
  hotfixFileNames_ = linesOf(list->text());
  onInitFinished_ = {onInitFinished};
  loading_ = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{AssetType::HotfixFile, hotfixFileNames_}});
  loading_->OnStatusChange += {this, &HotfixManager::handleOnStatusChange};
  loading_->Start(true);
}

void HotfixManager::handleOnStatusChange(IProgressItemBase& loading) {
  if (loading.Status() != Progress::ProgressItemStatus::Finished || !loading_) return;
  loading_ = nullptr;
  runPatches();
  for (const Callback<>& waiting : std::exchange(onInitFinished_, {})) EventHelper::Do(waiting);
}

void HotfixManager::runPatches() {
  luaEnv_ = ScriptDomain::make();
  luaEnv_->setLoader(&loadPatch);
  auto& patches = AssetItemManager_HotfixFile::Instance();
  for (const std::string& name : hotfixFileNames_)
    if (patches.HasAssetItem(name) && patches.GetAssetItem(name)) EventHelper::Do([&] { luaEnv_->require(name); });
  patches.FixedRelease();
  RunTimer::Instance().OnUpdate += {this, &HotfixManager::onUpdate};
}

void HotfixManager::onUpdate() { luaEnv_->tick(); }

void HotfixManager::Dispose() {
  init_ = false;
  onInitFinished_.clear();
  if (const auto loading = std::exchange(loading_, nullptr)) loading->Stop();
  if (!luaEnv_) return;
  for (const std::string& name : hotfixFileNames_)
    EventHelper::Do([&] {
      const HotObject patch = luaEnv_->global(name);
      const Value end = patch ? patch.get("DisposeLuaFuncs") : Value();
      if (end) end.as<std::shared_ptr<UntypedFunction>>()->call({});
    });
  RunTimer::Instance().OnUpdate -= {this, &HotfixManager::onUpdate};
  luaEnv_ = nullptr;
}

}  // namespace Ostra
