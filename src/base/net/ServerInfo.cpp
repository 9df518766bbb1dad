#include "net/ServerInfo.h"

#include <optional>

#include "core/Session.h"
#include "reflection/Type.h"
#include "world/Global.h"

namespace Ostra {

namespace {

Global<std::optional<ServerInfo>> current;

}  // namespace

const ServerInfo* ServerInfo::Current() { return *current ? &**current : nullptr; }

void ServerInfo::Choose(ServerInfo server) {
  *current = std::move(server);
  session().chooseServer((*current)->Id);
}

void ServerInfo::Leave() {
  current->reset();
  session().chooseServer(0);
}

// The account centre's JSON uses these names.
const MemberTable<ServerInfo> kServerInfo = {
    {"id", &ServerInfo::Id},
    {"name", &ServerInfo::Name},
    {"url", &ServerInfo::URL},
    {"clanUrl", &ServerInfo::ClanUrl},
    {"chatUrl", &ServerInfo::ChatUrl},
    {"url4", &ServerInfo::Url4},
    {"hot", &ServerInfo::Hot},
};

}  // namespace Ostra
