#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "reflection/Type.h"

namespace Ostra {

// Converts objects to bytes and back. The class needs a table of members (see MemberTable). Fields are written one
// after the other; lists start with their length. A byte before each object tells whether it is null. This byte can be
// switched off, but then both for writing and for reading. Failures are logged; the result is then none or null.
class StructConvert {
public:
  template <class T>
  static std::optional<std::string> ToBytes(const T& object, bool isReadWriteNullClassFlag = true) {
    return ToBytes(typeOf<T>(), &object, isReadWriteNullClassFlag);
  }
  template <class T>
  static std::shared_ptr<T> ToStruct(std::string_view bytes, bool isReadWriteNullClassFlag = true) {
    return std::static_pointer_cast<T>(ToStruct(typeOf<T>(), bytes, isReadWriteNullClassFlag));
  }

  static std::optional<std::string> ToBytes(const Type& type, const void* object, bool isReadWriteNullClassFlag);
  static std::shared_ptr<void> ToStruct(const Type& type, std::string_view bytes, bool isReadWriteNullClassFlag);

  static bool IsStruct(const Type& type) { return type.enumMembers().empty(); }
  static std::shared_ptr<void> CreateInstance(const Type& type) { return type.make(); }
};

}  // namespace Ostra
