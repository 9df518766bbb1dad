#pragma once

namespace Ostra {

// Something that the client keeps of the player. What a login clears of it, and what a new day sets back, is said where
// it is written:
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

  static void ClearAll();  // before another player's things are read: nothing of the one before stays
  static void BeginDay();
};

template <class... T>
void reset(T&... values) {  // to what they are in the beginning
  ((values = T()), ...);
}

}  // namespace Ostra
