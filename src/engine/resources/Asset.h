#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace Ostra {

// Base of everything that is loaded from content and shared: texts, templates, pictures, models, sounds.
class Asset {
public:
  virtual ~Asset() = default;
  std::string name;  // the path from which it was loaded, without extension (except for archives)
};

class TextAsset : public Asset {
public:
  std::string bytes;
  const std::string& text() const { return bytes; }
};

// A file with several assets, e.g. a model with its animations. "Knight" is the main asset, "Knight#Run" is another
// one.
class MultiAssetFile : public Asset {
public:
  virtual std::shared_ptr<Asset> part(
      const std::type_info& kind, const std::string& name) = 0;  // an empty name: the main asset
};

// Declares a kind of asset: its file extensions and its reader. Define it beside the class:
//
//   const AssetKindInfo kPictures = AssetKindInfo::of<Texture>({".png", ".jpg"}, readPicture);
//
// The reader throws an Error that says what is wrong with the file.
struct AssetKindInfo {
  using Reader = std::function<std::shared_ptr<Asset>(const std::string& path, const std::string& bytes)>;
  using StandIn = std::function<std::shared_ptr<Asset>()>;

  // When an asset of this kind is read from an archive. FirstUse: when it is loaded for the first time. WithArchive:
  // when ArchiveOpening opens the archive, on a worker thread.
  enum class Time { FirstUse, WithArchive };

  // The stand-in replaces an asset that can't be loaded, if a template or another file refers to it.
  template <class T>
  static AssetKindInfo of(
      std::vector<std::string> extensions, Reader read, StandIn standIn = nullptr, Time time = Time::FirstUse) {
    return AssetKindInfo(typeid(T), std::is_base_of_v<MultiAssetFile, T>, std::move(extensions), std::move(read),
        std::move(standIn), time);
  }

  AssetKindInfo(const std::type_info& type, bool isGroup, std::vector<std::string> extensions, Reader read,
      StandIn standIn, Time time);

  const std::type_info& type;
  bool isGroup;
  std::vector<std::string> extensions;
  Reader read;
  StandIn standIn;
  Time time;

  // Returns the kinds that can read a file, by the longest known extension. So "Gate.template.json" isn't read as plain
  // text.
  static std::vector<const AssetKindInfo*> reading(std::string_view file);
};

}  // namespace Ostra
