#include "interpreter/ScriptDomain.h"

#include <algorithm>

#include "interpreter/Environment.h"
#include "interpreter/Lua.h"
#include "interpreter/NativeClasses.h"
#include "interpreter/ScriptWatchdog.h"
#include "world/Global.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

constexpr int kMostBases = 100;
// Index of describeError on the main stack. The function stays there, so that only nested calls from the client must
// push it.
constexpr int kHandler = 1;

// The thread sanitizer delays signals until the next system call, which an endless loop never makes. With it, scripts
// therefore check the time after each 10,000 instructions.
#if __has_feature(thread_sanitizer)
constexpr int kInstructionsBetweenChecks = 10'000;
#else
constexpr int kInstructionsBetweenChecks = 0;  // 0: scripts are only interrupted by signals
#endif

// The start of the list of environments in which a call from the client is running; null: there is none. `outer_` links
// the list. Global, because a signal handler has no arguments.
std::atomic<ScriptDomain*> innermost = nullptr;

// Adds the stack trace to the message, while the stack still exists.
int describeError(lua_State* state) {
  luaL_traceback(state, state, luaL_tolstring(state, 1, nullptr), 1);
  return 1;
}

// Returns the error message at this index. Must not raise a Lua error, because it is also called outside of protected
// calls.
std::string messageAt(lua_State* state, int index) {
  if (lua_type(state, index) != LUA_TSTRING) return "an error without a message";
  size_t length = 0;
  const char* text = lua_tolstring(state, index, &length);
  return {text, length};
}

int requireText(lua_State* state);

}  // namespace

struct ScriptDomain::OpenDomains {
  ScriptWatchdog watchdog{&ScriptDomain::stopScripts};
  std::vector<std::weak_ptr<ScriptDomain>> open;
  // Objects of a script can hold callbacks that refer back to the script. Closing all domains when the world ends frees
  // such cycles.
  ~OpenDomains() {
    for (const auto& each : open)
      if (const auto domain = each.lock()) domain->close();
  }
};

// A call into the domain. It is inlined, because that makes short callbacks clearly faster.
class ScriptDomain::ClientCall {
public:
  [[gnu::always_inline]] explicit ClientCall(ScriptDomain& domain)
      : domain_(domain),
        state_(stateOf(domain)),
        runningCode_(domain.watchdog_, ScriptWatchdog::RunningCodeScope::Script) {
    checkMainThread();
    if (domain.hasReleasedReferences_) domain.freeReleasedReferences();
    if (domain.depth_++ > 0) return;
    domain.chargedBytes_ = 0;
    domain.outer_ = innermost.load(std::memory_order_relaxed);
    innermost.store(&domain, std::memory_order_release);
    if (!domain.outer_) domain.watchdog_.begin(domain.limits_.time);
  }
  [[gnu::always_inline]] ~ClientCall() {
    if (--domain_.depth_ > 0) return;
    innermost.store(domain_.outer_, std::memory_order_relaxed);
    if (!domain_.outer_) domain_.watchdog_.end();
    if (domain_.isUnreferenced_)
      delete &domain_;
    else if (domain_.isClosing_)
      domain_.close();  // may destroy the domain
  }
  ClientCall(const ClientCall&) = delete;

  // Runs `work` with an empty Lua stack. Each Lua error becomes a LuaException, because client code can't catch Lua
  // errors.
  template <class Work>
  void run(const Work& work) const {
    const int handler = pushHandler();
    lua_pushcfunction(state_, &protectedly<Work>);
    lua_pushlightuserdata(state_, const_cast<Work*>(&work));
    finish(lua_pcall(state_, 1, 0, handler), handler);
  }

