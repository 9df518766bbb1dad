#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace Ostra {

// What is loaded from content and shared: texts, templates, pictures, models, sounds.
class Asset {
public:
  virtual ~Asset() = default;
  std::string name;  // the path it was loaded by, without extension
};

class TextAsset : public Asset {
public:
  std::string bytes;
  const std::string& text() const { return bytes; }
};

// A file with several assets in it, such as a model with its movements: "Knight" is what it mainly holds, "Knight#Run"
// another part.
class AssetGroup : public Asset {
public:
  virtual std::shared_ptr<Asset> part(
      const std::type_info& kind, const std::string& name) = 0;  // an empty name: the main one
};

// Declares a kind of asset: which files hold it, and how they are read. Define one beside the class:
//
//   const AssetKind kPictures = AssetKind::of<Picture>({".png", ".jpg"}, readPicture);
//
// The reader throws an Error that says what is wrong with the file.
struct AssetKind {
  using Reader = std::function<std::shared_ptr<Asset>(const std::string& path, const std::string& bytes)>;
  using StandIn = std::function<std::shared_ptr<Asset>()>;

  // The stand-in takes the place of one that a template names and that can't be had.
  template <class T>
  static AssetKind of(std::vector<std::string> extensions, Reader read, StandIn standIn = nullptr) {
    return AssetKind(
        typeid(T), std::is_base_of_v<AssetGroup, T>, std::move(extensions), std::move(read), std::move(standIn));
  }

  AssetKind(
      const std::type_info& type, bool isGroup, std::vector<std::string> extensions, Reader read, StandIn standIn);

  const std::type_info& type;
  bool isGroup;
  std::vector<std::string> extensions;
  Reader read;
  StandIn standIn;

  // The ones that read a file, by its longest extension that anyone knows: "Gate.template.json" is no plain text.
  static std::vector<const AssetKind*> reading(std::string_view file);
};

}  // namespace Ostra
