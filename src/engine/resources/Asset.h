#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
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

// Declares a kind of asset: which files hold it, and how they are read. Define one beside the class:
//
//   const AssetKind kPictures = AssetKind::of<Picture>({".png", ".jpg"}, readPicture);
//
// The reader throws an Error that says what is wrong with the file.
struct AssetKind {
  using Reader = std::function<std::shared_ptr<Asset>(const std::string& path, const std::string& bytes)>;

  template <class T>
  static AssetKind of(std::vector<std::string> extensions, Reader read) {
    return AssetKind(typeid(T), std::move(extensions), std::move(read));
  }

  AssetKind(const std::type_info& type, std::vector<std::string> extensions, Reader read);

  const std::type_info& type;
  std::vector<std::string> extensions;
  Reader read;
};

}  // namespace Ostra
