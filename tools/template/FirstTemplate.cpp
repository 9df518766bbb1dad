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

// Objects of these classes are shared by several widgets. References to them are left empty.
const std::set<std::string_view> kShared = {"Camera", "Canvas", "ToggleGroup", "Light"};

// The widget template that objects of a class use, and their size.
struct WidgetTemplateMapping {
  std::string_view type, original;
  vec2 size;
};
constexpr WidgetTemplateMapping kWidgetTemplateMappings[] = {
    {"GameButton", "Widgets/Button", {180, 48}},
    {"Text", "Widgets/Label", {220, 28}},
    {"InputField", "Widgets/InputField", {340, 48}},
    {"Toggle", "Widgets/Toggle", {200, 36}},
    {"Slider", "Widgets/Slider", {300, 32}},
    {"ListView", "Widgets/List", {340, 360}},
    {"ScrollViewLoop", "Widgets/List", {340, 360}},
    {"ScrollView", "Widgets/List", {340, 360}},
    {"KvUI::TabControl", "Widgets/Tabs", {600, 40}},
};
constexpr vec2 kWindow(760, 540), kPicture(64, 64), kMargin(24, 16);
constexpr float kBelowTitle = 68, kGap = 8, kLabelWidth = 110;

struct TemplateDraftObject {
  std::string name;
  // Null: the object has only the components in `classes`, and no widget template.
  const WidgetTemplateMapping* defaults = nullptr;
  vec2 size{0}, at{0};  // at: distance of the upper left corner from that of the parent, to the right and down
  std::vector<std::string> classes;
  JsonObject fields;  // fields of the first component in `classes`
  std::vector<TemplateDraftObject> children;
};

bool isA(const Type& type, const Type& base) {
  for (const Type* each = &type; each; each = each->base())
    if (each == &base) return true;
  return false;
}

// Returns the class that a field refers to; empty: the field is no reference.
std::string referredBy(const Type& field) {
  constexpr std::string_view kRef = "Ref<";
  const std::string& name = field.name();
  return name.starts_with(kRef) ? name.substr(kRef.size(), name.size() - kRef.size() - 1) : "";
}

int countNamed(const TemplateDraftObject& part, std::string_view name) {
  int count = part.name == name;
  for (const TemplateDraftObject& child : part.children) count += countNamed(child, name);
  return count;
}

class TemplateDraftMaker {
public:
  // `known` has the names that the base template already defines.
  TemplateDraftObject make(const std::string& name, const Type& widget, const std::set<std::string>& known = {}) {
    TemplateDraftObject part{.name = name, .classes = {widget.name()}};
    if (needsImage(widget)) part.classes.push_back("Image");
    if (widget.field("text") && isA(widget, typeOf<Graphic>())) part.fields["text"] = name;
    inside_.push_back(&widget);
    for (const Member* field : widget.fields())
      if (!field->classWide && !known.contains(std::string(field->name))) fill(part, widget, *field);
    inside_.pop_back();
    return part;
  }

private:
  // Returns true if the widget handles touches, but has no graphic. Such a widget needs an image, because objects
  // without a graphic can't be touched.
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

