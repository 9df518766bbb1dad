#include <algorithm>
#include <array>
#include <bit>
#include <map>

#include "interpreter/HotProxy.h"
#include "interpreter/NativeClasses.h"
#include "interpreter/WorldMembers.h"
#include "objects/Component.h"

// Conversion of values to and from scripts.
namespace Ostra {

namespace {

constexpr int kDeepest = 64;  // maximum nesting of tables; tables may contain themselves

class LuaFunction final : public UntypedFunction {
public:
  explicit LuaFunction(HotObject function) : function(std::move(function)) {}
  Value call(std::span<const Value> arguments) override {
    return function && function.domain().isOpen() ? function.domain().call(function, arguments) : Value();
  }
  bool equals(const UntypedFunction& other) const override {
    const auto* same = dynamic_cast<const LuaFunction*>(&other);
    return same && same->function == function;
  }
  HotObject function;  // empty after the domain was closed
};

// Vectors, colours and rectangles are tables in scripts: {x = 1, y = 2}.
struct VectorAsLuaTable {
  const std::type_info& type;
  std::vector<const char*> names;
  Value (*make)(const float* numbers);

  template <class T>
  static VectorAsLuaTable of(std::vector<const char*> names) {
    return {typeid(T), std::move(names), [](const float* numbers) {
              std::array<float, sizeof(T) / sizeof(float)> row;
              std::copy_n(numbers, row.size(), row.begin());
              return TypeConverter<T>::toValue(std::bit_cast<T>(row));
            }};
  }
};

const std::vector<VectorAsLuaTable>& vectorTypes() {
  static const std::vector<VectorAsLuaTable> vectorTypes = {
      VectorAsLuaTable::of<vec2>({"x", "y"}),
      VectorAsLuaTable::of<vec3>({"x", "y", "z"}),
      VectorAsLuaTable::of<vec4>({"x", "y", "z", "w"}),
      VectorAsLuaTable::of<Color>({"r", "g", "b", "a"}),
      VectorAsLuaTable::of<Rect>({"x", "y", "width", "height"}),
  };
  return vectorTypes;
}

void pushNumbers(lua_State* state, const VectorAsLuaTable& shape, const float* numbers) {
  lua_createtable(state, 0, static_cast<int>(shape.names.size()));
  for (const char* name : shape.names) {
    lua_pushnumber(state, *numbers++);
    lua_setfield(state, -2, name);
  }
}

std::optional<Value> readNumbers(const ValueMap& map) {
  for (const VectorAsLuaTable& shape : vectorTypes()) {
    if (shape.names.size() != map.size()) continue;
    float numbers[4];
    const bool fits = std::ranges::all_of(shape.names, [&, next = numbers](const char* name) mutable {
      const Value* value = map.find(name);
      const auto number = value ? valueNumber(*value) : std::nullopt;
      if (number) *next++ = static_cast<float>(*number);
      return number.has_value();
    });
    if (fits) return shape.make(numbers);
  }
  return std::nullopt;
}

}  // namespace

std::string NativeClasses::textAt(lua_State* state, int index) {
  size_t length = 0;
  const char* text = luaL_checklstring(state, index, &length);
  return {text, length};
}

void NativeClasses::push(lua_State* state, const Value& value) {
  switch (value.kind()) {
    case Value::Kind::None: return lua_pushnil(state);
    case Value::Kind::Bool: return lua_pushboolean(state, value.as<bool>());
    case Value::Kind::Byte: return lua_pushinteger(state, value.as<uint8_t>());
    case Value::Kind::Int32: return lua_pushinteger(state, value.as<int32_t>());
    case Value::Kind::Int64: return lua_pushinteger(state, value.as<int64_t>());
    case Value::Kind::Float: return lua_pushnumber(state, value.as<float>());
    case Value::Kind::Double: return lua_pushnumber(state, value.as<double>());
    case Value::Kind::Text: {
      const std::string& text = value.as<std::string>();
      lua_pushlstring(state, text.data(), text.size());
      return;
    }
    case Value::Kind::Vector: return pushNumbers(state, vectorTypes()[1], &value.as<vec3>().x);
    case Value::Kind::List: {
      luaL_checkstack(state, 8, nullptr);
      lua_Integer place = 0;
      lua_createtable(state, static_cast<int>(value.as<ValueList>().size()), 0);
      for (const Value& entry : value.as<ValueList>()) {
        push(state, entry);
        lua_rawseti(state, -2, ++place);
      }
      return;
    }
    case Value::Kind::Map:
      luaL_checkstack(state, 8, nullptr);
      lua_newtable(state);
      for (const auto& [key, entry] : value.as<ValueMap>()) {
        lua_pushlstring(state, key.data(), key.size());
        push(state, entry);
        lua_rawset(state, -3);
      }
      return;
    case Value::Kind::Handle: return pushHandle(state, value.as<Handle>());
    case Value::Kind::Object: return pushShared(state, *value.sharedObject());
  }
}

void NativeClasses::pushHandle(lua_State* state, Handle handle) {
  if (!handle) return lua_pushnil(state);
  lua_rawgeti(state, LUA_REGISTRYINDEX, handles_);
  const auto id = static_cast<lua_Integer>(handle.id());
  if (lua_rawgeti(state, -1, id) == LUA_TNIL) {
    lua_pop(state, 1);
    auto* component = dynamic_cast<Component*>(handle.reachable());
    const Type& type = component ? component->type() : typeOf<ObjectMembers>();
    ClientObject& native = make(state, classOf(state, &type));
    native.owner = handle;
    native.object = component ? type.component()->whole(*component) : nullptr;
    lua_pushvalue(state, -1);
    lua_rawseti(state, -3, id);
  }
  lua_remove(state, -2);
}

void NativeClasses::pushShared(lua_State* state, const AnySharedPointer& shared) {
  if (!shared.object) return lua_pushnil(state);
  const std::type_info& info = *shared.type;
  if (info == typeid(HotObject)) return domain_.push(state, *static_cast<const HotObject*>(shared.object.get()));
  if (info == typeid(Json)) return pushJson(state, *static_cast<const Json*>(shared.object.get()));
  if (info == typeid(UntypedFunction))
    if (const auto* own = dynamic_cast<LuaFunction*>(static_cast<UntypedFunction*>(shared.object.get())))
      return domain_.push(state, own->function);
  for (const VectorAsLuaTable& shape : vectorTypes())
    if (info == shape.type) return pushNumbers(state, shape, static_cast<const float*>(shared.object.get()));

  if (const HotObject own = HotProxy::scriptObjectOf(shared)) return domain_.push(state, own);

  ScriptDomain::charge(kRecordSize);
  ClientObject& native = make(state, classOf(state, Type::of(info)));
  native.object = shared.object.get();
  native.held = shared;
}

// Stores a note about a table that was converted from JSON, so that it can be converted back without a loss. Lua tables
// can't contain null, and an empty table may be a list or an object. The note is the length of a list with nulls, or a
// list of the names of an object's null members. For an empty object, this list is empty. The note must be on top of
// the stack, and the table below it.
void NativeClasses::storeJsonNote(lua_State* state) const {
  lua_rawgeti(state, LUA_REGISTRYINDEX, jsonNotes_);
  lua_pushvalue(state, -3);
  lua_rotate(state, -3, -1);
  lua_rawset(state, -3);
  lua_pop(state, 1);
}

// Pushes the note about the JSON from which a table was made: see storeJsonNote. Returns the Lua type of the note;
// LUA_TNIL if the table has no note.
int NativeClasses::pushJsonNote(lua_State* state, int index) const {
  lua_rawgeti(state, LUA_REGISTRYINDEX, jsonNotes_);
  lua_pushvalue(state, index);
  const int kind = lua_rawget(state, -2);
  lua_remove(state, -2);
  return kind;
}

void NativeClasses::pushJson(lua_State* state, const Json& json) {
  luaL_checkstack(state, 8, nullptr);
  const auto isNull = [](const Json& entry) { return entry.is_null(); };
  if (const JsonArray* row = json.if_array()) {
    lua_createtable(state, static_cast<int>(row->size()), 0);
    for (size_t i = 0; i < row->size(); ++i) {
      pushJson(state, (*row)[i]);
      lua_rawseti(state, -2, static_cast<lua_Integer>(i + 1));
    }
    if (std::ranges::none_of(*row, isNull)) return;
    lua_pushinteger(state, static_cast<lua_Integer>(row->size()));
    storeJsonNote(state);
  } else if (const JsonObject* object = json.if_object()) {
    lua_createtable(state, 0, static_cast<int>(object->size()));
    std::vector<std::string_view> nulls;
    for (const auto& entry : *object) {
      if (entry.value().is_null()) nulls.push_back(entry.key());
      lua_pushlstring(state, entry.key().data(), entry.key().size());
      pushJson(state, entry.value());
      lua_rawset(state, -3);
    }
    if (nulls.empty() && !object->empty()) return;
    lua_createtable(state, static_cast<int>(nulls.size()), 0);
    for (size_t i = 0; i < nulls.size(); ++i) {
      lua_pushlstring(state, nulls[i].data(), nulls[i].size());
      lua_rawseti(state, -2, static_cast<lua_Integer>(i + 1));
    }
    storeJsonNote(state);
  } else if (const double* number = json.if_double()) {
    lua_pushnumber(state, *number);
  } else {
    Value value;
    ReadContext reading("JSON");
    TypeConverter<Value>::read(json, value, reading);
    push(state, value);
  }
}

// Reads an argument or field for which the client needs the type `wanted`. If this type is Json, converts a Lua table
// to JSON. If the table was made from JSON, the result is the same JSON, even with nulls: see storeJsonNote.
Value NativeClasses::read(lua_State* state, int index, const std::type_info& wanted) {
  if (wanted != typeid(Json) || lua_type(state, index) != LUA_TTABLE) return read(state, index);
  return std::make_shared<Json>(readJson(state, index));
}

Json NativeClasses::readJson(lua_State* state, int index, int depth) {
  if (lua_type(state, index) != LUA_TTABLE) {
    Json json;
    TypeConverter<Json>::fromValue(read(state, index), json);
    return json;
  }
  if (depth > kDeepest) throw Error("A table has too many levels, or contains itself");
  luaL_checkstack(state, 8, nullptr);
  index = lua_absindex(state, index);
  const int note = pushJsonNote(state, index);
  const int noteAt = lua_gettop(state);
  const lua_Integer noted = note == LUA_TNUMBER ? lua_tointeger(state, noteAt) : 0;
  const lua_Integer length = std::max(noted, static_cast<lua_Integer>(lua_rawlen(state, index)));
  Json json;
  if (length > 0) {
    JsonArray& list = json.emplace_array();
    for (lua_Integer i = 1; i <= length; ++i) {
      ScriptDomain::charge(sizeof(Json));
      lua_rawgeti(state, index, i);
      list.push_back(readJson(state, -1, depth + 1));
      lua_pop(state, 1);
    }
  } else {
    std::map<std::string, Json> entries;  // sorted, because Lua tables have no stable order
    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1)) {
      lua_pushvalue(state, -2);  // copies the key: converting a number to text would change the key itself
      const std::string name = textAt(state, -1);
      lua_pop(state, 1);
      ScriptDomain::charge(sizeof(Json) + name.size());
      entries[name] = readJson(state, -1, depth + 1);
    }
    for (lua_Integer i = 1; note == LUA_TTABLE && lua_rawgeti(state, noteAt, i) != LUA_TNIL; ++i) {
      // This member was null in the original JSON; emplace keeps a value that the script has given it.
      entries.emplace(textAt(state, -1), nullptr);
      lua_pop(state, 1);
    }
    if (entries.empty() && note != LUA_TTABLE)
      json.emplace_array();
    else
      json.emplace_object().insert(entries.begin(), entries.end());
  }
  lua_settop(state, noteAt - 1);
  return json;
}

