#include "channels/TrackSendHelper.h"

#include "app/Platform.h"
#include "app/Preferences.h"
#include "channels/Channel.h"
#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "core/GameConfigManager.h"
#include "core/RunPlatformHelper.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "net/XqProtocol.h"
#include "state/PlayerData.h"

namespace Ostra {

using GameData::PlayerData;

void TrackSendHelper::SendTrack(const std::string& step) {
  if (RunPlatformHelper::IsEditor()) return;
  const GameConfigManager::GameConfig& config = GameConfigManager::Instance();
  const std::string key = config.TrackPrefix + step;
  Preferences& preferences = service<Preferences>();
  if (preferences.getInt(key) == 1) return;

  EventHelper::Do(PlayerData::Instance().OnCustomizeEvent, "埋点", ValueMap{{"step", key}});
  if (!config.TrackPath.empty()) {
    const auto encoded = XqProtocol::encodePercent;
    HttpMessage::RequestHttpThread(
        fmt::format("{}?param0={}&param1={}&param2={}", config.TrackPath, encoded(service<Platform>().deviceId),
            encoded(Channel::Instance()->GetChannelID()), encoded(key)),
        HttpMethods::Get, "", {});
  }
  preferences.setInt(key, 1);  // each step is sent only once, even if the request fails
}

void TrackSendHelper::SendTrackThread(const std::string& step) {
  HttpMessage::RequestHttp(ServerPath::UpdatePrologueTrack({PlayerData::Instance().userId(), step}), HttpMethods::Get,
      "", {}, [step](HttpMessage&) {
        if (RunPlatformHelper::IsEditor()) Log::info("序章埋点发送失败:{}", step);
      });
}

const MemberTable<TrackSendHelper> kTrackSendHelper =
    Members<&TrackSendHelper::SendTrack, &TrackSendHelper::SendTrackThread>{};

}  // namespace Ostra