  void fill(TemplateDraftObject& part, const Type& widget, const Member& field) {
    const Type& type = field.type();
    const AutoLink* link = autoLinkOf(widget, field.name);
    if (link && std::holds_alternative<NoAutoLinkAttribute>(*link)) return;
    const auto* object = link ? std::get_if<AutoLinkHierarchyObjectAttribute>(link) : nullptr;
    const std::string name =
        object && !object->LinkObjectName.empty() ? object->LinkObjectName : std::string(field.name);

    if (const std::string target = referredBy(type); !target.empty()) {
      const std::string path = refer(part, name, target);
      if (path != field.name || countNamed(part, name) != 1) part.fields[field.name] = path;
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

  // Returns the path from `part` to the object that a field of the widget needs, such as "Button_Close". Adds this
  // object or its component if it is missing. If the field must stay empty, returns an empty text.
  std::string refer(TemplateDraftObject& part, const std::string& name, std::string target) {
    if (kShared.contains(target)) return "";
    if (target == "Graphic") target = "Image";
    // If the field doesn't need a certain class, the object's name can select a graphic: "Image_Back" becomes an Image.
    if (target == "Object" || target == "RectTransform")
      if (const Type* named = Type::named(name.substr(0, name.find('_'))); named && isA(*named, typeOf<Graphic>()))
        target = named->name();
    const Type* type = Type::named(target);
    const bool plain = target == "Object" || target == "RectTransform";
    if (!plain && (!type || !type->component() || !type->component()->make)) return "";
    // Animations are on the object that they animate.
    if (!plain && isA(*type, typeOf<AutoPlay>())) return add(part, target), ".";
    if (!plain && std::find(inside_.begin(), inside_.end(), type) != inside_.end()) return "";

    const auto known = std::find_if(part.children.begin(), part.children.end(),
        [&](const TemplateDraftObject& child) { return child.name == name; });
    if (known != part.children.end()) {
      if (!plain) add(*known, target);
    } else if (const auto* defaults = std::ranges::find(kWidgetTemplateMappings, target, &WidgetTemplateMapping::type);
        defaults != std::end(kWidgetTemplateMappings)) {
      part.children.push_back({.name = name, .defaults = defaults, .size = defaults->size});
    } else {
      part.children.push_back(plain ? TemplateDraftObject{.name = name} : make(name, *type));
    }
    return name;
  }

  static void add(TemplateDraftObject& part, const std::string& className) {
    if (std::find(part.classes.begin(), part.classes.end(), className) == part.classes.end())
      part.classes.push_back(className);
  }

  std::vector<const Type*> inside_;
};

bool isNamedLike(const TemplateDraftObject& part, std::string_view original) {
  return part.defaults && part.defaults->original == original;
}

// Places tabs at the top, buttons in a row at the bottom, a list on the right, and the other parts in columns on the
// left. Returns the size that the columns need.
vec2 layOut(std::vector<TemplateDraftObject>& parts, vec2 from, vec2 room) {
  const auto row = [&](std::string_view original, float y) {
    float x = from.x;
    for (TemplateDraftObject& part : parts)
      if (isNamedLike(part, original)) part.at = {std::exchange(x, x + part.size.x + kGap), y};
    return x > from.x;
  };
  vec2 at = from, taken(0);
  if (row("Widgets/Tabs", from.y)) at.y += 40 + kGap;
  const float top = at.y, bottom = from.y + room.y - (row("Widgets/Button", from.y + room.y - 48) ? 48 + kGap : 0);
  float width = 0;
  for (TemplateDraftObject& part : parts) {
    if (isNamedLike(part, "Widgets/Tabs") || isNamedLike(part, "Widgets/Button")) continue;
    if (isNamedLike(part, "Widgets/List")) {
      part.size.y = bottom - top;
      part.at = {from.x + room.x - part.size.x, top};
      continue;
    }
    if (!part.defaults && !part.children.empty()) part.size = layOut(part.children, vec2(kGap), {300, 120}) + 2 * kGap;
    if (!part.defaults && part.children.empty()) part.size = kPicture;
    if (at.y + part.size.y > bottom && at.y > top) at = {at.x + std::exchange(width, 0) + 2 * kGap, top};
    const float beside = isNamedLike(part, "Widgets/Label") ? kLabelWidth : 0;
    part.at = at + vec2(beside, 0);
    at.y += part.size.y + kGap;
    width = std::max(width, beside + part.size.x);
    taken = glm::max(taken, part.at + part.size - from);
  }
  return taken;
}

JsonArray pair(vec2 numbers) { return {std::lround(numbers.x), std::lround(numbers.y)}; }

// Puts `path` in front of the name of an object. The result is the path from the root of the template. `name` can also
// be a list of names.
Json fromRoot(const Json& name, const std::string& path) {
  if (const JsonArray* list = name.if_array()) {
    JsonArray paths;
    for (const Json& each : *list) paths.push_back(fromRoot(each, path));
    return paths;
  }
  const std::string text(name.get_string());
  if (text.empty()) return name;
  if (text == ".") return Json(path.empty() ? "." : path);
  return Json(path.empty() ? text : path + "/" + text);
}

void writePlace(JsonObject& object, vec2 at, vec2 size) {
  object["anchor"] = "UpperLeft";
  object["at"] = pair({at.x, -at.y});
  object["size"] = pair(size);
}

void writeComponents(JsonObject& object, const TemplateDraftObject& part, const std::string& path) {
  for (const std::string& name : part.classes) {
    JsonObject component;
    if (&name == &part.classes.front())
      for (const auto& field : part.fields)
        component[field.key()] = field.key() == "text" ? field.value() : fromRoot(field.value(), path);
    object[name] = std::move(component);
  }
}

// Returns the name without its prefix: "Power" for Text_Power.
std::string wordsOf(const std::string& name) { return name.substr(name.find('_') + 1); }

JsonArray writeAll(const std::vector<TemplateDraftObject>& parts, const std::string& path, const std::string& before) {
  JsonArray objects;
  for (const TemplateDraftObject& part : parts) {
    JsonObject object;
    if (isNamedLike(part, "Widgets/Label")) {
      JsonObject label{{"template", "Widgets/Label"}, {"name", before + "Label"}};
      writePlace(label, part.at - vec2(kLabelWidth, 0), {kLabelWidth - kGap, part.size.y});
      label["Text"] = JsonObject{{"text", wordsOf(part.name)}, {"color", JsonArray{0.72, 0.74, 0.76}}};
      objects.push_back(std::move(label));
    }
    if (part.defaults) object["template"] = part.defaults->original;
    object["name"] = before + part.name;
    writePlace(object, part.at, part.size);
    if (part.defaults && part.defaults->type == "Text") object["Text"] = JsonObject{{"text", wordsOf(part.name)}};
    writeComponents(object, part, path + part.name);
    if (isNamedLike(part, "Widgets/Button") || isNamedLike(part, "Widgets/Toggle"))
      object["children"] = JsonArray{JsonObject{{"name", "Text"}, {"Text", JsonObject{{"text", wordsOf(part.name)}}}}};
    else if (!part.children.empty())
      object["children"] = writeAll(part.children, path + part.name + "/", "");
    objects.push_back(std::move(object));
  }
  return objects;
}

// Appends `json` to `text` and breaks long lines. The member "children" always begins on a new line.
void append(std::string& text, const Json& json, size_t indent) {
  constexpr size_t kWidth = 119;
  const auto column = [&] { return text.size() - (text.rfind('\n') + 1); };
  const auto lineOf = [](const Json& value) {
    std::string line = writeJson(value);
    for (size_t i = 0; i < line.size(); ++i) {  // adds a space behind commas and colons, except in texts
      if (line[i] == '"')
        while (line[++i] != '"') i += line[i] == '\\';
      else if (line[i] == ',' || line[i] == ':')
        line.insert(++i, 1, ' ');
    }
    return line;
  };
  const bool hasChildren = json.is_object() && json.get_object().contains("children");
  if (const std::string line = lineOf(json); column() + line.size() < kWidth && !hasChildren) return void(text += line);

  const std::string margin = "\n" + std::string(indent + 2, ' ');
  if (const JsonArray* list = json.if_array()) {
    text += '[';
    for (size_t i = 0; i < list->size(); ++i) {
      text += (i ? "," : "") + margin;
      append(text, (*list)[i], indent + 2);
    }
    text += "\n" + std::string(indent, ' ') + "]";
  } else if (const JsonObject* object = json.if_object()) {
    text += "{" + margin;
    bool isFirst = true, wasLong = false;
    for (const auto& entry : *object) {
      const std::string key = fmt::format("\"{}\": ", std::string_view(entry.key()));
      const std::string line = key + lineOf(entry.value());
      const bool isLong = entry.key() == "children" || indent + 4 + line.size() > kWidth;
      if (!std::exchange(isFirst, false))
        text += wasLong || isLong || column() + 2 + line.size() >= kWidth ? "," + margin : ", ";
      if (isLong)
        append(text += key, entry.value(), indent + 2);
      else
        text += line;
      wasLong = isLong;
    }
    text += "\n" + std::string(indent, ' ') + "}";
  } else {
    text += lineOf(json);
  }
}

}  // namespace

Json firstTemplate(const Type& widget) {
  if (!widget.component() || !widget.component()->make)
    throw Error("{} isn't a component that can be created", widget.name());
  const std::string name = widget.name().substr(widget.name().rfind(':') + 1);
  const bool isScreen = isA(widget, typeOf<KvLib::BaseWidget>());
  JsonObject object;
  if (isScreen) object["template"] = "Widgets/Window";
  object["name"] = name;

  TemplateDraftObject part = TemplateDraftMaker().make(
      name, widget, isScreen ? std::set<std::string>{"Text_Title", "Button_Close"} : std::set<std::string>());
  const vec2 from = isScreen ? vec2(kMargin.x, kBelowTitle) : vec2(kGap);
  const vec2 room = isScreen ? kWindow - from - kMargin : vec2(400, 300);
  const vec2 taken = layOut(part.children, from, room);
  if (!isScreen) object["size"] = pair(part.children.empty() ? vec2(100) : taken + 2 * kGap);
  const std::string inside = isScreen ? "Box/" : "";
  // In a screen, all children are inside the object Box, so the paths of the fields begin with it.
  for (auto& field : part.fields)
    if (isScreen && field.value() != "." && field.value() != "") field.value() = fromRoot(field.value(), "Box");
  writeComponents(object, part, "");
  if (JsonArray children = writeAll(part.children, inside, inside); !children.empty())
    object["children"] = std::move(children);
  return object;
}

std::string templateText(const Json& json) {
  std::string text;
  append(text, json, 0);
  return text + "\n";
}
