#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "buildings/MapRawData.h"
#include "state/LocalRecords.h"

namespace Ostra {

// The saved layouts of the player's city, numbered from 0. The city uses one of these layouts. The server stores the
// positions of buildings; the device stores the positions of heroes and unsaved changes.
struct Layouts {
  using Layout = GameData::LocalEditData;
  using Building = MapRawData::Building;
  static constexpr int32_t kNone = -1;

  // Differences between a layout and the city.
  struct Problems {
    std::vector<Building> illegalList;  // buildings that can't stand at their position in the layout
    std::vector<Building> lackList;     // buildings of the city that are missing in the layout
    // Entries for buildings that the city no longer has or that don't belong to a layout, and duplicate entries.
    std::vector<GameData::EditBuildData> oldList;
    std::vector<GameData::EditHeroData> oldHeroList;

    bool NeedsEditing() const { return !illegalList.empty() || !lackList.empty(); }
    bool HasOutdatedEntries() const { return !oldList.empty() || !oldHeroList.empty(); }
  };

  static int32_t InUse();
  static std::optional<Layout> Saved(int32_t index);  // none: no layout is saved under this index
  static Layout OfCity();                             // the current positions in the city
  // Returns the buildings that have a position in a layout. The gate, the walls between the terraces and obstacles
  // don't belong to a layout.
  static std::vector<Building> Movable();

  static Problems CheckBuildListCouldUse(const Layout& layout);
  static Layout WithoutOutdated(Layout layout, const Problems& problems);

  // --- Unsaved changes.
  // Returns the layout with its unsaved changes; call StoreUnsavedChanges() after a change.
  static Layout& Edited(int32_t index);
  // Returns whether the layout has unsaved changes. For the layout in use, always returns false, because these changes
  // are lost when the player returns to the list of layouts.
  static bool HasChanges(int32_t index);
  static void StoreUnsavedChanges();  // stores the unsaved changes and the heroes of all layouts on the device
  // Continues with the unsaved changes. If there are none, starts from the saved layout. Removes all entries that don't
  // fit the city any more.
  static void BeginEditing(int32_t index);
  static std::optional<ivec2> PositionIn(const Layout& layout, const BuildingData& building);
  static void Put(int32_t index, const BuildingData& building);  // stores the building's current position
  static void Remove(int32_t index, const BuildingData& building);

  // --- Saving.
  static void Store(int32_t index, const Layout& layout);  // replaces the saved layout on the device and on the server
  // Like Store, but leaves out outdated entries, which the server would refuse, and discards the unsaved changes. If
  // the layout is in use, the city changes.
  static void Save(int32_t index, const Layout& layout);
  static void Use(int32_t index);  // applies this layout; the player sees the change when they enter the city again
  // Replaces the layout in use only on the device, because the server already has it.
  static void SetInUse(const Layout& layout);
};

}  // namespace Ostra
