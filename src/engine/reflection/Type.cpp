#include "reflection/Type.h"

#include <typeindex>

#include "world/Log.h"

namespace Ostra {

namespace {

struct TypeRegistry {
  std::unordered_map<std::string_view, const Type*> byName;
  std::unordered_map<std::type_index, const Type*> byInfo;
  std::vector<const Type*> all;

  static TypeRegistry& get() {
    static TypeRegistry& registry = *new TypeRegistry;
    return registry;
  }
};

}  // namespace

std::string ReadContext::place() const {
  return path_.empty() ? source_ : fmt::format("{}: {}", source_, fmt::join(path_, "."));
}

void ReadContext::fault(std::string_view what) { Log::errorOnce("{}: {}", place(), what); }

void ReadContext::refer(Handle&, std::string_view name, Fits) {
  fault(fmt::format("a reference ('{}') is only allowed in a template", name));
}

template <class Visit>
bool Type::walk(const Visit& visit) const {
  std::ptrdiff_t offset = 0;
  for (const Type* type = this; type; type = type->base()) {
    for (const Member& member : type->members_)
      if (visit(member, offset)) return true;
    offset += type->baseOffset_;
  }
  return false;
}

const Type::FieldIndex& Type::fieldIndex() const {
  std::call_once(fieldIndex_.made, [this] {
    fieldIndex_.isBeingMade = true;
    if (base()) fieldIndex_.fields = base()->fields();
    for (const Member& member : members_)
      if (!member.isMethod()) fieldIndex_.fields.push_back(&member);
    walk([this](const Member& member, std::ptrdiff_t offset) {
      if (member.isMethod()) return false;
      fieldIndex_.byName.emplace(member.name, &member);
      if (!member.classWide && member.type().holdsHandles())
        fieldIndex_.handles.emplace_back(offset + member.offset, &member.type());
      return false;
    });
    fieldIndex_.isBeingMade = false;
  });
  return fieldIndex_;
}

const std::vector<const Member*>& Type::fields() const { return fieldIndex().fields; }

void Type::visitFields(void* object, VisitHandle visit, void* context) const {
  for (const auto& [offset, type] : fieldIndex().handles)
    type->visitHandles(static_cast<char*>(object) + offset, visit, context);
}

const Member* Type::field(std::string_view name) const {
  const auto& known = fieldIndex().byName;
  const auto found = known.find(name);
  return found == known.end() ? nullptr : found->second;
}

const Member* Type::method(std::string_view name, int arguments) const {
  const Member* found = nullptr;
  walk([&](const Member& member, std::ptrdiff_t) {
    return member.isMethod() && member.name == name && (arguments < 0 || member.arguments == arguments) &&
           (found = &member);
  });
  return found;
}

void* Type::find(void* object, const Member& field) const {
  if (field.classWide) return field.place();
  void* place = nullptr;
  walk([&](const Member& member, std::ptrdiff_t offset) {
    if (&member != &field) return false;
    place = static_cast<char*>(object) + offset + field.offset;
    return true;
  });
  if (!place) throw Error("{} has no field '{}'", name_, field.name);
  return place;
}

void* Type::part(void* object, const Type& wanted) const {
  auto* place = static_cast<char*>(object);
  for (const Type* type = this; type; place += type->baseOffset_, type = type->base())
    if (type == &wanted) return place;
  return nullptr;
}

Value Type::get(const void* object, std::string_view name) const {
  const Member* member = field(name);
  return member ? member->type().toValue(find(object, *member)) : Value();
}

Value Type::call(void* object, std::string_view name, std::span<const Value> arguments) const {
  const Member* wanted = nullptr;
  void* receiver = object;
  walk([&](const Member& member, std::ptrdiff_t offset) {
    if (!member.isMethod() || member.name != name || member.arguments != static_cast<int>(arguments.size()))
      return false;
    wanted = &member;
    receiver = static_cast<char*>(object) + offset;
    return true;
  });
  if (!wanted) throw Error("{} has no method '{}' with {} arguments", name_, name, arguments.size());
  return wanted->invoke(receiver, wanted->method, arguments);
}

bool Type::equalFields(const void* a, const void* b) const {
  return std::all_of(fields().begin(), fields().end(),
      [&](const Member* field) { return field->classWide || field->type().equal(find(a, *field), find(b, *field)); });
}

void Type::assignFields(void* to, const void* from) const {
  for (const Member* field : fields())
    if (!field->classWide) field->type().assign(find(to, *field), find(from, *field));
}

void Type::readFields(const JsonObject& from, void* to, ReadContext& reading) const {
  walk([&](const Member& member, std::ptrdiff_t offset) {
    if (member.isMethod() || member.classWide) return false;
    if (const Json* value = from.if_contains(member.name)) {
      const ReadContext::KeyScope step(reading, member.name);
      member.type().read(*value, static_cast<char*>(to) + offset + member.offset, reading);
    }
    return false;
  });
}

void Type::setFields(const Value& from, void* to) const {
  if (from.is<ValueList>() && from.as<ValueList>().empty()) return;  // an empty table in Lua can be a list or a map
  for (const auto& [name, value] : from.as<ValueMap>()) {
    const Member* member = field(name);
    if (!member || member->constant || member->classWide)
      throw Error("{} has no field '{}' that can be set", name_, name);
    member->type().fromValue(value, find(to, *member));
  }
}

const Type* Type::named(std::string_view name) {
  const auto& known = TypeRegistry::get().byName;
  const auto found = known.find(name);
  return found == known.end() ? nullptr : found->second;
}

const std::vector<const Type*>& Type::all() { return TypeRegistry::get().all; }

const Type* Type::of(const std::type_info& info) {
  const auto& known = TypeRegistry::get().byInfo;
  const auto found = known.find(info);
  return found == known.end() ? nullptr : found->second;
}

bool TypeRegistration::registerType(const Type& type) {
  return TypeRegistry::get().byInfo.emplace(type.info(), &type).second;
}

bool TypeRegistration::addName(std::string_view name, const Type& type) {
  return TypeRegistry::get().byName.emplace(name, &type).second;
}

void TypeRegistration::add(Type& type, std::vector<Member> members) {
  type.members_ = std::move(members);
  TypeRegistry::get().all.push_back(&type);
  registerType(type);
  if (!TypeRegistry::get().byName.emplace(type.name_, &type).second)
    throw Error("Two classes have the name '{}'", type.name_);
}

void TypeRegistration::addEnum(Type& type, std::vector<EnumMember> members) {
  add(type, {});
  type.enumMembers_ = std::move(members);
}

void TypeRegistration::setBase(Type& type, Member::TypeGetter base, std::ptrdiff_t offset) {
  type.base_ = base;
  type.baseOffset_ = offset;
}

// Returns the names "angle", "Open" and "Iron" for a text like this, which the compiler generates:
//   "const char *writtenMembers() [members = <&Door::angle, &Gate<int, int>::Open, Metal::Iron>]"
std::vector<std::string_view> namesIn(std::string_view writtenMembers) {
  std::vector<std::string_view> names;
  size_t start = writtenMembers.find("= <") + 3;
  int inside = 0;
  for (size_t i = start; i < writtenMembers.size(); ++i) {
    const char letter = writtenMembers[i];
    if (letter == '<' || letter == '(') ++inside;
    if (inside == 0 && (letter == ',' || letter == '>')) {
      const std::string_view member = writtenMembers.substr(start, i - start);
      names.push_back(member.substr(member.rfind(':') + 1));
      start = i + 1;
      if (letter == '>') break;
    } else if (letter == '>' || letter == ')') {
      --inside;
    }
  }
  return names;
}

void* partOf(const Value& value, const Type& wanted) {
  const AnySharedPointer* const held = value.sharedObject();
  const Type* const type = held && held->object && *held->type != wanted.info() ? Type::of(*held->type) : nullptr;
  return type ? type->part(held->object.get(), wanted) : nullptr;
}

std::optional<double> jsonNumber(const Json& json) {
  if (const double* value = json.if_double()) return *value;
  if (const int64_t* value = json.if_int64()) return static_cast<double>(*value);
  if (const uint64_t* value = json.if_uint64()) return static_cast<double>(*value);
  return std::nullopt;
}

std::optional<double> valueNumber(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Byte: return value.as<uint8_t>();
    case Value::Kind::Int32: return value.as<int32_t>();
    case Value::Kind::Int64: return static_cast<double>(value.as<int64_t>());
    case Value::Kind::Float: return value.as<float>();
    case Value::Kind::Double: return value.as<double>();
    default: return std::nullopt;
  }
}

