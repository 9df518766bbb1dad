#include "interpreter/NativeClasses.h"

#include <algorithm>

#include "interpreter/ScriptWatchdog.h"
#include "interpreter/WorldMembers.h"
#include "objects/Component.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr int kMostArguments = 16;  // maximum number of arguments of a native method

// The arguments of a call, stored without heap allocation.
class NativeCallArguments {
public:
  ~NativeCallArguments() { std::destroy_n(begin(), count_); }
  template <class Make>
  void add(const Make& make) {
    new (begin() + count_) Value(make());
    ++count_;
  }
  std::span<const Value> all() { return {begin(), count_}; }

private:
  Value* begin() { return reinterpret_cast<Value*>(memory_); }
  alignas(Value) std::byte memory_[kMostArguments * sizeof(Value)];
  size_t count_ = 0;
};

std::string className(lua_State* state, int index) {
  return luaL_getmetafield(state, index, "__name") == LUA_TSTRING ? lua_tostring(state, -1)
                                                                  : luaL_typename(state, index);
}

}  // namespace

std::optional<std::string> NativeClasses::load(lua_State* state, const std::string& name) {
  const ScriptDomain& domain = ScriptDomain::of(state);
  return domain.loader_ ? domain.loader_(name) : std::nullopt;
}

void NativeClasses::open(lua_State* state) {
  const auto makeWeak = [state](const char* mode) {
    lua_newtable(state);
    lua_createtable(state, 0, 1);
    lua_pushstring(state, mode);
    lua_setfield(state, -2, "__mode");
    lua_setmetatable(state, -2);
    return luaL_ref(state, LUA_REGISTRYINDEX);
  };
  handles_ = makeWeak("v");
  callbackHolders_ = makeWeak("k");
  jsonNotes_ = makeWeak("k");

  lua_newtable(state);
  lua_createtable(state, 0, 2);
  lua_pushcfunction(state, guarded<&findClass>);
  lua_setfield(state, -2, "__index");
  lua_pushboolean(state, false);
  lua_setfield(state, -2, "__metatable");
  lua_setmetatable(state, -2);
  lua_setglobal(state, "native");

  lua_register(state, "print", guarded<&print>);
  lua_register(state, "alive", guarded<&isAlive>);
}

NativeClasses::ClientObject& NativeClasses::make(lua_State* state, const Class& of) {
  ClientObject& native = *new (lua_newuserdatauv(state, sizeof(ClientObject), 1)) ClientObject;
  native.of = &of;
  lua_rawgeti(state, LUA_REGISTRYINDEX, of.metatable);
  lua_setmetatable(state, -2);
  return native;
}

NativeClasses::ClientObject* NativeClasses::clientObjectAt(lua_State* state, int index) {
  return lua_type(state, index) == LUA_TUSERDATA ? static_cast<ClientObject*>(lua_touserdata(state, index)) : nullptr;
}

void* NativeClasses::addressOf(const ClientObject& native) {
  if (!native.held.object && !native.owner.reachable())
    throw MissingObject("This {} was destroyed", native.of->type ? native.of->type->name() : "object");
  return native.object;
}

Value NativeClasses::valueOf(const ClientObject& native) {
  if (!native.isNested) return native.held.object ? Value(native.held) : Value(native.owner);
  if (!native.held.object) return native.of->type->toValue(addressOf(native));
  return AnySharedPointer{std::shared_ptr<void>(native.held.object, native.object), &native.of->type->info()};
}

const NativeClasses::Class& NativeClasses::classOf(lua_State* state, const Type* type) {
  std::unique_ptr<Class>& known = classes_[type];
  if (known) return *known;
  auto made = std::make_unique<Class>();
  made->type = type;
  lua_newtable(state);
  if (type) {
    std::unordered_map<std::string_view, Method*> methods;
    addMembers(state, *made, *type, methods);
    if (type->component()) addMembers(state, *made, typeOf<ComponentMembers>(), methods);
    if (type->calling() && type->calling()->add) {
      lua_pushcfunction(state, guarded<&changeListeners<&Type::EventAccessFunctions::add>>);
      lua_setfield(state, -2, "add");
      lua_pushcfunction(state, guarded<&changeListeners<&Type::EventAccessFunctions::remove>>);
      lua_setfield(state, -2, "remove");
    }
  }
  made->members = luaL_ref(state, LUA_REGISTRYINDEX);
  makeMetatable(state, *made);
  known = std::move(made);
  return *known;
}

