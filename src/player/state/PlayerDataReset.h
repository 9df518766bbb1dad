#pragma once

namespace Ostra {

// Registers data about the player. Each registration says what a login clears and what a new day resets:
//
//   const PlayerDataReset kDrafts({.clear = [] { drafts() = {}; }, .beginDay = [] { drafts().today = 0; }});
//   const PlayerDataReset kItems = PlayerDataReset::of<PlayerItemData>();  // .clear calls its Clear()
class PlayerDataReset {
public:
  struct Actions {
    void (*clear)() = nullptr;
    void (*beginDay)() = nullptr;
  };
  PlayerDataReset(Actions changes);
  template <class T>
  static PlayerDataReset of() {
    return PlayerDataReset({.clear = [] { T::Instance().Clear(); }});
  }

  static void ClearAll();  // call it before another player's data is loaded
  static void BeginDay();
};

template <class... T>
void reset(T&... values) {  // sets the values to their defaults
  ((values = T()), ...);
}

}  // namespace Ostra
