#pragma once

#include <string>

namespace Ostra {

// The steps from the start of the client until the player has chosen a name.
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

// The steps of the prologue. Scripts may report them; no code of the client does.
namespace TrackThreadType {
inline constexpr const char *XZMD10 = "XZMD10", *XZMD11 = "XZMD11", *XZMD20 = "XZMD20", *XZMD21 = "XZMD21",
                            *XZMD22 = "XZMD22", *XZMD23 = "XZMD23", *XZMD30 = "XZMD30", *XZMD31 = "XZMD31",
                            *XZMD32 = "XZMD32", *XZMD33 = "XZMD33", *XZMD40 = "XZMD40", *XZMD50 = "XZMD50",
                            *XZMD60 = "XZMD60", *XZMD61 = "XZMD61", *XZMD70 = "XZMD70", *XZMD80 = "XZMD80",
                            *XZMD90 = "XZMD90", *LoginTrack_StartGame = "LoginTrack_StartGame";
}  // namespace TrackThreadType

// Reports which of the first steps a player has reached, so that the operator sees where players give up.
class TrackSendHelper {
public:
  static void SendTrack(const std::string& step);  // `step`: a value of TrackType; each device reports a step only once
  // `step`: a value of TrackThreadType; a repeated step is reported again.
  static void SendTrackThread(const std::string& step);
};

}  // namespace Ostra
