#pragma once

#include <deque>
#include <exception>
#include <lua.hpp>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "interpreter/Domain.h"
#include "values/Type.h"

namespace Ostra {

// The client's things as scripts see them, and values on their way in and out.
//
// Scripts reach each described class and enumeration as native.NAME: its static methods and values, and
// native.NAME{...} makes a record. Objects, components and records come as objects with their described members.
// Callbacks can be called; a function fits any callback.
class NativeClasses {
public:
  explicit NativeClasses(Domain& domain) : domain_(domain) {}
  void open(lua_State* state);

  void push(lua_State* state, const Value& value);
  Value read(lua_State* state, int index, int depth = 0);
  static HotObject functionOf(const Value& value);  // of a script; none for anything else
  void collect(lua_State* state);                   // frees all that scripts no longer use

  // For functions that scripts call: what they throw becomes an error of the script, with file and line.
  template <class Work>
  static int guard(lua_State* state, const Work& work) {
    try {
      return work();
    } catch (const ScriptError& error) {
      lua_pushstring(state, error.what());
    } catch (const std::exception& error) {
      luaL_where(state, 1);
      lua_pushstring(state, error.what());
      lua_concat(state, 2);
    }
    return lua_error(state);
  }
  static std::optional<std::string> load(lua_State* state, const std::string& name);

private:
  struct Class;
  // An object of the client in the hands of a script.
  struct Native {
    const Class* of = nullptr;
    void* object = nullptr;
    SharedObject held;  // itself, or the record that it is a part of
    Handle owner;       // the object or component of the world that it is, or is a part of
    bool isPart = false;
    std::vector<std::weak_ptr<ValueFunction>> functions;  // of scripts, which they set as callbacks of this record
  };
  static constexpr size_t kRecordSize = 128;  // roughly: what one costs the client beside its texts and lists

  struct Method {
    const Class* of;
    const Member* member;
    const Type* receiver;  // the base that brings it
    std::ptrdiff_t offset;
    int given;     // arguments on the stack, the object too
    Method* next;  // the same name with another number of arguments
  };
  struct Field {
    const Member* member;
    const Type* type;
    std::ptrdiff_t offset;
    bool isPart;  // a record or event inside: it is handed out itself instead of a copy
  };
  struct Class {
    const Type* type = nullptr;  // none for what no table describes: scripts can only hand it on
    int members = 0, metatable = 0;
    std::deque<Method> methods;
    std::deque<Field> fields;
  };

  const Class& classOf(lua_State* state, const Type* type);
  void addMembers(lua_State* state, Class& to, const Type& from, std::unordered_map<std::string_view, Method*>& known);
  void makeMetatable(lua_State* state, Class& of);
  Native& make(lua_State* state, const Class& of);
  void pushHandle(lua_State* state, Handle handle);
  void pushShared(lua_State* state, const SharedObject& shared);
  void pushJson(lua_State* state, const Json& json);
  Value read(lua_State* state, int index, const std::type_info& wanted);
  Value readTable(lua_State* state, int index, int depth);
  Json readJson(lua_State* state, int index, int depth = 0);
  void keepNote(lua_State* state) const;
  int pushNote(lua_State* state, int index) const;
  static std::string textAt(lua_State* state, int index);
  static Value valueOf(const Native& native);
  static Native* nativeAt(lua_State* state, int index);
  static void* placeOf(const Native& native);
  void noteCallback(lua_State* state, const Value& function);
  static void giveBack(lua_State* state);

  static NativeClasses& of(lua_State* state) { return *Domain::of(state).natives_; }
  template <int (*Function)(lua_State*)>
  static int guarded(lua_State* state) {
    return guard(state, [&] { return Function(state); });
  }
  static int callMethod(lua_State* state);
  static int call(lua_State* state, const Method& method, bool* fits);  // fits: the arguments did
  static int getMember(lua_State* state);
  static int setMember(lua_State* state);
  static int callCallback(lua_State* state);
  template <void (*Type::Calling::*Change)(void*, const Value&)>
  static int changeListeners(lua_State* state);
  static int areEqual(lua_State* state);
  static int findClass(lua_State* state);
  static int makeRecord(lua_State* state);
  static int print(lua_State* state);
  static int isAlive(lua_State* state);

  Domain& domain_;
  std::unordered_map<const Type*, std::unique_ptr<Class>> classes_;
  int handles_ = 0;          // those that scripts hold, by id: the same object is the same value each time
  int callbackHolders_ = 0;  // records with functions of scripts in them
  int notesOfJson_ = 0;      // what tables can't say of the JSON that they come from: see keepNote
};

}  // namespace Ostra
