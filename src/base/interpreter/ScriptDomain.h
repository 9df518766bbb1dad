#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "values/Error.h"
#include "values/Json.h"
#include "values/Value.h"

struct lua_State;
struct lua_Debug;

namespace Ostra {

class ScriptDomain;
class NativeClasses;
class ScriptWatchdog;

// An error in a script. The text contains the file and line, the message and the stack trace.
class LuaException : public Error {
public:
  using Error::Error;
};

// A reference to a table (e.g. an object or a class), function or coroutine of a script, held by the client. It keeps
// its domain alive.
class HotObject {
public:
  HotObject() = default;

  explicit operator bool() const { return held_ != nullptr; }
  ScriptDomain& domain() const {  // throws if this HotObject is empty
    if (!held_) throwMissing();
    return *held_->domain;
  }
  std::string TypeFullName() const;  // full name of the object's class; empty if it has none

  Value get(std::string_view field) const;  // None if the field is unknown
  void set(std::string_view field, const Value& value) const;
  // Throws if there is no such method.
  Value call(std::string_view method, std::initializer_list<Value> arguments = {}) const;

  friend bool operator==(const HotObject& a, const HotObject& b) { return a.isSame(b); }

private:
  friend class ScriptDomain;
  [[noreturn]] static void throwMissing();
  bool isSame(const HotObject& other) const;
  struct RegistryReference {
    RegistryReference(std::shared_ptr<ScriptDomain> d, int r) : domain(std::move(d)), reference(r) {}
    ~RegistryReference();
    std::shared_ptr<ScriptDomain> domain;
    int reference;
  };
  std::shared_ptr<const RegistryReference> held_;
};

struct ScriptLimits {
  // Maximum memory of a domain, in bytes. Memory that the client allocates for scripts doesn't count: charge() limits
  // it.
  size_t memory = size_t{256} << 20;
  // Maximum duration of a call from the client: see ScriptWatchdog.h.
  std::chrono::nanoseconds time = std::chrono::seconds(2);
};

// A script environment. Everything that its scripts define belongs to it and ends with it. Scripts can use the client's
// classes that have a table of members (see MemberTable), but no files, processes or native libraries. Use it on the
// main thread only.
class ScriptDomain : public std::enable_shared_from_this<ScriptDomain> {
public:
  static std::shared_ptr<ScriptDomain> make(ScriptLimits limits = {});
  ~ScriptDomain();
  ScriptDomain(const ScriptDomain&) = delete;

  // Runs source code. `file` is its name in errors. Throws if it is compiled code.
  void run(std::string_view text, const std::string& file);
  void require(const std::string& name);  // runs the script with this name unless it has already run
  // Returns the text of a script for require() and for `require "name"` in scripts; none if there is no such script.
  using Loader = std::function<std::optional<std::string>(const std::string& name)>;
  void setLoader(Loader loader) { loader_ = std::move(loader); }

  HotObject global(const std::string& name);  // a global table with this name; empty for anything else

  // Classes have full names such as "HotScript.Notice.Dialog_Notice/Param". types() returns them in the order of their
  // definition.
  HotObject type(std::string_view fullName);  // empty if there is no such class
  std::vector<HotObject> types();

  // Creates an object of this class. Returns an empty HotObject if there is no such class.
  HotObject create(std::string_view fullName, std::span<const Value> arguments = {});
  // Calls a method. It is found by name and number of arguments, also in base classes. Without an instance, a static
  // method is called.
  Value invoke(std::string_view fullName, std::string_view method, const HotObject& instance = {},
      std::span<const Value> arguments = {});

  static constexpr int kAnyCount = -1;
  // Empty if the object has no such method.
  HotObject method(const HotObject& object, std::string_view name, int arguments);
  Value call(const HotObject& function, const HotObject& self, std::span<const Value> arguments);
  Value call(const HotObject& function, std::span<const Value> arguments) { return call(function, {}, arguments); }
  void callWithoutResult(const HotObject& function, const HotObject& self, std::span<const Value> arguments);

  // Sets the object's fields to the members of a JSON object. Members that have the name of a method are ignored.
  void fill(const HotObject& object, const Json& members);

