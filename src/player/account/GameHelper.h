#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "drawing/Texture.h"
#include "values/Callback.h"

namespace Ostra {

// Small flows that screens of all kinds share, those of the script module too.
struct GameHelper {
  // What a button asks for: the account is signed out of its publisher first, where it has one. Back to the login
  // scene, or to the start scene, which loads everything anew.
  static void LogoutAndReloadLoginScene(bool isReturnGameStartScenen = false);
  static void GanmeLogoutAndReloadLoginScene(bool isReturnGameStartScenen);  // out of the game alone

  static std::string ToSocketError(int32_t socketError);  // for the player

  static bool CheckAP(int32_t num);  // whether the player has so many; if not, he is offered what restores them
  // Whether another raid is free today. If not, he is asked for its price: who agrees, raids.
  static bool CheckPlunderTimes(const Callback<>& onUseItem);
  static void onOpenShop(bool isOpen);

  static std::string GetCostText(int32_t held, int32_t needed);  // red when it is too much
  static std::string GetDecimalToPercent(double fraction, int32_t digits);
  static int32_t GetServerID(int64_t playerId);
  static int32_t GetServerID(const std::string& playerId);
  static std::string GetServerText(int64_t playerId);
  static std::string GetServerText(const std::string& playerId);
  static std::shared_ptr<Sprite> Texture2DToSprite(const std::shared_ptr<Texture>& texture);
};

// What most messages after a fault end in.
inline void backToLogin() { GameHelper::LogoutAndReloadLoginScene(); }

}  // namespace Ostra
