#pragma once

#include <string>

namespace Ostra {

// The steps from the start to a named role.
namespace TrackType {
inline constexpr const char *SDK_Init = "SDK_Init", *LoadFirstAssetInit = "LoadFirstAssetInit",
                            *LoadFirstAssetInit_OK = "LoadFirstAssetInit_OK", *LoadAssetInit = "LoadAssetInit",
                            *LoadAssetInit_OK = "LoadAssetInit_OK", *SDK_Login = "SDK_Login",
                            *SDK_Login_OK = "SDK_Login_OK", *SDK_Login_Loser = "SDK_Login_Loser",
                            *ServerListRequest = "ServerListRequest", *ServerListRequest_OK = "ServerListRequest_OK",
                            *ServerListRequest_Error = "ServerListRequest_Error",
                            *ServerListRequest_BackError = "ServerListRequest_BackError", *StartGame = "StartGame",
                            *SetName = "SetName", *SetName_Loser = "SetName_Loser", *SetName_OK = "SetName_OK";
}  // namespace TrackType

// Tells the operator how far players get.
class TrackSendHelper {
public:
  static void SendTrack(const std::string& step);        // once per device and step
  static void SendTrackThread(const std::string& step);  // of the prologue, with the player's id
};

}  // namespace Ostra