  // Returns the coroutine that a script has passed. For a function, returns a new coroutine that runs it.
  static HotObject routine(const Value& script);
  // Runs the coroutine until it waits or ends. Returns what it waits for, or none if it has ended.
  std::optional<Value> resume(const HotObject& routine);

  void tick();  // runs a small step of garbage collection, in addition to the steps that scripts cause themselves
  // Runs a full garbage collection, including cycles of script objects and records. It takes milliseconds, so call it
  // between scenes.
  void collect();

  // Call this regularly in functions of the client that scripts call and that can take long. If the time limit of the
  // script's call is exceeded, raises a Lua error.
  static void checkTime(lua_State* state);
  // Counts bytes that the client allocates for the running script, e.g. for an object that the script creates. Throws
  // if the sum for one call from the client exceeds the memory limit, or if the call's time is up.
  static void charge(size_t bytes);

  size_t memoryUsed() const { return memoryUsed_; }
  // Ends the domain. If its scripts are running, it ends after they have returned. Then callbacks of its scripts do
  // nothing, and using its objects throws.
  void close();
  bool isOpen() const { return state_ != nullptr; }

private:
  friend class HotObject;
  friend class NativeClasses;
  class ClientCall;
  struct OpenDomains;

  explicit ScriptDomain(ScriptLimits limits);
  static ScriptDomain& of(lua_State* state);
  static void* allocate(void* domain, void* block, size_t oldSize, size_t newSize);
  static void stopScripts();
  static void stop(lua_State* state, lua_Debug* record);
  static int resumeCoroutine(lua_State* state);
  int run(lua_State* coroutine, lua_State* from, int arguments, int& results);

  // Returns true for an instance of a class, and false for a class or a plain table of functions.
  bool isInstance(lua_State* state, int index);
  HotObject popReference(lua_State* state);  // removes the value from the top of the stack
  int referenceOf(const HotObject& object) const;
  void push(lua_State* state, const HotObject& object);  // nil for an empty object
  void release(int reference);
  void freeReleasedReferences();
  void open();
  // `function` and `self` are references in Lua's registry. If there is a `self`, it becomes the first argument.
  static void callReference(lua_State* state, int function, int self, std::span<const Value> arguments, int results);

  ScriptLimits limits_;
  size_t memoryUsed_ = 0;
  size_t chargedBytes_ = 0;      // bytes that charge() has counted since the start of the outermost call
  int depth_ = 0;                // number of running calls from the client; they can be nested
  bool isUnreferenced_ = false;  // no references to this domain are left; it is destroyed after its running calls
  bool isClosing_ = false;
  ScriptWatchdog& watchdog_;
  lua_State* state_ = nullptr;
  // A signal handler reads running_ and outer_.
  std::atomic<lua_State*> running_ = nullptr;  // the running coroutine, or the coroutine that called the client
  ScriptDomain* outer_ = nullptr;  // the domain that was already running when the client called this domain; null: none
  std::unique_ptr<NativeClasses> natives_;
  Loader loader_;
  // Indexes in Lua's registry: the classes by name, the list of all classes, and the function that creates objects.
  int classes_ = 0, classOrder_ = 0, constructor_ = 0;

  std::mutex releasedMutex_;  // protects the list of references that other threads have released
  std::vector<int> releasedReferences_;
  std::atomic<bool> hasReleasedReferences_ = false;
};

template <class T>
struct TypeConverter;
struct ConverterWithoutHandles;

}  // namespace Ostra

#include "reflection/Type.h"

namespace Ostra {

template <>
struct TypeConverter<HotObject> : ConverterWithoutHandles {
  static void read(const Json&, HotObject&, ReadContext& reading) { reading.fault("JSON can't hold a script object"); }
  static Json write(const HotObject&) { return nullptr; }
  static Value toValue(const HotObject& from) { return from ? Value(std::make_shared<HotObject>(from)) : Value(); }
  static void fromValue(const Value& from, HotObject& to) { to = from ? from.held<HotObject>() : HotObject(); }
};

}  // namespace Ostra