  // Calls a function that has no arguments except for `self`, and ignores its result. This is faster than run(), which
  // also handles failures while arguments and results are converted.
  [[gnu::always_inline]] void callWithoutResult(int function, int self) const {
    const int handler = pushHandler();
    lua_rawgeti(state_, LUA_REGISTRYINDEX, function);
    if (self != LUA_REFNIL) lua_rawgeti(state_, LUA_REGISTRYINDEX, self);
    finish(lua_pcall(state_, self != LUA_REFNIL ? 1 : 0, 0, handler), handler);
  }

private:
  static lua_State* stateOf(const ScriptDomain& domain) {
    lua_State* const state = domain.running_.load(std::memory_order_relaxed);
    if (!state) throw Error("A script's object is used after the end of the script");
    return state;
  }
  template <class Work>
  static int protectedly(lua_State* state) {
    return NativeClasses::guard(state, [state] {
      const Work& work = *static_cast<const Work*>(lua_touserdata(state, 1));
      lua_settop(state, 0);
      work(state);
      return 0;
    });
  }
  int pushHandler() const {
    if (domain_.depth_ == 1) return kHandler;
    lua_pushcfunction(state_, &describeError);
    return lua_gettop(state_);
  }
  void finish(int status, int handler) const {
    if (status != LUA_OK || domain_.depth_ > 1) cleanUp(status, handler);
  }
  [[gnu::noinline]] void cleanUp(int status, int handler) const {
    const std::string message = status == LUA_OK ? std::string() : messageAt(state_, -1);
    lua_settop(state_, domain_.depth_ == 1 ? kHandler : handler - 1);
    if (status != LUA_OK) throw LuaException(message);
  }

  ScriptDomain& domain_;
  lua_State* const state_;
  const ScriptWatchdog::RunningCodeScope runningCode_;
};

ScriptDomain::ScriptDomain(ScriptLimits limits) : limits_(limits), watchdog_(service<OpenDomains>().watchdog) {}

std::shared_ptr<ScriptDomain> ScriptDomain::make(ScriptLimits limits) {
  const std::shared_ptr<ScriptDomain> domain(new ScriptDomain(limits), [](ScriptDomain* unreferenced) {
    unreferenced->isUnreferenced_ = true;
    if (unreferenced->depth_ == 0) delete unreferenced;
  });
  auto& open = service<OpenDomains>().open;
  std::erase_if(open, [](const auto& each) { return each.expired(); });
  open.push_back(domain);
  domain->open();
  return domain;
}

ScriptDomain::~ScriptDomain() { close(); }

void ScriptDomain::open() {
  running_ = state_ = lua_newstate(&allocate, this);
  if (!state_) throw Error("There is no memory for a script environment");
  *static_cast<ScriptDomain**>(lua_getextraspace(state_)) = this;
  lua_pushcfunction(state_, &describeError);
  lua_sethook(state_, &stop, kInstructionsBetweenChecks ? LUA_MASKCOUNT : 0, kInstructionsBetweenChecks);
  natives_ = std::make_unique<NativeClasses>(*this);

  ClientCall(*this).run([this](lua_State* state) {
    openEnvironment(state, &resumeCoroutine);
    constructor_ = luaL_ref(state, LUA_REGISTRYINDEX);
    classOrder_ = luaL_ref(state, LUA_REGISTRYINDEX);
    classes_ = luaL_ref(state, LUA_REGISTRYINDEX);
    natives_->open(state);
    lua_register(state, "require", &requireText);
  });
}

void ScriptDomain::close() {
  isClosing_ = depth_ > 0;
  if (isClosing_) return;
  running_ = nullptr;
  if (lua_State* state = std::exchange(state_, nullptr)) lua_close(state);
  loader_ = nullptr;
  natives_ = nullptr;  // Releases the callbacks. If nothing else refers to this domain, that destroys it.
}

ScriptDomain& ScriptDomain::of(lua_State* state) { return **static_cast<ScriptDomain**>(lua_getextraspace(state)); }

