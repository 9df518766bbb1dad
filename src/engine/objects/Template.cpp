#include "objects/Template.h"

#include <algorithm>
#include <unordered_set>

#include "objects/Alignment.h"
#include "objects/Component.h"
#include "objects/Layers.h"
#include "objects/Objects.h"
#include "objects/RectTransform.h"
#include "world/Log.h"
#include "world/MainThread.h"
#include "world/World.h"

namespace Ostra {

namespace {

// The keys of the object itself. All other keys are names of components.
constexpr std::string_view kRectKeys[] = {"anchor", "pivot", "at", "size"};
constexpr std::string_view kOwnKeys[] = {
    "name", "id", "tag", "layer", "active", "position", "angles", "scale", "template", "components", "children"};

bool isIn(std::span<const std::string_view> keys, std::string_view key) {
  return std::ranges::find(keys, key) != keys.end();
}

// Anchors that stretch along an edge or over the whole parent. The other nine anchors have the names of Alignment.
struct AnchorPreset {
  std::string_view name;
  vec2 low, high;
};
constexpr AnchorPreset kStretchAnchors[] = {
    {"Fill", {0, 0}, {1, 1}},
    {"Top", {0, 1}, {1, 1}},
    {"Bottom", {0, 0}, {1, 0}},
    {"Left", {0, 0}, {0, 1}},
    {"Right", {1, 0}, {1, 1}},
};

class TemplateReader : public ReadContext {
public:
  using ReadContext::ReadContext;

  Object& readObject(const Json& data, Object* parent) {
    if (!data.is_object()) throw Error("{}: the template must be an object in braces: {{...}}", place());
    std::string name;
    readOne(data, "name", name);
    parent = parentOf(name, parent);
    Object& object = makeObject(data, name, parent);
    if (!root_) root_ = &object;

    if (!name.empty()) object.name = name;
    readOne(data, "tag", object.tag);
    bool active = object.active();
    readOne(data, "active", active);
    object.setActive(active);
    readPlace(data, "position", object.transform, &Transform::setLocalPosition);
    readPlace(data, "angles", object.transform, &Transform::setLocalAngles);
    readPlace(data, "scale", object.transform, &Transform::setLocalScale);
    readRect(data, object);
    std::string id;
    readOne(data, "id", id);
    if (!id.empty() && !ids_.insert(id, &object)) fault(fmt::format("two objects have the id '{}'", id));

    for (const auto& entry : data.get_object()) {
      const std::string_view key = entry.key();
      if (isIn(kOwnKeys, key) || isIn(kRectKeys, key)) continue;
      const KeyScope step(*this, key);
      readComponent(key, entry.value(), object);
    }
    eachOf(data, "components", [&](const Json& component) {
      const Json* type = member(component, "type");
      if (type && type->is_string())
        readComponent(std::string_view(type->get_string()), component, object);
      else
        fault("a component needs a type");
    });
    readLayer(data, object);
    eachOf(data, "children", [&](const Json& child) { readObject(child, &object); });
    return object;
  }

  Object* root() const { return root_; }

  void resolveReferences() {
    for (const Reference& reference : references_) {
      std::string why;
      if (const Referable* target = find(reference, why))
        *reference.where = Handle(target);
      else if (!why.empty())
        faultAt(reference.place, why);
    }
  }

  void refer(Handle& where, std::string_view name, Fits fits) override {
    if (unsetIn_ && where) return;  // the reference already has a target and needs no default
    if (name.empty())
      where = Handle();
    else
      references_.push_back({&where, std::string(name), fits, place(), unsetIn_});
  }

  void fault(std::string_view what) override { faultAt(place(), what); }

  int faults = 0;

private:
  // Returns the parent for an object with this name. For "Box/Title", this is the existing object Box, and `name`
  // becomes "Title".
  Object* parentOf(std::string& name, Object* parent) {
    for (size_t slash; parent && (slash = name.find('/')) != std::string::npos; name.erase(0, slash + 1)) {
      const Ref<Object> known = parent->child(std::string_view(name).substr(0, slash));
      if (!known) fault(fmt::format("its name refers to the parent '{}', which doesn't exist", name.substr(0, slash)));
      if (known) parent = known.get();
    }
    return parent;
  }

  // Returns a copy of another template, a new empty object, or a child of such a copy that this template changes.
  Object& makeObject(const Json& data, const std::string& name, Object* parent) {
    std::shared_ptr<Template> original;
    readOne(data, "template", original);
    Objects& objects = World::current().objects();
    if (original) {
      Object& copy = objects.copyPrototype(original->root(), parent);
      copy.walk([&](const Object& object) { return copied_.insert(&object).second; });
      return copy;
    }
    if (copied_.contains(parent))
      for (const Ref<Object>& known : parent->children())
        if (known->name == name && changed_.insert(known.get()).second) return *known;
    Object& added = objects.makePrototype(name, parent);
    if (parent) added.layer = parent->layer;
    changed_.insert(&added);
    return added;
  }

