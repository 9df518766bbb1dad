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

class Domain;
class NativeClasses;
class Watchdog;

// What went wrong in a script: file and line, the message, and the calls that led there.
class ScriptError : public Error {
public:
  using Error::Error;
};

// An object, class, function or routine of a module, held from outside. It keeps its domain alive.
class HotObject {
public:
  HotObject() = default;

  explicit operator bool() const { return held_ != nullptr; }
  Domain& domain() const {  // throws for an empty one
    if (!held_) throwMissing();
    return *held_->domain;
  }
  std::string TypeFullName() const;  // of its class; empty for what has none

  Value get(std::string_view field) const;  // none for an unknown one
  void set(std::string_view field, const Value& value) const;
  Value call(std::string_view method, std::initializer_list<Value> arguments = {}) const;  // throws without the method

  friend bool operator==(const HotObject& a, const HotObject& b) { return a.isSame(b); }

private:
  friend class Domain;
  [[noreturn]] static void throwMissing();
  bool isSame(const HotObject& other) const;
  struct Held {
    Held(std::shared_ptr<Domain> d, int r) : domain(std::move(d)), reference(r) {}
    ~Held();
    std::shared_ptr<Domain> domain;
    int reference;
  };
  std::shared_ptr<const Held> held_;
};

struct ScriptLimits {
  size_t memory = size_t{256} << 20;                        // bytes
  std::chrono::nanoseconds time = std::chrono::seconds(2);  // of one call from outside: see Watchdog.h
};

// A script environment of its own: what its scripts define lives here and ends with it. They see the classes that the
// client describes, and no files, processes or libraries. It belongs to the main thread.
class Domain : public std::enable_shared_from_this<Domain> {
public:
  static std::shared_ptr<Domain> make(ScriptLimits limits = {});
  ~Domain();
  Domain(const Domain&) = delete;

  // Runs a text. `file` names it in errors; a compiled chunk is refused.
  void run(std::string_view text, const std::string& file);
  void require(const std::string& name);  // runs the text of that name, unless it ran already
  // Where that and a script's own `require "name"` find a text: none when there is no such thing.
  using Loader = std::function<std::optional<std::string>(const std::string& name)>;
  void setLoader(Loader loader) { loader_ = std::move(loader); }

  HotObject global(const std::string& name);  // a table that scripts left under this name; none for anything else

  // Classes by full name: "HotScript.Notice.Dialog_Notice/Param". All of them in the order of their definition.
  HotObject type(std::string_view fullName);  // none when there is no such class
  std::vector<HotObject> types();

  HotObject create(std::string_view fullName, std::span<const Value> arguments = {});  // none without the class
  // Methods are found by name and number of arguments, those of the bases too. Without an instance it is a static one.
  Value invoke(std::string_view fullName, std::string_view method, const HotObject& instance = {},
      std::span<const Value> arguments = {});

  static constexpr int kAnyCount = -1;
  HotObject method(const HotObject& object, std::string_view name, int arguments);  // none when there is none
  Value call(const HotObject& function, const HotObject& self, std::span<const Value> arguments);
  Value call(const HotObject& function, std::span<const Value> arguments) { return call(function, {}, arguments); }
  void tell(const HotObject& function, const HotObject& self, std::span<const Value> arguments);  // without an answer

  // Each member goes into the field of its name. Methods are never replaced.
  void fill(const HotObject& object, const Json& members);

  // From what a script gave to be run over several frames: a coroutine, or a function that becomes one.
  static HotObject routine(const Value& script);
  // One step of it: what it waits for, or nothing when it has ended.
  std::optional<Value> resume(const HotObject& routine);

  void tick();     // each frame: a little of the work of freeing what scripts no longer use
  void collect();  // all of it, with rings of script objects and records: takes milliseconds, so do it between scenes

  // For functions that scripts call and that may work for long: fails once the time of the script's call is used up.
  static void checkTime(lua_State* state);
  // For what scripts have the client make: it counts towards their memory until the outermost call ends. Throws when
  // that was too much, or takes too long.
  static void charge(size_t bytes);

  size_t memoryUsed() const { return memoryUsed_; }
  // Ends it, at the latest when its scripts have returned. Its functions do nothing from then on, wherever they wait to
  // be called; who uses its objects gets errors.
  void close();
  bool isOpen() const { return state_ != nullptr; }

private:
  friend class HotObject;
  friend class NativeClasses;
  class Entry;
  struct All;

  explicit Domain(ScriptLimits limits);
  static Domain& of(lua_State* state);
  static void* allocate(void* domain, void* block, size_t oldSize, size_t newSize);
  static void stopScripts();
  static void stop(lua_State* state, lua_Debug* record);
  static int resumeCoroutine(lua_State* state);
  int run(lua_State* coroutine, lua_State* from, int arguments, int& results);

  bool isInstance(lua_State* state, int index);  // of a class; else a class itself, or a plain table of functions
  HotObject keepTop(lua_State* state);           // takes the value on top of the stack
  int referenceOf(const HotObject& object) const;
  void push(lua_State* state, const HotObject& object);  // nil for an empty one
  void release(int reference);
  void releaseWaiting();
  void open();
  // Calls what is kept under this number, with `self` before the arguments if there is one.
  static void callKept(lua_State* state, int function, int self, std::span<const Value> arguments, int results);

  ScriptLimits limits_;
  size_t memoryUsed_ = 0;
  size_t charged_ = 0;   // since the outermost call
  int depth_ = 0;        // calls from outside that are under way
  bool isLeft_ = false;  // nobody holds it any more: it goes when they have ended
  bool isClosing_ = false;
  Watchdog& watchdog_;
  lua_State* state_ = nullptr;
  // The handler of a signal reads these two.
  std::atomic<lua_State*> running_ = nullptr;  // the coroutine that runs, or that called the client
  Domain* outer_ = nullptr;                    // whose script called the client, which then called this one
  std::unique_ptr<NativeClasses> natives_;
  Loader loader_;
  int classes_ = 0, order_ = 0, construct_ = 0;  // what the environment keeps for us

  std::mutex waitingMutex_;  // of what other threads let go of
  std::vector<int> waiting_;
  std::atomic<bool> hasWaiting_ = false;
};

template <class T>
struct Ops;
struct PlainOps;

}  // namespace Ostra

#include "values/Type.h"

namespace Ostra {

template <>
struct Ops<HotObject> : PlainOps {
  static void read(const Json&, HotObject&, Reading& reading) { reading.fault("a script's object can't be read"); }
  static Json write(const HotObject&) { return nullptr; }
  static Value toValue(const HotObject& from) { return from ? Value(std::make_shared<HotObject>(from)) : Value(); }
  static void fromValue(const Value& from, HotObject& to) { to = from ? from.held<HotObject>() : HotObject(); }
};

}  // namespace Ostra