// Fills the table of members on top of the stack: functions for methods, light userdata for fields.
void NativeClasses::addMembers(
    lua_State* state, Class& to, const Type& from, std::unordered_map<std::string_view, Method*>& known) {
  char* const anywhere = reinterpret_cast<char*>(uintptr_t{4096});
  for (const Type* type = &from; type; type = type->base()) {
    const std::ptrdiff_t offset = static_cast<char*>(from.part(anywhere, *type)) - anywhere;
    for (const Member& member : type->ownMembers()) {
      lua_pushlstring(state, member.name.data(), member.name.size());
      const bool isNew = lua_rawget(state, -2) == LUA_TNIL;
      lua_pop(state, 1);
      if (!member.isMethod()) {
        if (!isNew) continue;
        const Type& fieldType = member.type();
        const bool isEvent = fieldType.calling() && fieldType.calling()->add;
        const bool isNested = isEvent || (!member.classWide && fieldType.hasMemberTable());
        lua_pushlstring(state, member.name.data(), member.name.size());
        lua_pushlightuserdata(state, &to.fields.emplace_back(&member, &fieldType, offset + member.offset, isNested));
        lua_rawset(state, -3);
        continue;
      }
      Method& method =
          to.methods.emplace_back(&to, &member, type, offset, member.arguments + (member.isStatic ? 0 : 1), nullptr);
      if (Method*& last = known[member.name]) {  // members of the class itself come before those of its base classes
        last->next = &method;
        last = &method;
      } else if (isNew) {
        last = &method;
        lua_pushlstring(state, member.name.data(), member.name.size());
        lua_pushlightuserdata(state, &method);
        lua_pushcclosure(state, guarded<&callMethod>, 1);
        lua_rawset(state, -3);
      }
    }
  }
}

void NativeClasses::makeMetatable(lua_State* state, Class& of) {
  lua_newtable(state);
  const auto set = [&](const char* name, int (*function)(lua_State*)) {
    lua_rawgeti(state, LUA_REGISTRYINDEX, of.members);
    lua_pushcclosure(state, function, 1);
    lua_setfield(state, -2, name);
  };
  if (of.fields.empty()) {  // a class without fields uses its table of methods as __index, which is faster
    lua_rawgeti(state, LUA_REGISTRYINDEX, of.members);
    lua_setfield(state, -2, "__index");
  } else {
    set("__index", guarded<&getMember>);
  }
  set("__newindex", guarded<&setMember>);
  set("__eq", guarded<&areEqual>);
  set("__gc", [](lua_State* L) {
    ClientObject* const native = static_cast<ClientObject*>(lua_touserdata(L, 1));
    std::destroy_at(native);
    // The function collect() may still read this memory, so it must contain a valid object.
    std::construct_at(native);
    if (lua_getiuservalue(L, 1, 1) == LUA_TTABLE) restoreFunctions(L);
    return 0;
  });
  if (of.type && of.type->calling()) set("__call", guarded<&callCallback>);
  lua_pushstring(state, of.type ? of.type->name().c_str() : "object of the client");
  lua_setfield(state, -2, "__name");
  lua_pushboolean(state, false);  // scripts can't access the metatable
  lua_setfield(state, -2, "__metatable");
  of.metatable = luaL_ref(state, LUA_REGISTRYINDEX);
}

int NativeClasses::callMethod(lua_State* state) {
  const auto* method = static_cast<const Method*>(lua_touserdata(state, lua_upvalueindex(1)));
  const auto withAsMany = [state](const Method* from) {
    while (from && from->given != lua_gettop(state)) from = from->next;
    return from;
  };
  const Method* wanted = withAsMany(method);
  if (const ClientObject* const self = wanted ? nullptr : clientObjectAt(state, 1); self && self->of == method->of) {
    lua_remove(state, 1);  // scripts can't know which methods are static, so the object may be passed in any case
    wanted = withAsMany(method);
    if (wanted && !wanted->member->isStatic) wanted = nullptr;
  }
  if (!wanted) throw Error("{}.{} takes another number of arguments", method->of->type->name(), method->member->name);
  for (;; wanted = withAsMany(wanted->next)) {
    const bool isLast = !withAsMany(wanted->next);
    bool fits = false;  // false: the method wasn't called
    try {
      return call(state, *wanted, isLast ? nullptr : &fits);
    } catch (const Error&) {
      if (fits || isLast) throw;
    }
  }
}

