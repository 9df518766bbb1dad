#pragma once

#include <string>

#include "state/DefInstance.h"

namespace Ostra {

class ItemBoxScript;
class ListItemBoxScript;

// Shows a reward and its number.
class CSSRewardIcon : public Component {
public:
  static constexpr int32_t DEFAULT_ICON = 100, DEFAULT_TYPE = 45, DEFAULT_SCALE = 1, DEFAULT_FONT = 20;

  Ref<Object> Trans_ItemBox;

  void initRewardIcon(const std::string& codename, int32_t num = 0, float size = 1, int32_t fontSize = DEFAULT_FONT);
  void initRewardIcon(const QDNWDef::DefReq& req, float size = 1, int32_t fontSize = DEFAULT_FONT) {
    initRewardIcon(req.codename, req.num, size, fontSize);
  }

private:
  Ref<ItemBoxScript> curItemBox_;
};

// A hero, soldier or piece of equipment in the book that lists all of them. It is covered while the player doesn't have
// it.
class CSSHeroBookIcon : public Component {
public:
  // Receives the code name of the hero, soldier or equipment that the player has tapped.
  using TapHandler = Callback<std::string>;

  Ref<Object> Rect_Icon, Image_Mask;
  std::string Codename;
  TapHandler HandleFunc;

  void initHeroBookIcon(const std::string& codename, TapHandler handle, bool isMasked);
  void initUnitBookIcon(const std::string& codename, TapHandler handle, bool isMasked);
  void initEquBookIcon(const std::string& codename, TapHandler handle, bool isMasked);
  void OnBtnIconClick() { EventHelper::Do(HandleFunc, Codename); }

private:
  ListItemBoxScript& card(const std::string& codename, TapHandler handle, bool isMasked);
  Ref<ListItemBoxScript> listBox_;
};

}  // namespace Ostra
