#include "objects/Template.h"

#include <unordered_set>

#include "objects/Component.h"
#include "objects/Layers.h"
#include "objects/Objects.h"
#include "world/Log.h"
#include "world/MainThread.h"
#include "world/World.h"

namespace Ostra {

namespace {

class TemplateReading : public Reading {
public:
  using Reading::Reading;

  Object& readObject(const Json& data, Object* parent) {
    if (!data.is_object()) throw Error("{}: an object is described by {{...}}", place());
    Object& object = makeObject(data, parent);
    if (!root_) root_ = &object;

    readOne(data, "name", object.name);
    readOne(data, "tag", object.tag);
    if (const Json* layer = member(data, "layer"); layer && layer->is_string())
      object.layer = layerNamed(layer->get_string());
    else
      readOne(data, "layer", object.layer);
    bool active = object.active();
    readOne(data, "active", active);
    object.setActive(active);
    readPlace(data, "position", object.transform, &Transform::setLocalPosition);
    readPlace(data, "angles", object.transform, &Transform::setLocalAngles);
    readPlace(data, "scale", object.transform, &Transform::setLocalScale);
    std::string id;
    readOne(data, "id", id);
    if (!id.empty() && !ids_.insert(id, &object)) fault(fmt::format("the id '{}' is given twice", id));

    eachOf(data, "components", [&](const Json& component) { readComponent(component, object); });
    eachOf(data, "children", [&](const Json& child) { readObject(child, &object); });
    return object;
  }

  Object* root() const { return root_; }

  void resolveReferences() {
    for (const Reference& reference : references_) {
      std::string why;
      if (const Referable* target = find(reference, why))
        *reference.where = Handle(target);
      else
        faultAt(reference.place, why);
    }
  }

  void refer(Handle& where, std::string_view name, Fits fits) override {
    if (!name.empty()) references_.push_back({&where, std::string(name), fits, place()});
  }

  void fault(std::string_view what) override { faultAt(place(), what); }

  int faults = 0;

private:
  // An empty one, or a copy of what another template holds. Below such a copy, a known name means that very object.
  Object& makeObject(const Json& data, Object* parent) {
    std::shared_ptr<Template> original;
    readOne(data, "template", original);
    Objects& objects = World::current().objects();
    if (original) {
      Object& copy = objects.copyPrototype(original->root(), parent);
      copy.walk([&](const Object& object) { return copied_.insert(&object).second; });
      return copy;
    }
    std::string name;
    readOne(data, "name", name);
    if (!copied_.contains(parent)) return objects.makePrototype(name, parent);
    for (const Ref<Object>& known : parent->children())
      if (known->name == name && changed_.insert(known.get()).second) return *known;
    Object& added = objects.makePrototype(name, parent);
    changed_.insert(&added);
    return added;
  }

  void readPlace(const Json& data, std::string_view key, Transform& transform, void (Transform::*set)(vec3)) {
    if (!member(data, key)) return;
    vec3 value(key == "scale" ? 1 : 0);
    readOne(data, key, value);
    (transform.*set)(value);
  }

  struct Reference {
    Handle* where;
    std::string name;
    Fits fits;
    std::string place;
  };

  void faultAt(const std::string& place, std::string_view what) {
    ++faults;
    Log::errorOnce("{}: {}", place, what);
  }

  template <class T>
  void readOne(const Json& data, std::string_view key, T& to) {
    const Json* value = member(data, key);
    if (!value) return;
    const Step step(*this, key);
    Ops<T>::read(*value, to, *this);
  }

  template <class ReadOne>
  void eachOf(const Json& data, std::string_view key, const ReadOne& readOne) {
    const Json* value = member(data, key);
    if (!value) return;
    const Step step(*this, key);
    const JsonArray* list = value->if_array();
    if (!list) return fault("expected a list");
    for (size_t i = 0; i < list->size(); ++i) {
      const std::string index = fmt::format_int(i).str();
      const Step inner(*this, index);
      readOne((*list)[i]);
    }
  }

  void readComponent(const Json& data, Object& object) {
    const Json* name = member(data, "type");
    if (!name || !name->is_string()) return fault("a component needs a type");
    const Type* type = Type::named(std::string_view(name->get_string()));
    if (!type || !type->component())
      return fault(fmt::format("there is no component '{}'", std::string_view(name->get_string())));
    Component& component = componentFor(object, *type);
    bool enabled = component.enabled();
    readOne(data, "enabled", enabled);
    component.setEnabled(enabled);
    type->readFields(data.get_object(), type->component()->whole(component), *this);
  }

  Component& componentFor(Object& object, const Type& type) {
    if (!copied_.contains(&object)) return *object.add(*type.component());
    for (const Ref<Component>& known : object.components<Component>())
      if (&known->type() == &type && changed_.insert(known.get()).second) return *known;
    const Ref<Component> added = object.add(*type.component());
    changed_.insert(added.get());
    return *added;
  }

  const Referable* find(const Reference& reference, std::string& why) const {
    const size_t colon = reference.name.find(':');
    const std::string path = reference.name.substr(0, colon);
    const std::string typeName = colon == std::string::npos ? "" : reference.name.substr(colon + 1);

    const Object* object = nullptr;
    if (Object* const* known = ids_.find(path)) {
      object = *known;
    } else {
      const int found = countAt(*root_, path, object);
      if (found != 1) {
        why = found == 0 ? fmt::format("there is no object '{}'", path)
                         : fmt::format("there are several objects '{}': give one an id", path);
        return nullptr;
      }
    }
    if (typeName.empty() && reference.fits(*object)) return object;
    for (const Ref<Component>& component : object->components<Component>())
      if ((typeName.empty() || component->type().name() == typeName) && reference.fits(*component))
        return component.get();
    why = fmt::format("'{}' has no component that fits", reference.name);
    return nullptr;
  }

  // How many objects stand at a path below the root; "" and "." are the root itself.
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
  std::unordered_set<const Object*> copied_;      // from other templates: what stands here for them changes them
  std::unordered_set<const Referable*> changed_;  // what an entry stands for already: the next one means another
  std::vector<Reference> references_;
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
  TemplateReading reading(source);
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

const AssetKind kTemplates = AssetKind::of<Template>({".template.json"}, readTemplate);

}  // namespace Ostra
