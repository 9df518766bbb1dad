#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Singletons.h"
#include "state/PlayerCurrencies.h"
#include "state/PlayerExperience.h"
#include "state/PlayerFeats.h"
#include "state/PlayerProfile.h"

namespace Ostra {

// Codes of the player's resources. PlayerData::GetTok supports most of them.
struct TokenType {
  static constexpr const char* HeroSoul = "Tok_1";
  static constexpr const char* Wood = "Tok_2";
  static constexpr const char* Stone = "Tok_3";
  static constexpr const char* SoulJade = "Tok_4";
  static constexpr const char* SoulCrystal = "Tok_5";
  static constexpr const char* Honor = "Tok_6";
  static constexpr const char* Prestige = "Tok_7";
  static constexpr const char* LegionPoints = "Tok_8";
  static constexpr const char* TechLabPoints = "Tok_9";
  static constexpr const char* MagicStone = "Tok_10";
  static constexpr const char* Tok_11 = "Tok_11";
  static constexpr const char* Tok_12 = "Tok_12";
  static constexpr const char* Tok_CityBattle_2 = "Tok_CityBattle_2";
  static constexpr const char* Tok_Banquet_1 = "Tok_Banquet_1";
  static constexpr const char* Tok_Mastery = "Tok_Mastery";
  static constexpr const char* Tok_Expedition = "Tok_Expedition";
  static constexpr const char* Gold = "Gold";
  static constexpr const char* Elixir = "Elixir";  // food
  static constexpr const char* Gem = "Gem";
  static constexpr const char* Medal = "Honor";
  static constexpr const char* Shield = "Shield";
  static constexpr const char* Pnt_AP = "Pnt_AP";
  static constexpr const char* Pnt_EP = "Pnt_EP";
  static constexpr const char* Pnt_FP = "Pnt_FP";
  static constexpr const char* UpStarStone = "Ite_hero_adv";
  static constexpr const char* Exp_City = "Exp_City";
  static constexpr const char* Exp_Vip = "Exp_Vip";
  static constexpr const char* BattleValue = "BattleValue";
  static constexpr const char* Talent = "Talent";
};

namespace GameData {

// The player's profile, levels, official rank and currencies. The base classes contain most of the functions. This
// class adds functions that find an amount by its code, such as "Gold", and the points that refill over time. Use
// player() to get the object.
//
// Functions named Set... replace a value with the server's, and most of them raise no event. Functions named Add... add
// a gain, or a cost if it is negative, and most of them raise events. They never reduce an amount below 0, and never
// reduce experience.
class PlayerData : public Singleton<PlayerData>,
                   public PlayerProfile,
                   public PlayerExperience,
                   public PlayerFeats,
                   public PlayerCurrencies {
public:
  // Sets whether the player is logged in. If `isLogin` is false, also clears some data, such as the server, the user's
  // id, the name, the levels and the tokens.
  void SetLoginStatus(bool isLogin);
  void Clear();  // call it before another player's data is loaded; keeps the user's id, name, level and server

  // --- Amounts by code, see TokenType. 0 for an unknown code.
  int32_t GetTok(std::string_view code) const;
  int32_t GetTokMax(std::string_view code) const;  // 0: no limit
  std::string GetTokText(std::string_view code) const;
  void AddTok(std::string_view code, int32_t num);  // ignores unknown codes and codes of items
  void AddTokMax(std::string_view code, int32_t num);

  // --- Points that refill over time: "Pnt_AP", "Pnt_EP", "Pnt_FP".
  struct Points {
    int32_t num = 0, max = 0;
    WallTime recovered;  // time of the last refill, or time at which the countdown to the first refill began
  };
  int32_t ap() const { return ap_.num; }
  int32_t max_ap() const { return ap_.max; }
  int32_t ep() const { return ep_.num; }
  int32_t max_ep() const { return ep_.max; }
  int32_t fp() const { return fp_.num; }
  int32_t max_fp() const { return fp_.max; }
  const Points& GetPoints(std::string_view code) const;  // throws unless `code` is "Pnt_AP", "Pnt_EP" or "Pnt_FP"
  void SetPoints(std::string_view code, const Points& points);
  void SetRecovered(std::string_view code, WallTime time);
  void AddAp(int32_t num);  // if `num` is negative, the player also gets experience for the spent points
  void AddEp(int32_t num);
  void AddFp(int32_t num);
  void RefreshApMax();  // computes max_ap() from the player's levels and buffs
  void RefreshEPMax();
  void RefreshFPMax();

  // For analytics: a label and its data.
  Event<std::string, ValueMap> OnCustomizeEvent;

private:
  Points& points(std::string_view code);
  void addPoints(std::string_view code, int32_t num);
  void refreshMax(std::string_view code, const char* buff);
  int32_t baseCapacity(std::string_view code) const;

  Points ap_, ep_, fp_;
};

}  // namespace GameData

inline GameData::PlayerData& player() { return GameData::PlayerData::Instance(); }

}  // namespace Ostra
