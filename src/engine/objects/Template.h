#pragma once

#include <memory>
#include <string>

#include "objects/Object.h"
#include "resources/Asset.h"
#include "values/Json.h"

namespace Ostra {

// An object tree as data. A component stands under the name of its class, with its fields:
//
//   { "name": "Gate", "position": [0, 0, 3], "angles": [0, 90, 0], "tag": "Wall", "active": false,
//     "Door": { "enabled": true, "angle": 45, "handle": "Leaf/Handle" },
//     "children": [ { "name": "Leaf", "id": "leaf", "children": [ { "name": "Handle" } ] },
//                   { "template": "City/Lamp", "position": [1, 2, 0] } ] }
//
// "template" begins with a copy of what another file holds: components and children named here change those that it
// has, or come on top; "Leaf/Handle" names one further down. Two components of one class need the longer form
// "components": [ { "type": "Door", "angle": 45 }, ... ].
//
// Rectangles have words for what they mostly need: "anchor" is the corner, edge or middle of the parent that they hang
// on ("UpperRight", "Top", "MiddleCenter", "Fill" ...), "at" the way from there to the same corner of their own, "size"
// their size, or what they have beyond the parent's, and "pivot" the point that stays when they grow: the edge that
// they hang on, else their middle.
//
// Children lie on the layer of their parent unless they name another. References name an object's id in the file, a
// path below the root, or a name that only one object has; ":Door" behind it picks one of several components. One that
// is left out takes the only object of the field's own name below its component.
//
// The file is read once into a prototype: a tree whose callbacks never run, and which may be read and changed.
class Template : public Asset {
public:
  explicit Template(Object& root) : root_(&root) {}
  ~Template() override;

  // Unknown names are left out and bad fields keep their defaults, each logged once. `faults` counts them, for tools.
  static std::shared_ptr<Template> read(const std::string& source, const Json& data, int* faults = nullptr);

  Object& root() const { return *root_; }

private:
  Object* root_;
};

// Beside Component, for screens and the like: a template has to hold something for each reference of the class. ""
// means none.
class NeedsAllReferences {
public:
  virtual ~NeedsAllReferences() = default;
};

inline Ref<Object> instantiate(const Template& original, Ref<Object> parent = {}) {
  return instantiate(original.root(), parent);
}

}  // namespace Ostra
