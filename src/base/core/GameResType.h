#pragma once

// Codes for kinds of resources in configuration tables and messages.
namespace Ostra::GameResType {

inline constexpr const char* Res = "Res";
inline constexpr const char* Gold = "Gold";
inline constexpr const char* Elixir = "Elixir";
inline constexpr const char* Cube = "Cube";
inline constexpr const char* Gem = "Gem";
inline constexpr const char* Rmb = "Rmb";
inline constexpr const char* Exp = "Exp";
inline constexpr const char* Exp_City = "Exp_City";
inline constexpr const char* Exp_Vip = "Exp_Vip";
inline constexpr const char* Tok = "Tok";
inline constexpr const char* Equ = "Equ";
inline constexpr const char* Her = "Her";
inline constexpr const char* Fra = "Fra";
inline constexpr const char* Pnt = "Pnt";
inline constexpr const char* Ite = "Ite";
inline constexpr const char* Pst = "Pst";
inline constexpr const char* Spo = "Spo";
inline constexpr const char* Uni = "Uni";
inline constexpr const char* Tit = "Tit";
inline constexpr const char* Arm = "Arm";

}  // namespace Ostra::GameResType
