#include "interpreter/Domain.h"

#include <algorithm>
#include <lua.hpp>

#include "interpreter/Environment.h"
#include "interpreter/NativeClasses.h"
#include "world/Global.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

constexpr int kStepsBetweenChecks = 10'000;
constexpr int kMostBases = 100;
constexpr int kHandler = 1;  // describeError lies at the bottom of the main stack: calls from outside save pushing it

// Objects of a script may hold callbacks that hold the script: closing all at the end of the world frees such rings.
struct OpenDomains {
  std::vector<std::weak_ptr<Domain>> all;
  ~OpenDomains() {
    for (const auto& each : all)
      if (const auto domain = each.lock()) domain->close();
  }
};

std::string textAt(lua_State* state, int index) {
  size_t length = 0;
  const char* text = luaL_tolstring(state, index, &length);
  std::string copy(text, length);
  lua_pop(state, 1);
  return copy;
}

// Adds the calls that led to the error, while they are still there.
int describeError(lua_State* state) {
  luaL_traceback(state, state, luaL_tolstring(state, 1, nullptr), 1);
  return 1;
}

// Errors outside a protected call: only memory can run out there.
int throwUnprotected(lua_State* state) {
  const std::string message = textAt(state, -1);
  lua_settop(state, 0);
  lua_pushcfunction(state, &describeError);
  throw ScriptError("Calling a script: {}", message);
}

int requireText(lua_State* state);

}  // namespace

// One call from outside: the stack is as before at its end, whatever happens.
struct Domain::Entry {
  explicit Entry(Domain& d) : domain(d), state(d.running_) {
    checkMainThread();
    if (!state) throw Error("A script's object is used after the end of the script");
    if (d.hasWaiting_) d.releaseWaiting();
    if (d.depth_++ == 0)
      d.instructions_ = 0;
    else
      top = lua_gettop(state);
  }
  ~Entry() {
    if (!isClean) lua_settop(state, top);
    if (--domain.depth_ == 0 && domain.isLeft_) delete &domain;
  }
  int handler() const {
    if (domain.depth_ == 1) return kHandler;
    lua_pushcfunction(state, &describeError);
    return top + 1;
  }
  Domain& domain;
  lua_State* const state;
  int top = kHandler;
  mutable bool isClean = false;  // nothing was left on the stack
};

Domain::Domain(ScriptLimits limits) : limits_(limits) {}

std::shared_ptr<Domain> Domain::make(ScriptLimits limits) {
  const std::shared_ptr<Domain> domain(new Domain(limits), [](Domain* left) {
    left->isLeft_ = true;
    if (left->depth_ == 0) delete left;
  });
  auto& all = service<OpenDomains>().all;
  std::erase_if(all, [](const auto& each) { return each.expired(); });
  all.push_back(domain);
  domain->open();
  return domain;
}

Domain::~Domain() { close(); }

void Domain::open() {
  state_ = running_ = lua_newstate(&allocate, this);
  if (!state_) throw Error("There is no memory for a script environment");
  *static_cast<Domain**>(lua_getextraspace(state_)) = this;
  lua_atpanic(state_, &throwUnprotected);
  lua_pushcfunction(state_, &describeError);
  natives_ = std::make_unique<NativeClasses>(*this);

  const Entry entry(*this);
  lua_pushcfunction(state_, [](lua_State* state) {
    openEnvironment(state);
    of(state).natives_->open(state);
    lua_pushcfunction(state, &requireText);
    lua_setglobal(state, "require");
    return 3;
  });
  if (lua_pcall(state_, 0, 3, 0) != LUA_OK) throw ScriptError("Opening a script environment: {}", textAt(state_, -1));
  construct_ = luaL_ref(state_, LUA_REGISTRYINDEX);
  order_ = luaL_ref(state_, LUA_REGISTRYINDEX);
  classes_ = luaL_ref(state_, LUA_REGISTRYINDEX);
  lua_sethook(state_, &countInstructions, LUA_MASKCOUNT, kStepsBetweenChecks);
}

void Domain::close() {
  if (depth_ > 0) throw Error("A script can't end while it runs");
  running_ = nullptr;
  if (lua_State* state = std::exchange(state_, nullptr)) lua_close(state);
}

Domain& Domain::of(lua_State* state) { return **static_cast<Domain**>(lua_getextraspace(state)); }