int NativeClasses::call(lua_State* state, const Method& method, bool* fits) {
  const int given = method.given;
  const std::string_view name = method.member->name;
  const Class& of = *method.of;
  void* self = nullptr;
  int next = 1;
  if (!method.member->isStatic) {
    const ClientObject* native = clientObjectAt(state, next++);
    if (native && native->of == &of)
      self = static_cast<char*>(addressOf(*native)) + method.offset;
    else if (native && native->of->type)
      self = native->of->type->part(addressOf(*native), *method.receiver);
    if (!self) throw Error("{}.{} needs an object: write object:{}(...)", of.type->name(), name, name);
  }
  if (given - next >= kMostArguments) throw Error("{}.{} has too many arguments", of.type->name(), name);

  ScriptDomain& domain = ScriptDomain::of(state);
  NativeClasses& natives = *domain.natives_;
  NativeCallArguments arguments;
  for (const std::type_info* const* wanted = method.member->signature; next <= given; ++next)
    arguments.add([&] { return natives.read(state, next, **++wanted); });
  const ScriptWatchdog::RunningCodeScope runningCode(domain.watchdog_, ScriptWatchdog::RunningCodeScope::Client);
  argumentsFit = fits;
  natives.push(state, method.member->invoke(self, method.member->method, arguments.all()));
  return 1;
}

int NativeClasses::getMember(lua_State* state) {
  lua_pushvalue(state, 2);
  const int kind = lua_rawget(state, lua_upvalueindex(1));
  if (kind == LUA_TFUNCTION) return 1;
  // Null if the script uses the class, as in native.NAME.member, and not an object.
  const ClientObject* native = clientObjectAt(state, 1);
  if (kind == LUA_TNIL) throw Error("{} has no member '{}'", className(state, 1), textAt(state, 2));

  NativeClasses& natives = of(state);
  const Field& field = *static_cast<const Field*>(lua_touserdata(state, -1));
  if (!field.member->classWide && !native) throw Error("'{}' belongs to objects, not to the class", field.member->name);
  void* const place =
      field.member->classWide ? field.member->place() : static_cast<char*>(addressOf(*native)) + field.offset;
  if (field.isNested) {
    ClientObject& part = natives.make(state, natives.classOf(state, field.type));
    part.object = place;
    part.held = field.member->classWide ? AnySharedPointer{{std::shared_ptr<void>(), place}} : native->held;
    if (!field.member->classWide) part.owner = native->owner;
    part.isNested = true;
  } else {
    natives.push(state, field.type->toValue(place));
  }
  return 1;
}

int NativeClasses::setMember(lua_State* state) {
  lua_pushvalue(state, 2);
  const bool isField = lua_rawget(state, lua_upvalueindex(1)) == LUA_TLIGHTUSERDATA;
  const Field* field = isField ? static_cast<const Field*>(lua_touserdata(state, -1)) : nullptr;
  if (!field || field->member->constant)
    throw Error("{} has no field '{}' that can be set", className(state, 1), textAt(state, 2));

  const ClientObject* native = clientObjectAt(state, 1);
  const bool isClassWide = field->member->classWide;
  if (!isClassWide && !native) throw Error("'{}' belongs to objects, not to the class", field->member->name);
  void* const place = isClassWide ? field->member->place() : static_cast<char*>(addressOf(*native)) + field->offset;
  const Value value = of(state).read(state, 3, field->type->info());
  const Type::EventAccessFunctions* const calling = field->type->calling();
  // A function that is assigned to an event becomes its only listener.
  if (calling && calling->set && (!value || functionOf(value))) {
    calling->set(place, value);
  } else if (!isClassWide && native->of->type->component() && !native->isNested) {
    const ScriptWatchdog::RunningCodeScope runningCode(
        ScriptDomain::of(state).watchdog_, ScriptWatchdog::RunningCodeScope::Client);
    dynamic_cast<Component&>(*native->owner.reachable()).set(field->member->name, value);
  } else {
    field->type->fromValue(value, place);
    if (functionOf(value) && !isClassWide && native->held.object && !native->isNested)
      of(state).rememberCallback(state, value);
  }
  return 0;
}

