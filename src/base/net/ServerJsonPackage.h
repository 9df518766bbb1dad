#pragma once

#include <memory>
#include <string>

#include "values/Json.h"

namespace Ostra {

// A received message with its parsed JSON. Copies of a package share the text and the JSON.
class ServerJsonPackage {
public:
  explicit ServerJsonPackage(std::string text)
      : ServerJsonPackage(std::make_shared<const std::string>(std::move(text))) {}
  explicit ServerJsonPackage(std::shared_ptr<const std::string> text);  // throws if the text isn't valid JSON

  const std::string& GetJson() const { return *jsonString_; }
  const Ostra::Json& Json() const { return *json_; }
  std::string MessageType() const;
  const Ostra::Json& Data() const;  // the "data" of the message; throws if it has none

private:
  std::shared_ptr<const std::string> jsonString_;
  std::shared_ptr<const Ostra::Json> json_;
};

}  // namespace Ostra
