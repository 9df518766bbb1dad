#pragma once

#include <istream>
#include <memory>
#include <optional>
#include <string>

#include "reflection/Type.h"

namespace Ostra::GenUtil::Util {

// Converts objects to XML and back. The class needs a table of members (see MemberTable). Each field becomes an XML
// element with the field's name. Failures are logged and return none or null.
class XmlUtil {
public:
  template <class T>
  static std::optional<std::string> Serializer(const T& object) {
    return Serializer(&object, typeOf<T>());
  }
  template <class T>
  static std::shared_ptr<T> Deserialize(const std::string& text) {
    return std::static_pointer_cast<T>(Deserialize(text, typeOf<T>()));
  }
  template <class T>
  static std::shared_ptr<T> Deserialize(std::istream& stream) {
    return std::static_pointer_cast<T>(Deserialize(stream, typeOf<T>()));
  }

  static std::optional<std::string> Serializer(const void* object, const Type& type);
  static std::shared_ptr<void> Deserialize(const std::string& text, const Type& type);
  static std::shared_ptr<void> Deserialize(std::istream& stream, const Type& type);
};

}  // namespace Ostra::GenUtil::Util
