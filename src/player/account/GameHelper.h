#pragma once

#include <cstdint>
#include <string>

namespace Ostra::GameHelper {

// What a button asks for: the account is signed out of its publisher first, where it has one. Back to the login scene,
// or to the start scene, which loads everything anew.
void LogoutAndReloadLoginScene(bool isReturnGameStartScenen = false);
void GanmeLogoutAndReloadLoginScene(bool isReturnGameStartScenen);  // out of the game alone

std::string ToSocketError(int32_t socketError);  // for the player

bool CheckAP(int32_t num);  // whether the player has so many; if not, he is offered what restores them

}  // namespace Ostra::GameHelper

namespace Ostra {

// What most messages after a fault end in.
inline void backToLogin() { GameHelper::LogoutAndReloadLoginScene(); }

}  // namespace Ostra
