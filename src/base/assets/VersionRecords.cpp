#include "assets/VersionRecords.h"

#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "core/Md5Util.h"
#include "reflection/Type.h"

namespace Ostra::GameVersion {

std::string VersionData::text() const { return fmt::format("{}({})", GameVersion, HotterVersion); }

std::vector<AssetVersionData> changedFiles(
    const std::vector<AssetVersionData>& now, const std::vector<AssetVersionData>& before) {
  std::unordered_multimap<std::string_view, std::string_view> known;
  known.reserve(before.size());
  for (const AssetVersionData& file : before) known.emplace(file.FilePath, file.FileMD5);

  std::vector<AssetVersionData> changed;
  for (const AssetVersionData& file : now) {
    const auto [first, last] = known.equal_range(file.FilePath);
    if (std::none_of(first, last,
            [&](const auto& entry) { return GenUtil::Util::Md5Util::CompareMd5(entry.second, file.FileMD5); }))
      changed.push_back(file);
  }
  return changed;
}

void CopyFiles::expect(const std::vector<AssetVersionData>& files) {
  std::unordered_set<std::string_view> expected;
  for (const AssetVersionData& file : files) expected.insert(file.FilePath);
  std::erase_if(CopyFileItemList, [&](const CopyFileItem& item) { return expected.contains(item.FilePath); });
  for (const AssetVersionData& file : files) CopyFileItemList.push_back({file.FilePath, CopyFileStatus::None});
}

const MemberTable<VersionData> kVersionData = Members<&VersionData::GameVersion, &VersionData::HotterVersion>{};
const MemberTable<AssetVersionData> kAssetVersionData =
    Members<&AssetVersionData::FilePath, &AssetVersionData::FileSize, &AssetVersionData::FileMD5>{};
const MemberTable<VersionManifest> kVersionManifest = Members<&VersionManifest::FilesData>{};
const MemberTable<CopyFileItem> kCopyFileItem = Members<&CopyFileItem::FilePath, &CopyFileItem::Status>{};
const EnumTable<CopyFileStatus> kCopyFileStatus =
    Members<CopyFileStatus::None, CopyFileStatus::Copy, CopyFileStatus::Finished>{};
const MemberTable<CopyFiles> kCopyFiles =
    Members<&CopyFiles::GameVersion, &CopyFiles::AssetVersion, &CopyFiles::CopyFileItemList>{};
const MemberTable<VersionCkeckVO> kVersionCkeckVO =
    Members<&VersionCkeckVO::result, &VersionCkeckVO::url, &VersionCkeckVO::audit, &VersionCkeckVO::message>{};
const MemberTable<ServerVersionData> kServerVersionData =
    Members<&ServerVersionData::cVersionCheckVO, &ServerVersionData::downUrl, &ServerVersionData::versCode>{};

}  // namespace Ostra::GameVersion
