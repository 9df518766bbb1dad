#pragma once

#include <memory>
#include <optional>

#include "values/Type.h"

namespace Ostra {

// A shared record that is there. A function that takes one needn't ask, and a script that hands it nothing gets an
// error that says where:
//
//   static Offer step(const Given<HeroData>& hero, const std::string& way);
template <class T>
class Given : public std::shared_ptr<T> {
public:
  Given(std::shared_ptr<T> record) : std::shared_ptr<T>(std::move(record)) {
    if (!*this) throw Error("A {} is missing", readableTypeName(typeid(T)));
  }
};

template <class T>
struct Argument<const Given<T>&> {
  std::optional<Given<T>> kept;
  void take(const Value& from) {
    std::shared_ptr<T> record;
    Ops<std::shared_ptr<T>>::fromValue(from, record);
    kept.emplace(std::move(record));
  }
  const Given<T>& get() { return *kept; }
};

}  // namespace Ostra
