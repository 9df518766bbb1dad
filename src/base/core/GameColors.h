#pragma once

#include <string>

#include "values/Geometry.h"
#include "world/Global.h"

// The colours of texts.
namespace Ostra::GameUtility {

// Scripts can read and change these colours as fields of GameRules. In C++, read them as *ColorRed.
inline const Global<Color> NormalColor{Color{0.29f, 0.23f, 0.22f}};
inline const Global<Color> ColorWhite{Color{1, 1, 1}};
inline const Global<Color> ColorGreen{Color{130 / 255.0f, 203 / 255.0f, 133 / 255.0f}};
inline const Global<Color> ColorRed{Color{254 / 255.0f, 97 / 255.0f, 97 / 255.0f}};
inline const Global<std::string> ColorRedStr{std::string("#FE6161")};
inline const Global<std::string> ColorGreenStr{std::string("#82CB85")};

inline constexpr Color ColorGreenLight{135 / 255.0f, 255 / 255.0f, 126 / 255.0f};
inline constexpr Color ColorBlue{0.243f, 0.609f, 0.839f};
inline constexpr Color ColorPurple{0.773f, 0.533f, 0.937f};
inline constexpr Color ColorOrange{0.941f, 0.514f, 0.243f};
inline constexpr const char* ColorGreenLightStr = "#87FF7E";
inline constexpr const char* ColorWhiteStr = "#FFFFFF";
inline constexpr const char* ColorNormalStr = "#474747";

}  // namespace Ostra::GameUtility
