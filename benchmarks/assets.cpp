#include <unistd.h>

#include <unordered_map>

#include "Bench.h"
#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "core/ThreadRun.h"
#include "resources/Archive.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;

// Compares finding a loaded asset by its name with a lookup in a hash map.
void measureCachedLookup() {
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("ostra-bench-assets-{}", getpid());
  service<Platform>().packageFolder = folder;
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::PackageAssetBundle);
  AssetItemManager_TxtData& cache = AssetItemManager_TxtData::Instance();
  std::unordered_map<std::string, std::shared_ptr<TextAsset>> map;
  std::vector<std::string> names;
  for (int i = 0; i < 100; ++i) {
    const std::string name = fmt::format("building_model_{}", i);
    replaceFile(folder / "gameassets/txtdata" / name, Archive::write({{name + ".txt", name}}));
    map[name] = cache.GetAssetItem(name);
    names.push_back(name);
  }
  std::filesystem::remove_all(folder);

  ratio(
      "cached_lookup_to_hash_map", 3,
      [&] {
        for (const std::string& name : names) DoNotOptimize(cache.GetAssetItem(name));
      },
      [&] {
        for (const std::string& name : names) DoNotOptimize(std::shared_ptr<TextAsset>(map.find(name)->second));
      });
}

const BenchmarkSuite kAssets("assets", [] {
  const World world;
  ThreadRun::RunAsync([] {});  // shared pointers cost more when there are other threads, as in the running client
  measureCachedLookup();
});

}  // namespace
}  // namespace Ostra::bench
