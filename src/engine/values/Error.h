#pragma once

#include <fmt/format.h>

#include <stdexcept>

namespace Ostra {

// An error whose text says what failed, and with what.
class Error : public std::runtime_error {
public:
  using std::runtime_error::runtime_error;

  template <class... A>
    requires(sizeof...(A) > 0)
  explicit Error(fmt::format_string<A...> text, A&&... arguments)
      : std::runtime_error(fmt::format(text, std::forward<A>(arguments)...)) {}
};

// Use of an object or component that is null or was destroyed.
class MissingObject : public Error {
public:
  using Error::Error;
};

}  // namespace Ostra
