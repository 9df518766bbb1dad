#pragma once

#include <memory>
#include <string>

#include "objects/Object.h"
#include "resources/Asset.h"
#include "values/Json.h"

namespace Ostra {

// An object tree as data:
//
//   { "name": "Gate", "position": [0, 0, 3], "angles": [0, 90, 0], "layer": "Interface", "tag": "Wall", "active":
//   false,
//     "components": [ { "type": "Door", "enabled": true, "angle": 45, "handle": "Leaf/Handle" } ],
//     "children": [ { "name": "Leaf", "id": "leaf", "children": [ { "name": "Handle" } ] },
//                   { "template": "City/Lamp", "position": [1, 2, 0] } ] }
//
// "template" begins with a copy of what another file holds: components and children named here change those that it
// has, or come on top. The file is read once into a prototype: a tree whose callbacks never run, and which may be read
// and changed. References name an object's id in the file, or a path below the root that is unique; ":Door" behind it
// picks one of several components.
class Template : public Asset {
public:
  explicit Template(Object& root) : root_(&root) {}
  ~Template() override;

  // Unknown classes are left out and bad fields keep their defaults, each logged once. `faults` counts them, for tools.
  static std::shared_ptr<Template> read(const std::string& source, const Json& data, int* faults = nullptr);

  Object& root() const { return *root_; }

private:
  Object* root_;
};

inline Ref<Object> instantiate(const Template& original, Ref<Object> parent = {}) {
  return instantiate(original.root(), parent);
}

}  // namespace Ostra