  void readLayer(const Json& data, Object& object) {
    if (const Json* layer = member(data, "layer"); layer && layer->is_string())
      object.layer = layerNamed(layer->get_string());
    else if (layer)
      readOne(data, "layer", object.layer);
    else if (&object == root_ && !copied_.contains(&object) && object.component<RectTransform>())
      object.layer = interfaceLayer();
  }

  // Reads "anchor", "pivot", "at" and "size" of a rectangle. Template.h explains them.
  void readRect(const Json& data, Object& object) {
    if (std::ranges::none_of(kRectKeys, [&](std::string_view key) { return member(data, key); })) return;
    RectTransform& rect = RectTransform::of(object);
    const auto hold = [&] { return (rect.anchorMin() + rect.anchorMax()) / 2.0f - rect.pivot(); };
    vec2 size = rect.sizeDelta(), at = rect.anchoredPosition() + hold() * size, pivot = rect.pivot();
    if (const Json* anchor = member(data, "anchor")) {
      const KeyScope step(*this, "anchor");
      const auto [low, high] = anchorsNamed(*anchor);
      rect.setAnchors(low, high);
      size = glm::mix(size, vec2(0), high - low);    // a stretched rectangle has the parent's size by default
      if (low != high) pivot = (low + high) / 2.0f;  // the rectangle grows from the edge to which it is attached
      at = vec2(0);
    }
    readOne(data, "pivot", pivot);
    readOne(data, "at", at);
    readOne(data, "size", size);
    rect.setPivot(pivot);
    rect.setSizeDelta(size);
    rect.setAnchoredPosition(at - hold() * size);
  }

  std::pair<vec2, vec2> anchorsNamed(const Json& name) {
    for (const AnchorPreset& span : kStretchAnchors)
      if (name.is_string() && name.get_string() == span.name) return {span.low, span.high};
    Alignment corner = Alignment::MiddleCenter;
    TypeConverter<Alignment>::read(name, corner, *this);
    const vec2 before = roomBefore(corner);
    return {{before.x, 1 - before.y}, {before.x, 1 - before.y}};
  }

  void readPlace(const Json& data, std::string_view key, Transform& transform, void (Transform::*set)(vec3)) {
    if (!member(data, key)) return;
    vec3 value(key == "scale" ? 1 : 0);
    readOne(data, key, value);
    (transform.*set)(value);
  }

  struct Reference {
    Handle* where;
    std::string name;  // name, id or path of the target object; can end with a component's class, e.g. ":Door"
    Fits fits;
    std::string place;
    // Only set if the template doesn't name the target. The search for the target then starts at this component.
    const Component* unsetIn;
  };

  void faultAt(const std::string& place, std::string_view what) {
    ++faults;
    Log::errorOnce("{}: {}", place, what);
  }

  template <class T>
  void readOne(const Json& data, std::string_view key, T& to) {
    const Json* value = member(data, key);
    if (!value) return;
    const KeyScope step(*this, key);
    TypeConverter<T>::read(*value, to, *this);
  }

  template <class ReadOne>
  void eachOf(const Json& data, std::string_view key, const ReadOne& readOne) {
    const Json* value = member(data, key);
    if (!value) return;
    const KeyScope step(*this, key);
    const JsonArray* list = value->if_array();
    if (!list) return fault("the value must be a list");
    for (size_t i = 0; i < list->size(); ++i) {
      const std::string index = fmt::format_int(i).str();
      const KeyScope inner(*this, index);
      readOne((*list)[i]);
    }
  }

  void readComponent(std::string_view name, const Json& data, Object& object) {
    const Type* type = Type::named(name);
    if (!type || !type->component())
      return fault(fmt::format("'{}' is neither a component nor a property of objects", name));
    if (!data.is_object()) return fault("the value must be an object in braces");
    Component& component = componentFor(object, *type);
    bool enabled = component.enabled();
    readOne(data, "enabled", enabled);
    component.setEnabled(enabled);
    void* const whole = type->component()->whole(component);
    type->readFields(data.get_object(), whole, *this);
    checkNames(data, *type);

    unsetIn_ = &component;
    for (const Member* field : type->fields()) {
      if (field->classWide || !field->type().name().starts_with("Ref<") || member(data, field->name)) continue;
      const KeyScope step(*this, field->name);
      field->type().read(Json(field->name), type->find(whole, *field), *this);
    }
    unsetIn_ = nullptr;
  }

  // Reports misspelt fields. Otherwise they would silently keep their defaults.
  void checkNames(const Json& data, const Type& type) {
    if (const Type::ListFunctions* entries = type.entries(); entries && entries->isPointer)
      return checkNames(data, entries->type());
    if (const JsonArray* list = data.if_array(); list && type.entries())
      for (const Json& entry : *list) checkNames(entry, type.entries()->type());
    if (!data.is_object() || !type.hasMemberTable()) return;
    for (const auto& entry : data.get_object()) {
      const std::string_view name = entry.key();
      const KeyScope step(*this, name);
      const Member* field = type.field(name);
      if (field && !field->isMethod() && !field->classWide)
        checkNames(entry.value(), field->type());
      else if (!type.component() || (name != "type" && name != "enabled"))
        fault(fmt::format("{} has no field of that name", type.name()));
    }
  }

