#include "FirstTemplate.h"

#include <algorithm>
#include <set>

#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"
#include "ui/AutoLink.h"
#include "ui/AutoRun.h"
#include "ui/BaseWidget.h"

using namespace Ostra;

namespace {

// Who refers to these means one that others use, too: it is left to be filled in.
const std::set<std::string_view> kShared = {"Camera", "Canvas", "ToggleGroup", "ScrollBar", "Light"};

struct Part {
  std::string name;
  vec2 size{0};  // 0: fills what it is in
  std::vector<std::string> classes;
  JsonObject fields;  // of the first class
  std::vector<Part> children;
};

bool isA(const Type& type, const Type& base) {
  for (const Type* each = &type; each; each = each->base())
    if (each == &base) return true;
  return false;
}

// The class that a field refers to, by its name; empty when it refers to none.
std::string referredBy(const Type& field) {
  constexpr std::string_view kRef = "Ref<";
  const std::string& name = field.name();
  return name.starts_with(kRef) ? name.substr(kRef.size(), name.size() - kRef.size() - 1) : "";
}

class Maker {
public:
  Part make(const std::string& name, const Type& widget, vec2 size) {
    Part part{.name = name, .size = size, .classes = {widget.name()}};
    if (needsImage(widget)) part.classes.push_back("Image");
    if (widget.field("text") && part.fields.empty() && isA(widget, typeOf<Graphic>())) part.fields["text"] = name;
    inside_.push_back(&widget);
    for (const Member* field : widget.fields())
      if (!field->classWide) fill(part, widget, *field);
    inside_.pop_back();
    return part;
  }

private:
  // What is touched must be seen: its own look, or a picture beside it.
  static bool needsImage(const Type& type) {
    const Ref<Object> trial = makeObject();
    trial->setActive(false);
    trial->add(*type.component());
    const bool touched = trial->component<PointerDownHandler>() || trial->component<PointerClickHandler>() ||
                         trial->component<DragHandler>();
    const bool needs = touched && !trial->component<Graphic>();
    destroy(trial);
    return needs;
  }

  void fill(Part& part, const Type& widget, const Member& field) {
    const Type& type = field.type();
    const AutoLink* link = autoLinkOf(widget, field.name);
    if (link && std::holds_alternative<NoAutoLinkAttribute>(*link)) return;
    const auto* object = link ? std::get_if<AutoLinkHierarchyObjectAttribute>(link) : nullptr;
    const std::string name =
        object && !object->LinkObjectName.empty() ? object->LinkObjectName : std::string(field.name);

    if (const std::string target = referredBy(type); !target.empty()) {
      if (const std::string path = refer(part, name, target); !path.empty()) part.fields[field.name] = path;
    } else if (type.entries() && !type.entries()->isPointer) {
      const std::string entry = referredBy(type.entries()->type());
      if (entry.empty()) return;
      const int first = object ? object->OrderAllNameStartNum : 1;
      const int last = object && object->OrderAllNameEndNum > first ? object->OrderAllNameEndNum : first + 1;
      JsonArray paths;
      for (int i = first; i <= last; ++i)
        if (const std::string path = refer(part, name + std::to_string(i), entry); !path.empty())
          paths.emplace_back(path);
      if (!paths.empty()) part.fields[field.name] = std::move(paths);
    }
  }

  // Makes sure that there is a child of this name with this class; gives its name. Empty when it is left open.
  std::string refer(Part& part, const std::string& name, std::string target) {
    if (kShared.contains(target)) return "";
    if (target == "Graphic") target = "Image";
    if (target == "Object" || target == "RectTransform")  // the name tells what it is: Image_Back, Text_Title
      if (const Type* named = Type::named(name.substr(0, name.find('_'))); named && isA(*named, typeOf<Graphic>()))
        target = named->name();
    const Type* type = Type::named(target);
    const bool plain = target == "Object" || target == "RectTransform";
    if (!plain && (!type || !type->component() || !type->component()->make)) return "";
    // What moves a thing sits on it.
    if (!plain && isA(*type, typeOf<AutoPlay>())) return add(part, target), ".";
    if (!plain && std::find(inside_.begin(), inside_.end(), type) != inside_.end()) return "";

    const auto known =
        std::find_if(part.children.begin(), part.children.end(), [&](const Part& child) { return child.name == name; });
    if (known == part.children.end())
      part.children.push_back(plain ? Part{.name = name} : make(name, *type, vec2(0)));
    else if (!plain)
      add(*known, target);
    return name;
  }