Value NativeClasses::read(lua_State* state, int index, int depth) {
  switch (lua_type(state, index)) {
    case LUA_TBOOLEAN: return lua_toboolean(state, index) != 0;
    case LUA_TNUMBER: {
      if (!lua_isinteger(state, index)) return lua_tonumber(state, index);
      const lua_Integer number = lua_tointeger(state, index);
      if (std::in_range<int32_t>(number)) return static_cast<int32_t>(number);
      return static_cast<int64_t>(number);
    }
    case LUA_TSTRING: {
      std::string text = textAt(state, index);
      ScriptDomain::charge(text.size());
      return text;
    }
    case LUA_TTABLE: return readTable(state, lua_absindex(state, index), depth);
    case LUA_TUSERDATA: return valueOf(*clientObjectAt(state, index));
    case LUA_TFUNCTION: lua_pushvalue(state, index); return callbackOf(domain_.popReference(state));
    case LUA_TTHREAD: lua_pushvalue(state, index); return std::make_shared<HotObject>(domain_.popReference(state));
    default: return {};
  }
}

NativeClasses::~NativeClasses() {
  for (const auto& each : callbacks_)
    if (const auto callback = each.lock()) static_cast<LuaFunction&>(*callback).function = {};
}

Value NativeClasses::callbackOf(HotObject function) {
  if (callbacks_.size() == callbacks_.capacity()) {
    std::erase_if(callbacks_, [](const auto& each) { return each.expired(); });
    callbacks_.reserve(2 * callbacks_.size() + 1);
  }
  const std::shared_ptr<UntypedFunction> callback = std::make_shared<LuaFunction>(std::move(function));
  callbacks_.push_back(callback);
  return callback;
}

