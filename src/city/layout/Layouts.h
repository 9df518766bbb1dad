#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "buildings/MapRawData.h"
#include "state/LocalRecords.h"

namespace Ostra {

// The saved layouts of the player's city, by their numbers from 0 on. One of them is in use: the city stands so. The
// server keeps where the buildings of each stand; the device, where its heroes do, and what was changed but not saved.
struct Layouts {
  using Layout = GameData::LocalEditData;
  using Building = MapRawData::Building;
  static constexpr int32_t kNone = -1;

  // What is wrong with a layout, now that the city has changed.
  struct Misfits {
    std::vector<Building> illegalList;             // their place is taken, blocked or outside
    std::vector<Building> lackList;                // they have no place: the layout doesn't know them
    std::vector<GameData::EditBuildData> oldList;  // no longer in the city, or named twice
    std::vector<GameData::EditHeroData> oldHeroList;

    bool NeedsEditing() const { return !illegalList.empty() || !lackList.empty(); }
    bool IsOld() const { return !oldList.empty() || !oldHeroList.empty(); }
  };

  static int32_t InUse();
  static std::optional<Layout> Saved(int32_t index);  // none: there is no such layout yet
  static Layout OfCity();                             // as it stands now
  static std::vector<Building> Movable();             // who takes part: no gate, no trees, nobody before the gate

  static Misfits CheckBuildListCouldUse(const Layout& layout);
  static Layout WithoutOld(Layout layout, const Misfits& misfits);

  // --- What isn't saved of one.
  static Layout& Edited(int32_t index);  // Keep() after a change
  // Whether it has changes that can still be saved. Those of the layout in use are lost with the editor.
  static bool HasChanges(int32_t index);
  static void Keep();
  static void BeginEditing(int32_t index);  // from what is saved, or goes on; without what no longer fits
  static std::optional<ivec2> PlaceIn(const Layout& layout, const BuildingData& building);
  static void Put(int32_t index, const BuildingData& building);  // where it stands now
  static void Remove(int32_t index, const BuildingData& building);

  // --- Saving.
  static void Store(int32_t index, const Layout& layout);  // in place of the saved one, here and at the server
  // The same, and nothing of it is unsaved any more. The city takes it when it is the one in use.
  static void Save(int32_t index, const Layout& layout);
  static void Use(int32_t index);              // the city stands so when it is entered again
  static void SetInUse(const Layout& layout);  // the server knows it already
};

}  // namespace Ostra
