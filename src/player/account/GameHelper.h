#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "drawing/Texture.h"
#include "values/Callback.h"

namespace Ostra {

// Helpers that screens share, including the screens of the script module.
struct GameHelper {
  // Logs out and loads the login scene. If `isReturnGameStartScenen` is true, loads the start scene instead, which
  // loads all tables and assets again. After a login with a publisher's SDK, the login scene is always loaded.
  static void LogoutAndReloadLoginScene(bool isReturnGameStartScenen = false);
  // Logs out of the game, but not of the publisher's account.
  static void GanmeLogoutAndReloadLoginScene(bool isReturnGameStartScenen);

  static std::string ToSocketError(int32_t socketError);  // returns an error message for the player

  // Returns whether the player has `num` action points. If not, offers the items that restore them.
  static bool CheckAP(int32_t num);
  // Returns whether the next raid is free. If it isn't, asks the player to pay for it, and calls `onUseItem` if the
  // player agrees. If the player can't pay, only shows a message.
  static bool CheckPlunderTimes(const Callback<>& onUseItem);
  static void onOpenShop(bool isOpen);

  // Returns `needed` as text, in red if it exceeds `owned`.
  static std::string GetCostText(int32_t owned, int32_t needed);
  static std::string GetDecimalToPercent(double fraction, int32_t digits);
  static int32_t GetServerID(int64_t playerId);
  static int32_t GetServerID(const std::string& playerId);
  static std::string GetServerText(int64_t playerId);
  static std::string GetServerText(const std::string& playerId);
  static std::shared_ptr<Sprite> Texture2DToSprite(const std::shared_ptr<Texture>& texture);
};

// Logs out and opens the login. The confirm buttons of the error dialogs in the login window call this function.
inline void backToLogin() { GameHelper::LogoutAndReloadLoginScene(); }

}  // namespace Ostra
