#pragma once

// Codes for kinds of resources in configuration tables and messages.
namespace Ostra::GameResType {

// Gold or food. A price or reward of this kind also names the resource: "Gold" or "Elixir".
inline constexpr const char* Res = "Res";
inline constexpr const char* Gold = "Gold";
inline constexpr const char* Elixir = "Elixir";  // food
inline constexpr const char* Cube = "Cube";
inline constexpr const char* Gem = "Gem";
inline constexpr const char* Rmb = "Rmb";  // real money
inline constexpr const char* Exp = "Exp";
inline constexpr const char* Exp_City = "Exp_City";
inline constexpr const char* Exp_Vip = "Exp_Vip";
inline constexpr const char* Tok = "Tok";  // tokens
inline constexpr const char* Equ = "Equ";  // equipment
inline constexpr const char* Her = "Her";  // heroes
inline constexpr const char* Fra = "Fra";  // fragments
inline constexpr const char* Pnt = "Pnt";  // points
inline constexpr const char* Ite = "Ite";  // items
inline constexpr const char* Pst = "Pst";  // precious stones
inline constexpr const char* Spo = "Spo";  // chests
inline constexpr const char* Uni = "Uni";  // soldiers
inline constexpr const char* Tit = "Tit";  // titles
inline constexpr const char* Arm = "Arm";  // pieces of armour

}  // namespace Ostra::GameResType
