#include "Bench.h"
#include "assets/VersionRecords.h"
#include "core/Md5Util.h"
#include "values/Error.h"

namespace Ostra::bench {
namespace {

// What an update has to fetch, from two lists as long as those of the whole game.
void theDifferenceOfTwoLists() {
  std::vector<GameVersion::AssetVersionData> before;
  for (int i = 0; i < 4000; ++i)
    before.push_back({fmt::format("gameassets/particleforbattle/effect_{}", i), i,
        GenUtil::Util::Md5Util::Md5Sum(std::to_string(i))});
  std::vector<GameVersion::AssetVersionData> now = before;
  for (size_t i = 0; i < now.size(); i += 10) now[i].FileMD5 = GenUtil::Util::Md5Util::Md5Sum(now[i].FilePath);

  duration("difference_of_4000_files", "ms", 5, [&] { benchmark::DoNotOptimize(changedFiles(now, before)); });
}

const Set kUpdates("assets", theDifferenceOfTwoLists);

}  // namespace
}  // namespace Ostra::bench