void* ScriptDomain::allocate(void* domain, void* block, size_t oldSize, size_t newSize) {
  ScriptDomain& self = *static_cast<ScriptDomain*>(domain);
  if (!block) oldSize = 0;  // for a new block, Lua passes the kind of object instead of a size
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

// Called in a signal handler on the main thread. All running scripts call `stop` at their next instruction.
void ScriptDomain::stopScripts() {
  for (const ScriptDomain* domain = innermost.load(std::memory_order_relaxed); domain; domain = domain->outer_)
    if (lua_State* const state = domain->running_.load(std::memory_order_relaxed))
      lua_sethook(state, &stop, LUA_MASKCOUNT, 1);
}

// After the time is up, each further instruction fails, so a script that catches the error can't continue.
void ScriptDomain::stop(lua_State* state, lua_Debug*) {
  if (!of(state).watchdog_.isOver())  // the script still has time, so it may continue
    return lua_sethook(state, &stop, kInstructionsBetweenChecks ? LUA_MASKCOUNT : 0, kInstructionsBetweenChecks);
  lua_sethook(state, &stop, LUA_MASKCOUNT, 1);
  luaL_where(state, 0);
  lua_pushliteral(state, "the script runs for too long");
  lua_concat(state, 2);
  lua_error(state);
}

void ScriptDomain::checkTime(lua_State* state) {
  if (of(state).watchdog_.isOver()) luaL_error(state, "the script runs for too long");
}

void ScriptDomain::charge(size_t bytes) {
  ScriptDomain* const domain = innermost.load(std::memory_order_relaxed);
  if (!domain) return;
  if (domain->watchdog_.isOver()) throw Error("the script runs for too long");
  if ((domain->chargedBytes_ += bytes) > domain->limits_.memory)
    throw Error("not enough memory: the client allocated more than {} MB for this call", domain->limits_.memory >> 20);
}

// All coroutines are resumed here, so that the running one is known and can be stopped.
int ScriptDomain::run(lua_State* coroutine, lua_State* from, int arguments, int& results) {
  running_.store(coroutine, std::memory_order_relaxed);
  const int status = lua_resume(coroutine, from, arguments, &results);
  running_.store(from, std::memory_order_relaxed);
  if (watchdog_.isOver()) lua_sethook(from, &stop, LUA_MASKCOUNT, 1);
  return status;
}

// Implements coroutine.resume.
int ScriptDomain::resumeCoroutine(lua_State* state) {
  lua_State* const coroutine = lua_tothread(state, 1);
  luaL_argexpected(state, coroutine, 1, "coroutine");
  const int given = lua_gettop(state) - 1;
  if (!lua_checkstack(coroutine, given)) return luaL_error(state, "too many arguments to resume");
  lua_xmove(state, coroutine, given);
  int results = 0;
  const int status = of(state).run(coroutine, state, given, results);
  const bool isFine = status == LUA_OK || status == LUA_YIELD;
  if (!isFine) results = 1;  // the only result is the error message
  luaL_checkstack(state, results + 1, "too many results to resume");
  lua_pushboolean(state, isFine);
  lua_xmove(coroutine, state, results);
  return results + 1;
}

HotObject ScriptDomain::popReference(lua_State* state) {
  HotObject object;
  if (lua_isnil(state, -1)) {
    lua_pop(state, 1);
    return object;
  }
  object.held_ = std::make_shared<HotObject::RegistryReference>(shared_from_this(), luaL_ref(state, LUA_REGISTRYINDEX));
  return object;
}

int ScriptDomain::referenceOf(const HotObject& object) const {
  if (!object) return LUA_REFNIL;
  if (object.held_->domain.get() != this) throw Error("An object of one script environment was passed to another one");
  return object.held_->reference;
}

void ScriptDomain::push(lua_State* state, const HotObject& object) {
  lua_rawgeti(state, LUA_REGISTRYINDEX, referenceOf(object));  // nil for an empty object
}

void ScriptDomain::release(int reference) {
  if (onMainThread()) {
    if (state_) luaL_unref(state_, LUA_REGISTRYINDEX, reference);
    return;
  }
  const std::scoped_lock lock(releasedMutex_);
  releasedReferences_.push_back(reference);
  hasReleasedReferences_ = true;
}

void ScriptDomain::freeReleasedReferences() {
  const std::scoped_lock lock(releasedMutex_);
  for (const int reference : releasedReferences_) luaL_unref(state_, LUA_REGISTRYINDEX, reference);
  releasedReferences_.clear();
  hasReleasedReferences_ = false;
}

void ScriptDomain::run(std::string_view text, const std::string& file) {
  ClientCall(*this).run([&](lua_State* state) {
    if (luaL_loadbufferx(state, text.data(), text.size(), ("@" + file).c_str(), "t") != LUA_OK)
      throw LuaException(messageAt(state, -1));
    lua_call(state, 0, 0);
  });
}

void ScriptDomain::require(const std::string& name) {
  ClientCall(*this).run([&](lua_State* state) {
    lua_pushcfunction(state, &requireText);
    lua_pushlstring(state, name.data(), name.size());
    lua_call(state, 1, 0);
  });
}

HotObject ScriptDomain::global(const std::string& name) {
  HotObject found;
  ClientCall(*this).run([&](lua_State* state) {
    lua_rawgeti(state, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
    lua_pushlstring(state, name.data(), name.size());
    if (lua_rawget(state, -2) == LUA_TTABLE) found = popReference(state);
  });
  return found;
}

void ScriptDomain::tick() {
  ClientCall(*this).run([](lua_State* state) { lua_gc(state, LUA_GCSTEP, 0); });
}

void ScriptDomain::collect() {
  ClientCall(*this).run([this](lua_State* state) { natives_->collect(state); });
}

HotObject ScriptDomain::type(std::string_view fullName) {
  HotObject found;
  ClientCall(*this).run([&](lua_State* state) {
    lua_rawgeti(state, LUA_REGISTRYINDEX, classes_);
    lua_pushlstring(state, fullName.data(), fullName.size());
    lua_rawget(state, -2);
    found = popReference(state);
  });
  return found;
}

std::vector<HotObject> ScriptDomain::types() {
  std::vector<HotObject> types;
  ClientCall(*this).run([&](lua_State* state) {
    lua_rawgeti(state, LUA_REGISTRYINDEX, classOrder_);
    for (lua_Integer i = 1; lua_rawgeti(state, 1, i) != LUA_TNIL; ++i) types.push_back(popReference(state));
  });
  return types;
}

HotObject ScriptDomain::create(std::string_view fullName, std::span<const Value> arguments) {
  const HotObject type = this->type(fullName);
  if (!type) return {};
  HotObject made;
  ClientCall(*this).run([&](lua_State* state) {
    callReference(state, constructor_, referenceOf(type), arguments, 1);
    made = popReference(state);
  });
  return made;
}

bool ScriptDomain::isInstance(lua_State* state, int index) {
  const int top = lua_gettop(state);
  index = lua_absindex(state, index);
  lua_pushliteral(state, "__name");
  const bool isClass = lua_rawget(state, index) == LUA_TSTRING;
  const bool isInstance = !isClass && lua_getmetatable(state, index);
  lua_settop(state, top);
  return isInstance;
}

// `arguments` doesn't include the instance, which Lua counts as the first argument of an instance method.
HotObject ScriptDomain::method(const HotObject& object, std::string_view name, int arguments) {
  HotObject found;
  ClientCall(*this).run([&](lua_State* state) {
    push(state, object);
    if (!lua_istable(state, 1)) return;
    lua_pushlstring(state, name.data(), name.size());
    const int self = isInstance(state, 1) ? 1 : 0;
    if (self)
      lua_getmetatable(state, 1);
    else
      lua_pushvalue(state, 1);

    // The limit ends cycles that a script may have created.
    for (int depth = 0; depth < kMostBases && lua_istable(state, -1); ++depth) {
      lua_pushvalue(state, 2);
      if (lua_rawget(state, -2) == LUA_TFUNCTION) {
        lua_Debug record;
        lua_pushvalue(state, -1);
        lua_getinfo(state, ">u", &record);
        if (arguments == kAnyCount || record.nparams == arguments + self ||
            (record.isvararg && record.nparams <= arguments + self)) {
          found = popReference(state);
          return;
        }
      }
      lua_pop(state, 1);
      lua_pushliteral(state, "__base");
      lua_rawget(state, -2);
      lua_remove(state, -2);
    }
  });
  return found;
}

void ScriptDomain::callReference(
    lua_State* state, int function, int self, std::span<const Value> arguments, int results) {
  int count = static_cast<int>(arguments.size());
  luaL_checkstack(state, count + 2, nullptr);
  lua_rawgeti(state, LUA_REGISTRYINDEX, function);
  if (self != LUA_REFNIL) {
    lua_rawgeti(state, LUA_REGISTRYINDEX, self);
    ++count;
  }
  NativeClasses& natives = *of(state).natives_;
  for (const Value& argument : arguments) natives.push(state, argument);
  lua_call(state, count, results);
}

Value ScriptDomain::call(const HotObject& function, const HotObject& self, std::span<const Value> arguments) {
  Value answer;
  ClientCall(*this).run([&](lua_State* state) {
    callReference(state, referenceOf(function), referenceOf(self), arguments, 1);
    answer = natives_->read(state, -1);
  });
  return answer;
}

void ScriptDomain::callWithoutResult(
    const HotObject& function, const HotObject& self, std::span<const Value> arguments) {
  const ClientCall clientCall(*this);
  if (arguments.empty()) return clientCall.callWithoutResult(referenceOf(function), referenceOf(self));
  clientCall.run(
      [&](lua_State* state) { callReference(state, referenceOf(function), referenceOf(self), arguments, 0); });
}

Value ScriptDomain::invoke(
    std::string_view fullName, std::string_view method, const HotObject& instance, std::span<const Value> arguments) {
  const HotObject type = this->type(fullName);
  if (!type) throw Error("Calling {}.{}: the module has no such class", fullName, method);
  const HotObject function = this->method(instance ? instance : type, method, static_cast<int>(arguments.size()));
  if (!function) throw Error("Calling {}.{}: no such method takes {} arguments", fullName, method, arguments.size());
  return call(function, instance, arguments);
}

void ScriptDomain::fill(const HotObject& object, const Json& members) {
  const JsonObject* fields = members.if_object();
  if (!fields) throw Error("The members of a {} must be a JSON object", object.TypeFullName());
  for (const auto& field : *fields)
    if (!method(object, field.key(), kAnyCount)) object.set(field.key(), Value(std::make_shared<Json>(field.value())));
}

HotObject ScriptDomain::routine(const Value& script) {
  const HotObject function = NativeClasses::functionOf(script);
  if (!function) return script.held<HotObject>();
  ScriptDomain& domain = function.domain();
  HotObject routine;
  ClientCall(domain).run([&](lua_State* state) {
    lua_State* const coroutine = lua_newthread(state);
    domain.push(state, function);
    lua_xmove(state, coroutine, 1);
    routine = domain.popReference(state);
  });
  return routine;
}

std::optional<Value> ScriptDomain::resume(const HotObject& routine) {
  std::optional<Value> waitsFor;
  std::string failure;
  ClientCall(*this).run([&](lua_State* state) {
    push(state, routine);
    lua_State* const coroutine = lua_tothread(state, 1);
    if (!coroutine || coroutine == state_) throw Error("Only a coroutine can be run over several frames");
    int results = 0;
    const int status = run(coroutine, state, 0, results);
    if (status == LUA_YIELD) {
      waitsFor = results > 0 ? natives_->read(coroutine, -results) : Value();
      lua_pop(coroutine, results);
    } else if (status != LUA_OK) {
      lua_settop(state, 1);
      lua_xmove(coroutine, state, 1);
      luaL_traceback(state, coroutine, luaL_tolstring(state, -1, nullptr), 0);
      failure = messageAt(state, -1);
    }
  });
  if (!failure.empty()) throw LuaException(failure);
  return waitsFor;
}

namespace {

// Implements require. Lua's table of loaded modules lists the scripts that were run, so that each runs only once.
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

HotObject::RegistryReference::~RegistryReference() { domain->release(reference); }

void HotObject::throwMissing() {
  throw Error("The client used an empty HotObject, which refers to no object of a script");
}

std::string HotObject::TypeFullName() const {
  const Value name = get("__name");
  return name.is<std::string>() ? name.as<std::string>() : "";
}

Value HotObject::get(std::string_view field) const {
  ScriptDomain& owner = domain();
  Value value;
  ScriptDomain::ClientCall(owner).run([&](lua_State* state) {
    owner.push(state, *this);
    lua_pushlstring(state, field.data(), field.size());
    lua_gettable(state, 1);
    value = owner.natives_->read(state, -1);
  });
  return value;
}

void HotObject::set(std::string_view field, const Value& value) const {
  ScriptDomain& owner = domain();
  ScriptDomain::ClientCall(owner).run([&](lua_State* state) {
    owner.push(state, *this);
    lua_pushlstring(state, field.data(), field.size());
    owner.natives_->push(state, value);
    lua_settable(state, 1);
  });
}

Value HotObject::call(std::string_view method, std::initializer_list<Value> arguments) const {
  ScriptDomain& owner = domain();
  const HotObject function = owner.method(*this, method, static_cast<int>(arguments.size()));
  if (!function)
    throw Error("Calling {}.{}: no such method takes {} arguments", TypeFullName(), method, arguments.size());
  bool isInstance = false;
  ScriptDomain::ClientCall(owner).run([&](lua_State* state) {
    owner.push(state, *this);
    isInstance = owner.isInstance(state, 1);
  });
  return owner.call(function, isInstance ? *this : HotObject(), {arguments.begin(), arguments.size()});
}

bool HotObject::isSame(const HotObject& other) const {
  if (held_ == other.held_) return true;
  if (!held_ || !other || held_->domain != other.held_->domain || !domain().isOpen()) return false;
  bool isSame = false;
  ScriptDomain::ClientCall(domain()).run([&](lua_State* state) {
    domain().push(state, *this);
    domain().push(state, other);
    isSame = lua_rawequal(state, 1, 2);
  });
  return isSame;
}

}  // namespace Ostra
