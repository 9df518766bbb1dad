#pragma once

#include <string_view>

namespace Ostra::rules {

// Returns the row of the table Function_unlock that must be open to buy a good; empty: the market always sells it.
constexpr std::string_view functionOfGood(std::string_view good) {
  if (good.starts_with("goods_Mystety_")) return "Build_shenmishangdian";
  if (good.starts_with("goods_Honor_")) return "Build_rongyushangdian";
  return {};
}

}  // namespace Ostra::rules