HotObject NativeClasses::functionOf(const Value& value) {
  if (!value.is<std::shared_ptr<UntypedFunction>>()) return {};
  const auto* function = dynamic_cast<LuaFunction*>(value.as<std::shared_ptr<UntypedFunction>>().get());
  return function ? function->function : HotObject();
}

// Objects and classes of scripts are passed on unchanged. Other tables become lists, maps, vectors or similar values:
// see vectorTypes().
Value NativeClasses::readTable(lua_State* state, int index, int depth) {
  if (depth > kDeepest) throw Error("A table has too many levels, or contains itself");
  luaL_checkstack(state, 8, nullptr);
  lua_pushliteral(state, "__name");
  const bool isClass = lua_rawget(state, index) != LUA_TNIL;
  lua_pop(state, 1);
  if (isClass || lua_getmetatable(state, index)) {
    lua_pushvalue(state, index);
    Value object = std::make_shared<HotObject>(domain_.popReference(state));
    if (!isClass) lua_pop(state, 1);
    return object;
  }

  if (const auto length = static_cast<lua_Integer>(lua_rawlen(state, index)); length > 0) {
    ValueList list;
    for (lua_Integer i = 1; i <= length; ++i) {
      // A few tables that contain each other many times can expand to millions of entries.
      ScriptDomain::charge(sizeof(Value));
      lua_rawgeti(state, index, i);
      list.push_back(read(state, -1, depth + 1));
      lua_pop(state, 1);
    }
    return list;
  }
  std::vector<std::pair<std::string, Value>> entries;
  for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1)) {
    lua_pushvalue(state, -2);  // copies the key: converting a number to text would change the key itself
    entries.emplace_back(textAt(state, -1), Value());
    ScriptDomain::charge(sizeof entries.back() + entries.back().first.size());
    lua_pop(state, 1);
    entries.back().second = read(state, -1, depth + 1);
  }
  if (entries.empty()) {
    const bool isObject = pushJsonNote(state, index) == LUA_TTABLE;
    lua_pop(state, 1);
    return isObject ? Value(ValueMap()) : Value(ValueList());
  }
  std::ranges::sort(entries, {}, &std::pair<std::string, Value>::first);  // Lua tables have no stable order
  ValueMap map;
  for (auto& [key, value] : entries) map[key] = std::move(value);
  if (const auto numbers = readNumbers(map)) return *numbers;
  return map;
}

}  // namespace Ostra
