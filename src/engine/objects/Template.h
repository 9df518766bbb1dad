#pragma once

#include <memory>
#include <string>

#include "objects/Object.h"
#include "resources/Asset.h"
#include "values/Json.h"

namespace Ostra {

// An object tree as data. Components are listed by their class names, with their fields:
//
//   { "name": "Gate", "position": [0, 0, 3], "angles": [0, 90, 0], "tag": "Wall", "active": false,
//     "Door": { "enabled": true, "angle": 45, "handle": "Leaf/Handle" },
//     "children": [ { "name": "Leaf", "id": "leaf", "children": [ { "name": "Handle" } ] },
//                   { "template": "City/Lamp", "position": [1, 2, 0] } ] }
//
// "template" starts with a copy of another template. If the copy already has a component or child with this name, the
// entry changes it. Otherwise the entry adds a new component or child. A child that has a "template" itself is always
// added. "Leaf/Handle" names an object further down. For two components of the same class, use the longer form
// "components": [ { "type": "Door", "angle": 45 }, ... ].
//
// A rectangle has these keys:
//
//   anchor   place in the parent to which the rectangle is attached: "UpperRight", "Top", "MiddleCenter", "Fill" ...
//   at       offset from this place; for "UpperRight", between the upper right corners of the parent and the rectangle
//   size     size of the rectangle; in a direction in which it is stretched, the difference to the parent's size
//   pivot    the point that stays fixed when the size changes. By default this is the middle of the edge for "Top",
//            "Bottom", "Left" and "Right", else the centre
//
// Children inherit their parent's layer. Copies of other templates keep the layers of those templates.
//
// A reference names an object by its id in the file, by its path below the root, or by a name that only one object has.
// Append ":Door" to select one of several components. A reference `lamp` that the file doesn't set refers to the object
// named "lamp", if exactly one that fits is found in the component's object and below it.
//
// The file is read into a prototype. This is a tree of components that never run; it may be read and changed.
class Template : public Asset {
public:
  explicit Template(Object& root) : root_(&root) {}
  ~Template() override;

  // Reads the data of a template. Skips unknown names, wrong values and references without a target. Logs each of these
  // faults once, and returns their number in `faults`.
  static std::shared_ptr<Template> read(const std::string& source, const Json& data, int* faults = nullptr);

  Object& root() const { return *root_; }

private:
  Object* root_;
};

// An interface for components that need all their references, mainly screens. If a template has no object for a
// reference, that is logged as a fault. Write "" in the template if a reference is meant to be null.
class NeedsAllReferences {
public:
  virtual ~NeedsAllReferences() = default;
};

inline Ref<Object> instantiate(const Template& original, Ref<Object> parent = {}) {
  return instantiate(original.root(), parent);
}

}  // namespace Ostra