  // Returns the component that an entry of the file describes: an existing component of a copied template, or a new
  // one. An object has only one RectTransform, which "size" may already have created.
  Component& componentFor(Object& object, const Type& type) {
    if (copied_.contains(&object) || &type == &typeOf<RectTransform>())
      for (const Ref<Component>& known : object.components<Component>())
        if (&known->type() == &type && changed_.insert(known.get()).second) return *known;
    const Ref<Component> added = object.add(*type.component());
    changed_.insert(added.get());
    return *added;
  }

  static const Referable* fitting(const Object& object, const Reference& reference, std::string_view typeName = {}) {
    if (typeName.empty() && reference.fits(object)) return &object;
    for (const Ref<Component>& component : object.components<Component>())
      if ((typeName.empty() || component->type().name() == typeName) && reference.fits(*component))
        return component.get();
    return nullptr;
  }

  const Referable* find(const Reference& reference, std::string& why) const {
    if (reference.unsetIn) return findOwnName(reference, why);
    const size_t colon = reference.name.find(':');
    const std::string path = reference.name.substr(0, colon);
    const std::string typeName = colon == std::string::npos ? "" : reference.name.substr(colon + 1);

    const Object* object = nullptr;
    if (Object* const* known = ids_.find(path)) {
      object = *known;
    } else {
      int found = countAt(*root_, path, object);
      if (found == 0 && path.find('/') == std::string::npos) found = countNamed(*root_, path, object);
      if (found != 1) {
        why = found == 0 ? fmt::format("there is no object '{}'", path)
                         : fmt::format("there are several objects '{}': give one an id, or name its path", path);
        return nullptr;
      }
    }
    if (const Referable* target = fitting(*object, reference, typeName)) return target;
    why = fmt::format("'{}' has no component that fits", reference.name);
    return nullptr;
  }

  // For a field that the template doesn't set, searches for an object that has the field's name and fits the field.
  // Returns null if there is no such object or several.
  static const Referable* findOwnName(const Reference& reference, std::string& why) {
    const Referable* found = nullptr;
    int count = 0;
    reference.unsetIn->object().walk([&](const Object& object) {
      const Referable* target = object.name == reference.name ? fitting(object, reference) : nullptr;
      if (target) found = target, ++count;
      return true;
    });
    if (count == 1) return found;
    if (count > 1)
      why = fmt::format("it isn't set, and there are several objects '{}': name the path of one", reference.name);
    else if (dynamic_cast<const NeedsAllReferences*>(reference.unsetIn))
      why = fmt::format("it isn't set, and there is no object '{}' that fits", reference.name);
    return nullptr;
  }

  static int countNamed(const Object& from, std::string_view name, const Object*& found) {
    int count = 0;
    from.walk([&](const Object& object) {
      if (object.name == name) found = &object, ++count;
      return true;
    });
    return count;
  }

  // Returns the number of objects at a path below the root. "" and "." are the root itself.
  static int countAt(const Object& from, std::string_view path, const Object*& found) {
    if (path.empty() || path == ".") return found = &from, 1;
    const size_t slash = path.find('/');
    int count = 0;
    for (const Ref<Object>& child : from.children()) {
      if (child->name != path.substr(0, slash)) continue;
      count +=
          slash == std::string_view::npos ? (found = child.get(), 1) : countAt(*child, path.substr(slash + 1), found);
    }
    return count;
  }

  Object* root_ = nullptr;
  OrderedMap<std::string, Object*> ids_;
  // Objects that were copied from other templates. This template may change them.
  std::unordered_set<const Object*> copied_;
  // Objects and components that this template has already added or changed. A second entry with the same name must not
  // change them again.
  std::unordered_set<const Referable*> changed_;
  std::vector<Reference> references_;
  // The component for which unset references are being collected. Null at other times.
  const Component* unsetIn_ = nullptr;
};

std::shared_ptr<Asset> readTemplate(const std::string& path, const std::string& bytes) {
  return Template::read(path, parseJson(bytes, path));
}

}  // namespace

Template::~Template() {
  if (World::exists()) World::current().objects().freePrototype(*root_);
}

std::shared_ptr<Template> Template::read(const std::string& source, const Json& data, int* faults) {
  checkMainThread();
  TemplateReader reading(source);
  std::shared_ptr<Template> made;
  try {
    made = std::make_shared<Template>(reading.readObject(data, nullptr));
  } catch (...) {
    if (reading.root()) World::current().objects().freePrototype(*reading.root());
    throw;
  }
  made->name = source;
  reading.resolveReferences();
  if (faults) *faults = reading.faults;
  return made;
}

const AssetKindInfo kTemplates = AssetKindInfo::of<Template>({".template.json"}, readTemplate);

}  // namespace Ostra
