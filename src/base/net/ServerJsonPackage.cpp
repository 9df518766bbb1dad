#include "net/ServerJsonPackage.h"

#include "values/Error.h"

namespace Ostra {

ServerJsonPackage::ServerJsonPackage(std::shared_ptr<const std::string> text)
    : jsonString_(std::move(text)),
      json_(std::make_shared<const Ostra::Json>(parseLargeJson(*jsonString_, "a message of the server"))) {}

std::string ServerJsonPackage::MessageType() const {
  const auto* type = member(*json_, "messageType");
  if (!type || !type->is_string()) throw Error("A message from the server has no type");
  return jsonText(*type);
}

const Ostra::Json& ServerJsonPackage::Data() const {
  const auto* data = member(*json_, "data");
  if (!data) throw Error("The message {} has no data", MessageType());
  return *data;
}

}  // namespace Ostra