void* Domain::allocate(void* domain, void* block, size_t oldSize, size_t newSize) {
  Domain& self = *static_cast<Domain*>(domain);
  if (!block) oldSize = 0;  // then it says what kind of thing it is for
  if (newSize == 0) {
    std::free(block);
    self.memoryUsed_ -= oldSize;
    return nullptr;
  }
  if (newSize > oldSize && self.memoryUsed_ + (newSize - oldSize) > self.limits_.memory) return nullptr;
  void* moved = std::realloc(block, newSize);
  if (moved) self.memoryUsed_ += newSize - oldSize;
  return moved;
}

void Domain::countInstructions(lua_State* state, lua_Debug*) { spend(state, lua_gethookcount(state), 0); }

// Once the limit is reached, every further instruction fails: a script that catches the error doesn't get far.
void Domain::spend(lua_State* state, int64_t steps, int level) {
  Domain& domain = of(state);
  domain.instructions_ += steps;
  const bool spent = domain.instructions_ >= domain.limits_.instructions;
  const int next = spent ? 1 : kStepsBetweenChecks;
  if (lua_gethookcount(state) != next) lua_sethook(state, lua_gethook(state), LUA_MASKCOUNT, next);
  if (!spent) return;
  luaL_where(state, level);
  lua_pushliteral(state, "this runs for too long");
  lua_concat(state, 2);
  lua_error(state);
}

HotObject Domain::keepTop(lua_State* state) {
  HotObject object;
  if (lua_isnil(state, -1)) {
    lua_pop(state, 1);
    return object;
  }
  object.held_ = std::make_shared<HotObject::Held>(shared_from_this(), luaL_ref(state, LUA_REGISTRYINDEX));
  return object;
}

int Domain::referenceOf(const HotObject& object) const {
  if (!object) return LUA_REFNIL;
  if (object.held_->domain.get() != this) throw Error("An object of one script is handed to another");
  return object.held_->reference;
}

void Domain::push(lua_State* state, const HotObject& object) {
  lua_rawgeti(state, LUA_REGISTRYINDEX, referenceOf(object));  // nil for an empty one
}

void Domain::release(int reference) {
  if (onMainThread()) {
    if (state_) luaL_unref(state_, LUA_REGISTRYINDEX, reference);
    return;
  }
  const std::scoped_lock lock(waitingMutex_);
  waiting_.push_back(reference);
  hasWaiting_ = true;
}

void Domain::releaseWaiting() {
  const std::scoped_lock lock(waitingMutex_);
  for (const int reference : waiting_) luaL_unref(state_, LUA_REGISTRYINDEX, reference);
  waiting_.clear();
  hasWaiting_ = false;
}

Value Domain::finish(lua_State* state, int arguments, int handler) {
  if (lua_pcall(state, arguments, 1, handler) != LUA_OK) throw ScriptError(textAt(state, -1));
  return natives_->read(state, -1);
}

void Domain::run(std::string_view text, const std::string& file) {
  const Entry entry(*this);
  const int handler = entry.handler();
  if (luaL_loadbufferx(entry.state, text.data(), text.size(), ("@" + file).c_str(), "t") != LUA_OK)
    throw ScriptError(textAt(entry.state, -1));
  finish(entry.state, 0, handler);
}

void Domain::require(const std::string& name) {
  const Entry entry(*this);
  const int handler = entry.handler();
  lua_pushcfunction(entry.state, &requireText);
  lua_pushlstring(entry.state, name.data(), name.size());
  finish(entry.state, 1, handler);
}