void NativeClasses::rememberCallback(lua_State* state, const Value& function) {
  std::vector<std::weak_ptr<UntypedFunction>>& functions = clientObjectAt(state, 1)->functions;
  std::erase_if(functions, [](const auto& each) { return each.expired(); });
  functions.push_back(function.as<std::shared_ptr<UntypedFunction>>());
  lua_rawgeti(state, LUA_REGISTRYINDEX, callbackHolders_);
  lua_pushvalue(state, 1);
  lua_pushboolean(state, true);
  lua_rawset(state, -3);
}

// Frees all objects that scripts no longer use, even if a client object and its callback refer to each other.
void NativeClasses::collect(lua_State* state) {
  lua_settop(state, 0);
  lua_rawgeti(state, LUA_REGISTRYINDEX, callbackHolders_);
  const auto eachHolder = [state](auto work) {
    for (lua_pushnil(state); lua_next(state, 1); lua_settop(state, 2)) work(*clientObjectAt(state, 2));
  };
  // Callbacks in Lua's registry always count as used. So client objects store their callbacks themselves during the
  // collection.
  eachHolder([&](const ClientObject& record) {
    if (record.held.object.use_count() > 1) return;
    lua_newtable(state);  // maps registry references to functions
    for (const auto& each : record.functions)
      if (const HotObject function = functionOf(Value(each.lock()))) {
        domain_.push(state, function);
        lua_rawseti(state, -2, domain_.referenceOf(function));
      }
    lua_setiuservalue(state, 2, 1);
  });
  // From here on nothing allocates memory, so nothing can fail.
  eachHolder([state](const ClientObject&) {
    if (lua_getiuservalue(state, 2, 1) != LUA_TTABLE) return;
    for (lua_pushnil(state); lua_next(state, -2); lua_pop(state, 1)) {
      lua_pushboolean(state, false);
      lua_rawseti(state, LUA_REGISTRYINDEX, lua_tointeger(state, -3));
    }
  });
  lua_gc(state, LUA_GCCOLLECT);  // destroys the client objects that scripts no longer use
  lua_gc(state, LUA_GCCOLLECT);  // frees the callbacks of the destroyed client objects
  eachHolder([state](const ClientObject&) {
    if (lua_getiuservalue(state, 2, 1) != LUA_TTABLE) return;
    restoreFunctions(state);
    lua_pushnil(state);
    lua_setiuservalue(state, 2, 1);
  });
}

// Puts the callbacks of a client object back into Lua's registry. The table on top of the stack contains the callbacks
// by their index in the registry. Callbacks that were released during the garbage collection are skipped.
void NativeClasses::restoreFunctions(lua_State* state) {
  for (lua_pushnil(state); lua_next(state, -2); lua_pop(state, 1)) {
    const lua_Integer reference = lua_tointeger(state, -2);
    const bool isPlaceholder = lua_rawgeti(state, LUA_REGISTRYINDEX, reference) == LUA_TBOOLEAN;
    lua_pop(state, 1);
    if (!isPlaceholder) continue;
    lua_pushvalue(state, -1);
    lua_rawseti(state, LUA_REGISTRYINDEX, reference);
  }
}

int NativeClasses::callCallback(lua_State* state) {
  const ClientObject& callback = *clientObjectAt(state, 1);
  const int given = lua_gettop(state);
  if (given > kMostArguments) throw Error("A callback has too many arguments");
  NativeCallArguments arguments;
  for (int i = 2; i <= given; ++i) arguments.add([&] { return of(state).read(state, i); });
  const ScriptWatchdog::RunningCodeScope runningCode(
      ScriptDomain::of(state).watchdog_, ScriptWatchdog::RunningCodeScope::Client);
  callback.of->type->calling()->call(addressOf(callback), arguments.all());
  return 0;
}

