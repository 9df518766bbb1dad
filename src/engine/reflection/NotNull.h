#pragma once

#include <memory>
#include <optional>

#include "reflection/Type.h"

namespace Ostra {

// A shared record that is never null. A function with such a parameter needn't check it. If a script passes nil, the
// call throws before the function runs. Example:
//
//   static Offer step(const NotNull<HeroData>& hero, const std::string& way);
template <class T>
class NotNull : public std::shared_ptr<T> {
public:
  NotNull(std::shared_ptr<T> record) : std::shared_ptr<T>(std::move(record)) {
    if (!*this) throw Error("A {} is needed here, but it is null", readableTypeName(typeid(T)));
  }
};

template <class T>
struct Argument<const NotNull<T>&> {
  std::optional<NotNull<T>> converted;
  void take(const Value& from) {
    std::shared_ptr<T> record;
    TypeConverter<std::shared_ptr<T>>::fromValue(from, record);
    converted.emplace(std::move(record));
  }
  const NotNull<T>& get() { return *converted; }
};

}  // namespace Ostra
