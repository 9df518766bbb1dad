#pragma once

// Codes for what the player can pay, receive or need. Configuration tables and messages use them.
namespace Ostra::GameResType {

inline constexpr const char* Res = "Res";  // gold or food; a price or reward then also contains "Gold" or "Elixir"
inline constexpr const char* Gold = "Gold";
inline constexpr const char* Elixir = "Elixir";  // food
inline constexpr const char* Cube = "Cube";
inline constexpr const char* Gem = "Gem";
inline constexpr const char* Rmb = "Rmb";  // real money
inline constexpr const char* Exp = "Exp";  // experience; a reward then also contains "Exp_City" or "Exp_Vip"
inline constexpr const char* Exp_City = "Exp_City";  // experience of the player
inline constexpr const char* Exp_Vip = "Exp_Vip";    // experience for the VIP level
inline constexpr const char* Tok = "Tok";  // tokens
inline constexpr const char* Equ = "Equ";  // equipment
inline constexpr const char* Her = "Her";  // heroes
inline constexpr const char* Fra = "Fra";  // fragments
inline constexpr const char* Pnt = "Pnt";  // action points and other points that refill over time
inline constexpr const char* Ite = "Ite";  // items
inline constexpr const char* Pst = "Pst";  // precious stones
inline constexpr const char* Spo = "Spo";  // chests
inline constexpr const char* Uni = "Uni";  // soldiers
inline constexpr const char* Tit = "Tit";  // titles
inline constexpr const char* Arm = "Arm";  // pieces of armour

}  // namespace Ostra::GameResType