// Implements event:add(listener) and event:remove(listener).
template <void (*Type::EventAccessFunctions::*Change)(void*, const Value&)>
int NativeClasses::changeListeners(lua_State* state) {
  const ClientObject* event = clientObjectAt(state, 1);
  const Type::EventAccessFunctions* calling = event && event->of->type ? event->of->type->calling() : nullptr;
  if (!calling || !(calling->*Change)) throw Error("Write event:add(listener) or event:remove(listener)");
  (calling->*Change)(addressOf(*event), of(state).read(state, 2));
  return 0;
}

int NativeClasses::areEqual(lua_State* state) {
  const ClientObject *a = clientObjectAt(state, 1), *b = clientObjectAt(state, 2);
  const bool comparable = a && b && a->of == b->of && a->object && b->object;
  const bool equal = comparable && (a->object == b->object || (a->of->type && a->of->type->calling() &&
                                                                  a->of->type->equal(addressOf(*a), addressOf(*b))));
  lua_pushboolean(state, equal);
  return 1;
}

// Implements native.NAME.
int NativeClasses::findClass(lua_State* state) {
  const std::string name = textAt(state, 2);
  const Type* type = Type::named(name);
  if (!type) throw Error("The client has no class native.{}", name);
  lua_newtable(state);
  if (!type->enumMembers().empty()) {
    for (const EnumMember& member : type->enumMembers()) {
      lua_pushlstring(state, member.name.data(), member.name.size());
      lua_pushinteger(state, member.value);
      lua_rawset(state, -3);
    }
  } else {
    const Class& known = of(state).classOf(state, type);
    lua_newtable(state);
    const std::pair<const char*, lua_CFunction> behaviour[] = {
        {"__index", guarded<&getMember>}, {"__newindex", guarded<&setMember>}};
    for (const auto& [event, function] : behaviour) {
      lua_rawgeti(state, LUA_REGISTRYINDEX, known.members);
      lua_pushcclosure(state, function, 1);
      lua_setfield(state, -2, event);
    }
    lua_pushlightuserdata(state, const_cast<Class*>(&known));
    lua_pushcclosure(state, guarded<&makeRecord>, 1);
    lua_setfield(state, -2, "__call");
    lua_pushstring(state, name.c_str());
    lua_setfield(state, -2, "__name");
    lua_pushboolean(state, false);
    lua_setfield(state, -2, "__metatable");
    lua_setmetatable(state, -2);
  }
  lua_pushvalue(state, 2);
  lua_pushvalue(state, -2);
  lua_rawset(state, 1);  // caches the class in the table `native`, so that findClass runs only once for each name
  return 1;
}

// Implements native.NAME{field = value}, which creates a record. Scripts can't create components or singletons.
int NativeClasses::makeRecord(lua_State* state) {
  const Class& known = *static_cast<const Class*>(lua_touserdata(state, lua_upvalueindex(1)));
  const bool isRecord = known.type->copies() && !known.type->component();
  const std::shared_ptr<void> made = isRecord ? known.type->make() : nullptr;
  if (!made) throw Error("Scripts can't create a {}", known.type->name());
  ScriptDomain::charge(kRecordSize);
  ClientObject& native = of(state).make(state, known);
  native.object = made.get();
  native.held = {made, &known.type->info()};
  if (!lua_istable(state, 2)) return 1;
  const int record = lua_gettop(state);
  for (lua_pushnil(state); lua_next(state, 2); lua_pop(state, 1)) {
    lua_pushvalue(state, -2);
    lua_pushvalue(state, -2);
    lua_settable(state, record);
  }
  return 1;
}

int NativeClasses::print(lua_State* state) {
  std::string line;
  for (int i = 1; i <= lua_gettop(state); ++i) {
    if (i > 1) line += ' ';
    line += luaL_tolstring(state, i, nullptr);
    lua_pop(state, 1);
  }
  Log::info("{}", line);
  return 0;
}

int NativeClasses::isAlive(lua_State* state) {
  const ClientObject* native = clientObjectAt(state, 1);
  lua_pushboolean(state, native && (native->held.object || native->owner));
  return 1;
}

}  // namespace Ostra