void TypeConverter<Value>::read(const Json& from, Value& to, ReadContext& reading) {
  if (const bool* value = from.if_bool()) return void(to = *value);
  if (const int64_t* value = from.if_int64()) {
    if (std::in_range<int32_t>(*value)) return void(to = static_cast<int32_t>(*value));
    return void(to = *value);
  }
  if (const double* value = from.if_double()) return void(to = static_cast<float>(*value));
  if (const auto* value = from.if_string()) return void(to = std::string(*value));
  if (from.is_array()) {
    ValueList list;
    TypeConverter<ValueList>::read(from, list, reading);
    return void(to = std::move(list));
  }
  if (from.is_object()) {
    ValueMap map;
    TypeConverter<ValueMap>::read(from, map, reading);
    return void(to = std::move(map));
  }
  to = Value();
}

void TypeConverter<Json>::fromValue(const Value& from, Json& to) {
  to = from.sharedObject() ? from.held<Json>() : TypeConverter<Value>::write(from);
}

Json TypeConverter<Value>::write(const Value& from) {
  switch (from.kind()) {
    case Value::Kind::Bool: return from.as<bool>();
    case Value::Kind::Byte: return from.as<uint8_t>();
    case Value::Kind::Int32: return from.as<int32_t>();
    case Value::Kind::Int64: return from.as<int64_t>();
    case Value::Kind::Float: return TypeConverter<float>::write(from.as<float>());
    case Value::Kind::Double: return from.as<double>();
    case Value::Kind::Text: return Json(from.as<std::string>());
    case Value::Kind::Vector: return TypeConverter<vec3>::write(from.as<vec3>());
    case Value::Kind::List: return TypeConverter<ValueList>::write(from.as<ValueList>());
    case Value::Kind::Map: return TypeConverter<ValueMap>::write(from.as<ValueMap>());
    default: return nullptr;
  }
}

const MemberTable<Curve::Key> kCurveKey =
    Members<&Curve::Key::time, &Curve::Key::value, &Curve::Key::in, &Curve::Key::out>{};
const MemberTable<Curve> kCurve = Members<&Curve::keys>{};

}  // namespace Ostra
