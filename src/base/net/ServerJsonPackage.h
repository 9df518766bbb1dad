#pragma once

#include <memory>
#include <string>

#include "values/Json.h"

namespace Ostra {

// A received message with its parsed JSON. Copies share both.
class ServerJsonPackage {
public:
  explicit ServerJsonPackage(std::string text)
      : ServerJsonPackage(std::make_shared<const std::string>(std::move(text))) {}
  explicit ServerJsonPackage(std::shared_ptr<const std::string> text);  // throws if it isn't valid JSON

  const std::string& GetJson() const { return *jsonString_; }
  const Ostra::Json& Json() const { return *json_; }
  std::string MessageType() const;
  const Ostra::Json& Data() const;  // throws if there is none

private:
  std::shared_ptr<const std::string> jsonString_;
  std::shared_ptr<const Ostra::Json> json_;
};

}  // namespace Ostra
