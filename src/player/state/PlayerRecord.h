#pragma once

namespace Ostra {

// Registers data about the player. Each registration says what a login clears and what a new day resets:
//
//   const PlayerRecord kDrafts({.clear = [] { drafts() = {}; }, .beginDay = [] { drafts().today = 0; }});
//   const PlayerRecord kItems = PlayerRecord::of<PlayerItemData>();  // by its Clear()
class PlayerRecord {
public:
  struct Changes {
    void (*clear)() = nullptr;
    void (*beginDay)() = nullptr;
  };
  PlayerRecord(Changes changes);
  template <class T>
  static PlayerRecord of() {
    return PlayerRecord({.clear = [] { T::Instance().Clear(); }});
  }

  static void ClearAll();  // call it before another player's data is loaded
  static void BeginDay();
};

template <class... T>
void reset(T&... values) {  // sets the values to their defaults
  ((values = T()), ...);
}

}  // namespace Ostra