  static void add(Part& part, const std::string& className) {
    if (std::find(part.classes.begin(), part.classes.end(), className) == part.classes.end())
      part.classes.push_back(className);
  }

  std::vector<const Type*> inside_;
};

JsonArray pair(float x, float y) { return {std::lround(x), std::lround(y)}; }

// Names of fields are paths from the root of the template.
Json fromRoot(const Json& name, const std::string& path) {
  if (const JsonArray* list = name.if_array()) {
    JsonArray paths;
    for (const Json& each : *list) paths.push_back(fromRoot(each, path));
    return paths;
  }
  const std::string text(name.get_string());
  if (text == ".") return Json(path.empty() ? "." : path);
  return Json(path.empty() ? text : path + "/" + text);
}

// Children stand in rows, one size for all.
JsonObject write(const Part& part, const std::string& path, vec2 place, vec2 size) {
  JsonObject rect{{"type", "RectTransform"}};
  if (!path.empty()) rect["anchoredPosition"] = pair(place.x, place.y);
  rect["sizeDelta"] = pair(size.x, size.y);
  JsonArray components{std::move(rect)};
  for (const std::string& name : part.classes) {
    JsonObject component{{"type", name}};
    if (&name == &part.classes.front())
      for (const auto& field : part.fields)
        component[field.key()] = field.key() == "text" ? field.value() : fromRoot(field.value(), path);
    components.push_back(std::move(component));
  }
  JsonObject object{{"name", part.name}, {"layer", "Interface"}, {"components", std::move(components)}};
  if (part.children.empty()) return object;

  const auto count = static_cast<float>(part.children.size());
  const float columns = std::ceil(std::sqrt(count * size.x / std::max(size.y, 1.0f) / 3));
  const float rows = std::ceil(count / std::max(columns, 1.0f));
  const vec2 cell = size / vec2(std::max(columns, 1.0f), rows);
  JsonArray children;
  for (size_t i = 0; i < part.children.size(); ++i) {
    const float column = std::floor(static_cast<float>(i) / rows), row = static_cast<float>(i) - column * rows;
    const vec2 at((column + 0.5f) * cell.x - size.x / 2, size.y / 2 - (row + 0.5f) * cell.y);
    const std::string& name = part.children[i].name;
    children.push_back(write(part.children[i], path.empty() ? name : path + "/" + name, at, cell * 0.9f));
  }
  object["children"] = std::move(children);
  return object;
}

void append(std::string& text, const Json& json, size_t indent) {
  constexpr size_t kWidth = 120;
  std::string line = writeJson(json);
  for (size_t i = 0; i < line.size(); ++i) {  // a space behind commas and colons, but not those in texts
    if (line[i] == '"')
      while (line[++i] != '"') i += line[i] == '\\';
    else if (line[i] == ',' || line[i] == ':')
      line.insert(++i, 1, ' ');
  }
  const size_t column = text.size() - (text.rfind('\n') + 1);
  const bool nested = json.is_object() && json.get_object().contains("components");
  if ((column + line.size() < kWidth && !nested) || !(json.is_object() || json.is_array())) return void(text += line);

  const std::string margin(indent + 2, ' ');
  const auto each = [&](bool first, std::string_view key, const Json& value) {
    text += first ? "\n" + margin : ",\n" + margin;
    if (!key.empty()) text += fmt::format("\"{}\": ", key);
    append(text, value, indent + 2);
  };
  text += json.is_object() ? '{' : '[';
  bool first = true;
  if (const JsonObject* object = json.if_object())
    for (const auto& entry : *object) each(std::exchange(first, false), entry.key(), entry.value());
  else
    for (const Json& entry : json.get_array()) each(std::exchange(first, false), "", entry);
  text += "\n" + std::string(indent, ' ') + (json.is_object() ? '}' : ']');
}

}  // namespace

Json firstTemplate(const Type& widget) {
  if (!widget.component() || !widget.component()->make)
    throw Error("{} is no component that can be made", widget.name());
  const bool isScreen = isA(widget, typeOf<KvLib::BaseWidget>());
  const vec2 size = isScreen ? vec2(1136, 640) : vec2(300, 200);
  const std::string name = widget.name().substr(widget.name().rfind(':') + 1);
  return write(Maker().make(name, widget, size), "", vec2(0), size);
}

std::string templateText(const Json& json) {
  std::string text;
  append(text, json, 0);
  return text + "\n";
}
