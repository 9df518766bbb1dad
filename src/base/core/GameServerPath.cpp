#include "core/GameServerPath.h"

#include "core/Reflection.h"
#include "core/TextResource.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra::GameServerPath {

ServerPathManager& ServerPathManager::Instance() { return service<ServerPathManager>(); }

const OrderedMap<ServerPathType, ServerPathTypeValueAttribute>& ServerPathManager::ServerPathDictionary() {
  if (serverPathDictionary_.empty()) {
    const auto addresses = readTextResource<OrderedMap<std::string, ServerPathTypeValueAttribute>>("ServerPaths");
    for (const EnumMember& type : typeOf<ServerPathType>().enumMembers())
      if (const auto* found = addresses ? addresses->find(std::string(type.name)) : nullptr)
        serverPathDictionary_[static_cast<ServerPathType>(type.value)] = *found;
  }
  return serverPathDictionary_;
}

const ServerPathTypeValueAttribute* ServerPathManager::Item(ServerPathType type) {
  const auto* found = ServerPathDictionary().find(type);
  if (!found) Log::error("未找到{0}对应的服务器地址", EnumHelper::GetName(type));
  return found;
}

const EnumTable<ServerPathType> kServerPathType = Members<ServerPathType::Corvan, ServerPathType::Pellam,
    ServerPathType::Trunk, ServerPathType::Test, ServerPathType::Lnt_Test, ServerPathType::Lnt,
    ServerPathType::SEA_Test, ServerPathType::SEA, ServerPathType::TEV_Test, ServerPathType::TEV>{};

const MemberTable<ServerPathTypeValueAttribute> kServerPathTypeValueAttribute =
    Members<&ServerPathTypeValueAttribute::ServerPath, &ServerPathTypeValueAttribute::PostLogPath,
        &ServerPathTypeValueAttribute::TrackPath, &ServerPathTypeValueAttribute::Verification>{};

}  // namespace Ostra::GameServerPath