HotObject Domain::global(const std::string& name) {
  const Entry entry(*this);
  lua_rawgeti(entry.state, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
  lua_pushlstring(entry.state, name.data(), name.size());
  return lua_rawget(entry.state, -2) == LUA_TTABLE ? keepTop(entry.state) : HotObject();
}

void Domain::tick() {
  const Entry entry(*this);
  lua_gc(entry.state, LUA_GCSTEP, 0);
}

HotObject Domain::type(std::string_view fullName) {
  const Entry entry(*this);
  lua_rawgeti(entry.state, LUA_REGISTRYINDEX, classes_);
  lua_pushlstring(entry.state, fullName.data(), fullName.size());
  lua_rawget(entry.state, -2);
  return keepTop(entry.state);
}

std::vector<HotObject> Domain::types() {
  const Entry entry(*this);
  lua_rawgeti(entry.state, LUA_REGISTRYINDEX, order_);
  std::vector<HotObject> types;
  for (lua_Integer i = 1; lua_rawgeti(entry.state, -1, i) != LUA_TNIL; ++i) types.push_back(keepTop(entry.state));
  return types;
}

HotObject Domain::create(std::string_view fullName, std::span<const Value> arguments) {
  const HotObject type = this->type(fullName);
  if (!type) return {};
  const Entry entry(*this);
  start(entry, construct_, type, arguments, 1);
  return keepTop(entry.state);
}

bool Domain::isInstance(lua_State* state, int index) {
  const int top = lua_gettop(state);
  index = lua_absindex(state, index);
  lua_pushliteral(state, "__name");
  const bool isClass = lua_rawget(state, index) == LUA_TSTRING;
  const bool isInstance = !isClass && lua_getmetatable(state, index);
  lua_settop(state, top);
  return isInstance;
}

// A method of an instance takes that as one more argument.
HotObject Domain::method(const HotObject& object, std::string_view name, int arguments) {
  const Entry entry(*this);
  lua_State* const state = entry.state;
  push(state, object);
  if (!lua_istable(state, -1)) return {};
  lua_pushlstring(state, name.data(), name.size());
  const int key = lua_gettop(state);
  const int self = isInstance(state, key - 1) ? 1 : 0;
  if (self)
    lua_getmetatable(state, key - 1);
  else
    lua_pushvalue(state, key - 1);

  for (int depth = 0; depth < kMostBases && lua_istable(state, -1); ++depth) {  // a script may have tied a ring
    lua_pushvalue(state, key);
    if (lua_rawget(state, -2) == LUA_TFUNCTION) {
      lua_Debug record;
      lua_pushvalue(state, -1);
      lua_getinfo(state, ">u", &record);
      if (arguments == kAnyCount || record.nparams == arguments + self ||
          (record.isvararg && record.nparams <= arguments + self))
        return keepTop(state);
    }
    lua_pop(state, 1);
    lua_pushliteral(state, "__base");
    lua_rawget(state, -2);
    lua_remove(state, -2);
  }
  return {};
}

void Domain::start(
    const Entry& entry, int function, const HotObject& self, std::span<const Value> arguments, int results) {
  lua_State* const state = entry.state;
  const int count = static_cast<int>(arguments.size());
  if (count > 8) luaL_checkstack(state, count + 8, nullptr);
  const int handler = entry.handler();
  lua_rawgeti(state, LUA_REGISTRYINDEX, function);
  if (self) push(state, self);
  for (const Value& argument : arguments) natives_->push(state, argument);
  if (lua_pcall(state, self ? count + 1 : count, results, handler) != LUA_OK) throw ScriptError(textAt(state, -1));
}

Value Domain::call(const HotObject& function, const HotObject& self, std::span<const Value> arguments) {
  const Entry entry(*this);
  start(entry, referenceOf(function), self, arguments, 1);
  return natives_->read(entry.state, -1);
}

void Domain::tell(const HotObject& function, const HotObject& self, std::span<const Value> arguments) {
  const Entry entry(*this);
  start(entry, referenceOf(function), self, arguments, 0);
  entry.isClean = depth_ == 1;
}

Value Domain::invoke(
    std::string_view fullName, std::string_view method, const HotObject& instance, std::span<const Value> arguments) {
  const HotObject type = this->type(fullName);
  if (!type) throw Error("Calling {}.{}: the module has no such class", fullName, method);
  const HotObject function = this->method(instance ? instance : type, method, static_cast<int>(arguments.size()));
  if (!function) throw Error("Calling {}.{}: no such method takes {} arguments", fullName, method, arguments.size());
  return call(function, instance, arguments);
}

void Domain::fill(const HotObject& object, const Json& members) {
  const JsonObject* fields = members.if_object();
  if (!fields) throw Error("Filling a {}: expected an object", object.TypeFullName());
  for (const auto& field : *fields)
    if (!method(object, field.key(), kAnyCount)) object.set(field.key(), Value(std::make_shared<Json>(field.value())));
}

HotObject Domain::routine(const Value& script) {
  const HotObject function = NativeClasses::functionOf(script);
  if (!function) return script.held<HotObject>();
  Domain& domain = function.domain();
  const Entry entry(domain);
  lua_State* const thread = lua_newthread(entry.state);
  domain.push(entry.state, function);
  lua_xmove(entry.state, thread, 1);
  return domain.keepTop(entry.state);
}

std::optional<Value> Domain::resume(const HotObject& routine) {
  const Entry entry(*this);
  push(entry.state, routine);
  lua_State* const thread = lua_tothread(entry.state, -1);
  if (!thread || thread == state_) throw Error("Only a coroutine can be run over several frames");
  int results = 0;
  const int status = lua_resume(thread, entry.state, 0, &results);
  if (status == LUA_YIELD) {
    Value waitsFor = results > 0 ? natives_->read(thread, -results) : Value();
    lua_pop(thread, results);
    return waitsFor;
  }
  if (status == LUA_OK) return std::nullopt;
  luaL_traceback(entry.state, thread, luaL_tolstring(thread, -1, nullptr), 0);
  throw ScriptError(textAt(entry.state, -1));
}

namespace {

// Texts that were run are remembered, so that each runs once.
int requireText(lua_State* state) {
  const std::string name = luaL_checkstring(state, 1);
  luaL_getsubtable(state, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
  if (lua_getfield(state, -1, name.c_str()) != LUA_TNIL) return 1;
  lua_pop(state, 1);
  return NativeClasses::guard(state, [&] {
    const auto text = NativeClasses::load(state, name);
    if (!text) throw Error("there is no script '{}'", name);
    if (luaL_loadbufferx(state, text->data(), text->size(), ("@" + name).c_str(), "t") != LUA_OK) lua_error(state);
    lua_call(state, 0, 1);
    if (lua_isnil(state, -1)) {
      lua_pop(state, 1);
      lua_pushboolean(state, true);
    }
    lua_pushvalue(state, -1);
    lua_setfield(state, -3, name.c_str());
    return 1;
  });
}

}  // namespace

// Both run protected: a field may be computed by the script.
static int getField(lua_State* state) {
  lua_gettable(state, 1);
  return 1;
}
static int setField(lua_State* state) {
  lua_settable(state, 1);
  return 0;
}

HotObject::Held::~Held() { domain->release(reference); }

Domain& HotObject::domain() const {
  if (!held_) throw Error("There is no such object of a script");
  return *held_->domain;
}

std::string HotObject::TypeFullName() const {
  const Value name = get("__name");
  return name.is<std::string>() ? name.as<std::string>() : "";
}

Value HotObject::get(std::string_view field) const {
  Domain& owner = domain();
  const Domain::Entry entry(owner);
  const int handler = entry.handler();
  lua_pushcfunction(entry.state, &getField);
  owner.push(entry.state, *this);
  lua_pushlstring(entry.state, field.data(), field.size());
  return owner.finish(entry.state, 2, handler);
}

void HotObject::set(std::string_view field, const Value& value) const {
  Domain& owner = domain();
  const Domain::Entry entry(owner);
  const int handler = entry.handler();
  lua_pushcfunction(entry.state, &setField);
  owner.push(entry.state, *this);
  lua_pushlstring(entry.state, field.data(), field.size());
  owner.natives_->push(entry.state, value);
  owner.finish(entry.state, 3, handler);
}

Value HotObject::call(std::string_view method, std::initializer_list<Value> arguments) const {
  Domain& owner = domain();
  const HotObject function = owner.method(*this, method, static_cast<int>(arguments.size()));
  if (!function)
    throw Error("Calling {}.{}: no such method takes {} arguments", TypeFullName(), method, arguments.size());
  const Domain::Entry entry(owner);
  owner.push(entry.state, *this);
  const bool isInstance = owner.isInstance(entry.state, -1);
  return owner.call(function, isInstance ? *this : HotObject(), {arguments.begin(), arguments.size()});
}

bool HotObject::isSame(const HotObject& other) const {
  if (held_ == other.held_) return true;
  if (!held_ || !other || held_->domain != other.held_->domain) return false;
  const Domain::Entry entry(domain());
  domain().push(entry.state, *this);
  domain().push(entry.state, other);
  return lua_rawequal(entry.state, -1, -2);
}

}  // namespace Ostra
