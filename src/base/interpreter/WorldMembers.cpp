#include "interpreter/WorldMembers.h"

#include "interpreter/HotRoutine.h"
#include "interpreter/ScriptDomain.h"
#include "objects/Component.h"

namespace Ostra {

namespace {

const ComponentClass& classNamed(const std::string& name) {
  const Type* type = Type::named(name);
  if (!type || !type->component()) throw Error("There is no component '{}'", name);
  return *type->component();
}

Ref<Component> componentNamed(Ref<Object> object, std::string name) {
  const Type& wanted = classNamed(name).type();
  for (const Ref<Component>& component : object->components<Component>())
    for (const Type* each = &component->type(); each; each = each->base())
      if (each == &wanted) return component;
  return {};
}

// Copies an object for a script. Its memory is counted, because a script could copy an object into itself again and
// again.
Ref<Object> copyOf(Ref<Object> object, Ref<Object> parent) {
  constexpr size_t kObjectSize = 2048;  // approximate size of an object with its components, in bytes
  size_t count = 0;
  object->walk([&](const Object&) { return ++count > 0; });
  ScriptDomain::charge(count * kObjectSize);
  return instantiate(*object, parent);
}

}  // namespace

const MemberTable<ObjectMembers> kObjectMembers = {
    {"name", +[](Ref<Object> object) { return object->name; }},
    {"path", +[](Ref<Object> object) { return object->path(); }},
    {"parent", +[](Ref<Object> object) { return object->parent(); }},
    {"children", +[](Ref<Object> object) { return object->children(); }},
    {"child", +[](Ref<Object> object, std::string path) { return object->child(path); }},
    {"active", +[](Ref<Object> object) { return object->active(); }},
    {"setActive", +[](Ref<Object> object, bool active) { object->setActive(active); }},
    {"position", +[](Ref<Object> object) { return object->transform.localPosition(); }},
    {"setPosition", +[](Ref<Object> object, vec3 place) { object->transform.setLocalPosition(place); }},
    {"component", &componentNamed},
    {"add", +[](Ref<Object> object, std::string name) { return object->add(classNamed(name)); }},
    {"copy", &copyOf},
    {"destroy", +[](Ref<Object> object) { destroy(object); }},
};

const MemberTable<ComponentMembers> kComponentMembers = {
    {"object", +[](Ref<Component> component) { return Ref<Object>(component->object()); }},
    {"running", +[](Ref<Component> component) { return component->running(); }},
    {"start",  // runs a function or coroutine over several frames: see HotRoutine.h
        +[](Ref<Component> component, Value routine) { component->start(runHotRoutine(std::move(routine))); }},
    {"setEnabled", +[](Ref<Component> component, bool enabled) { component->setEnabled(enabled); }},
};

}  // namespace Ostra
