#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "buildings/MapRawData.h"
#include "state/LocalRecords.h"

namespace Ostra {

// The saved layouts of the player's city, numbered from 0. One of them is in use: it determines the positions in the
// city. The server stores the positions of buildings; the device stores the positions of heroes and unsaved changes.
struct Layouts {
  using Layout = GameData::LocalEditData;
  using Building = MapRawData::Building;
  static constexpr int32_t kNone = -1;

  // Entries of a layout that no longer match the city.
  struct Misfits {
    std::vector<Building> illegalList;             // their position is occupied, blocked or outside the ground
    std::vector<Building> lackList;                // missing in the layout
    std::vector<GameData::EditBuildData> oldList;  // no longer in the city, or listed twice
    std::vector<GameData::EditHeroData> oldHeroList;

    bool NeedsEditing() const { return !illegalList.empty() || !lackList.empty(); }
    bool IsOld() const { return !oldList.empty() || !oldHeroList.empty(); }
  };

  static int32_t InUse();
  static std::optional<Layout> Saved(int32_t index);  // none: not saved yet
  static Layout OfCity();                             // the current positions in the city
  // Buildings that a layout contains; no gate, obstacles or heroes before the gate.
  static std::vector<Building> Movable();

  static Misfits CheckBuildListCouldUse(const Layout& layout);
  static Layout WithoutOld(Layout layout, const Misfits& misfits);

  // --- Unsaved changes.
  static Layout& Edited(int32_t index);  // call Keep() after a change
  // Whether there are unsaved changes that can be kept for later. Changes of the layout in use are lost when the editor
  // closes.
  static bool HasChanges(int32_t index);
  static void Keep();
  // Continues with the unsaved changes, or starts from the saved layout. Removes all that no longer fits.
  static void BeginEditing(int32_t index);
  static std::optional<ivec2> PlaceIn(const Layout& layout, const BuildingData& building);
  static void Put(int32_t index, const BuildingData& building);  // stores the building's current position
  static void Remove(int32_t index, const BuildingData& building);

  // --- Saving.
  static void Store(int32_t index, const Layout& layout);  // replaces the saved layout on the device and the server
  // Like Store, but also discards the unsaved changes. If the layout is in use, the city changes.
  static void Save(int32_t index, const Layout& layout);
  static void Use(int32_t index);              // the city changes when the player enters it again
  static void SetInUse(const Layout& layout);  // only on the device, because the server already knows it
};

}  // namespace Ostra
