#include "scenes/BeforInGameLoadManager.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <iterator>

#include "assets/AssetItemManagers.h"
#include "assets/AssetManager.h"
#include "assets/AssetNames.h"
#include "assets/AssetPathManager.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/HotScriptManager.h"
#include "interpreter/HotfixManager.h"
#include "scenes/TableFiles.h"
#include "tables/ExcelData.h"
#include "tables/ProgressItem_LoadAllExcelData.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

namespace {

// Returns whether the file of an asset exists. Packages for tests contain only some of the assets, so a missing file is
// only reported when the asset is used.
bool assetFileExists(AssetType kind, const std::string& name) {
  const AssetPathManager& paths = AssetPathManager::Instance();
  return std::ranges::any_of(
      std::array{LoadAssetMode::PackageAssetBundle, LoadAssetMode::LocalAssetBundle}, [&](LoadAssetMode mode) {
        return std::filesystem::exists(paths.CombineFilePath(paths.GetAssetFilePath(kind, mode), name));
      });
}

std::vector<NeedLoadAssetsItem> neededAssets() {
  std::vector<NeedLoadAssetsItem> needed;
  const bool isReview = *GameConfigManager::IsReviewStatus;
  const auto need = [&](AssetType kind, const auto& names) {
    NeedLoadAssetsItem item{.AssetType = kind, .FileNames = {}};
    std::ranges::copy_if(
        names, std::back_inserter(item.FileNames), [&](const auto& name) { return assetFileExists(kind, name); });
    needed.push_back(std::move(item));
  };
  if (!isReview) {
    for (int32_t kind = 0; kind < static_cast<int32_t>(AssetType::Count); ++kind) {
      const auto& cache = AssetManager::Instance().GetAssetItemManager(static_cast<AssetType>(kind));
      if (const auto names = cache.DontRemoveByUseTimeFileNames(); !names.empty()) need(cache.TargetAssetType(), names);
    }
    need(AssetType::Sound, GameButton::NeedLoadSoundNames());
  }
  if (!ExcelData::IsLoadData()) need(AssetType::ExcelDataBytesFile, ExcelData::FileNames());
  if (!isReview) {
    need(AssetType::JsonData, JsonDataNames);
    need(AssetType::ScenePrefab, ScenePrefabNames);
  }
  return needed;
}

}  // namespace

void BeforInGameLoadManager::Load(Callback<float> onProgressChange, Callback<> onFinished) {
  if (state_ == State::Loaded) return EventHelper::Do(onFinished);
  waiting_.push_back({std::move(onProgressChange), std::move(onFinished)});
  if (std::exchange(state_, State::Loading) == State::Loading) return;
  HotfixManager::Instance().Init({this, &BeforInGameLoadManager::loadAssets});
}

void BeforInGameLoadManager::loadAssets() {
  ExcelData::Init();

  std::vector<ProgressItemRunItem> tasks = {
      {.Weights = 2, .ProgressItem = std::make_shared<ProgressItem_LoadAssetsAsync>(neededAssets())}};
  if (!ExcelData::IsLoadData())
    tasks.push_back({.Weights = 2, .ProgressItem = std::make_shared<ProgressItem_LoadAllExcelData>(tableFileOf)});

  const auto queue = std::make_shared<ProgressItem_ProgressItemQueueRun>(std::move(tasks));
  queue->OnProgressChange += {this, &BeforInGameLoadManager::handleOnProgressChange};
  queue->OnStatusChange += {this, &BeforInGameLoadManager::handleOnStatusChange};
  running_ = queue;
  queue->Start(true);
}

void BeforInGameLoadManager::handleOnProgressChange(IProgressItemBase& item) {
  for (const LoadCallbacks& each : std::vector(waiting_)) EventHelper::Do(each.onProgressChange, item.Progress());
}

void BeforInGameLoadManager::handleOnStatusChange(IProgressItemBase& item) {
  if (item.Status() != Progress::ProgressItemStatus::Finished) return;
  AssetItemManager_ExcelDataBytesFile::Instance().FixedRelease();
  Log::info("资源加载完成!!");
  state_ = State::Loaded;
  for (const LoadCallbacks& each : std::exchange(waiting_, {})) EventHelper::Do(each.onFinished);
}

void BeforInGameLoadManager::Unload() {
  if (const auto running = running_.lock()) running->Dispose();  // the player left while the loading was running
  ExcelData::UnloadAllLocalData();
  HotfixManager::Instance().Dispose();
  HotScriptManager::Instance().Dispose();
  waiting_.clear();
  state_ = State::Empty;
}

}  // namespace Ostra
