#include "FuzzTarget.h"
#include "net/SendJsonDataToServerHelper.h"

void Ostra::tryBytes(std::string_view bytes) {
  auto& server = SendJsonDataToServerHelper::Instance();
  server.AddCommandID2Event("A", [](const ServerJsonPackage& package) { writeJson(package.Json()); });
  server.responseMessage(ServerJsonPackage(std::string(bytes)));
}
