#pragma once

#include <deque>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "interpreter/Lua.h"
#include "interpreter/ScriptDomain.h"
#include "reflection/Type.h"

namespace Ostra {

// Makes the client's classes available to scripts and converts values.
//
// Each class and enumeration that has a table of its members (see MemberTable) is available as native.NAME, with its
// static methods and values. native.NAME{...} creates a record. Scripts can use the members in the table of an object,
// component or record. Callbacks can be called, and a function converts to any callback.
class NativeClasses {
public:
  explicit NativeClasses(ScriptDomain& domain) : domain_(domain) {}
  ~NativeClasses();
  void open(lua_State* state);

  void push(lua_State* state, const Value& value);
  Value read(lua_State* state, int index, int depth = 0);
  static HotObject functionOf(const Value& value);  // the function of a script; empty for anything else
  void collect(lua_State* state);                   // frees everything that scripts no longer use

  // Runs `work` for a script. If it throws, the exception becomes a script error with file and line.
  template <class Work>
  static int guard(lua_State* state, const Work& work) {
    try {
      return work();
    } catch (const LuaException& error) {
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
  // A client object that a script refers to.
  struct ClientObject {
    const Class* of = nullptr;
    void* object = nullptr;
    // Keeps `object` alive, unless it is a service or a static value. Null if `owner` is set.
    AnySharedPointer held;
    Handle owner;  // the scene object or component to which `object` belongs, or `object` itself
    bool isNested = false;
    // For a record: the script functions in its fields.
    std::vector<std::weak_ptr<UntypedFunction>> functions;
  };
  static constexpr size_t kRecordSize = 128;  // estimated bytes of a C++ struct that a script creates or receives

  struct Method {
    const Class* of;
    const Member* member;
    const Type* receiver;  // the class with the method in its table
    std::ptrdiff_t offset;
    int given;     // number of arguments on the stack, including the object
    Method* next;  // next overload of this method; null: there is none
  };
  struct Field {
    const Member* member;
    const Type* type;
    std::ptrdiff_t offset;
    bool isNested;  // a nested record or event: scripts get the original, not a copy
  };
  struct Class {
    const Type* type = nullptr;  // null if the class has no table of members; scripts can then only pass its objects on
    int members = 0, metatable = 0;
    std::deque<Method> methods;
    std::deque<Field> fields;
  };

  const Class& classOf(lua_State* state, const Type* type);
  void addMembers(lua_State* state, Class& to, const Type& from, std::unordered_map<std::string_view, Method*>& known);
  void makeMetatable(lua_State* state, Class& of);
  ClientObject& make(lua_State* state, const Class& of);
  void pushHandle(lua_State* state, Handle handle);
  void pushShared(lua_State* state, const AnySharedPointer& shared);
  void pushJson(lua_State* state, const Json& json);
  Value read(lua_State* state, int index, const std::type_info& wanted);
  Value readTable(lua_State* state, int index, int depth);
  Json readJson(lua_State* state, int index, int depth = 0);
  void storeJsonNote(lua_State* state) const;
  int pushJsonNote(lua_State* state, int index) const;
  static std::string textAt(lua_State* state, int index);
  static Value valueOf(const ClientObject& native);
  static ClientObject* clientObjectAt(lua_State* state, int index);
  static void* addressOf(const ClientObject& native);
  Value callbackOf(HotObject function);
  void rememberCallback(lua_State* state, const Value& function);
  static void restoreFunctions(lua_State* state);

  static NativeClasses& of(lua_State* state) { return *ScriptDomain::of(state).natives_; }
  template <int (*Function)(lua_State*)>
  static int guarded(lua_State* state) {
    return guard(state, [&] { return Function(state); });
  }
  static int callMethod(lua_State* state);
  // Sets `fits` to true when all arguments have been converted. `fits` may be null.
  static int call(lua_State* state, const Method& method, bool* fits);
  static int getMember(lua_State* state);
  static int setMember(lua_State* state);
  static int callCallback(lua_State* state);
  template <void (*Type::EventAccessFunctions::*Change)(void*, const Value&)>
  static int changeListeners(lua_State* state);
  static int areEqual(lua_State* state);
  static int findClass(lua_State* state);
  static int makeRecord(lua_State* state);
  static int print(lua_State* state);
  static int isAlive(lua_State* state);

  ScriptDomain& domain_;
  // All callbacks that call functions of this domain's scripts, and some that were already destroyed. Events of the
  // client may hold them for longer than the domain is open.
  std::vector<std::weak_ptr<UntypedFunction>> callbacks_;
  std::unordered_map<const Type*, std::unique_ptr<Class>> classes_;
  // Lua registry index of a table with the Lua values of scene objects and components, by their ids. So scripts always
  // get the same Lua value for an object.
  int handles_ = 0;
  // Lua registry index of a table. It contains the records with fields in which scripts have stored functions.
  int callbackHolders_ = 0;
  // Lua registry index of a table with details of JSON that Lua tables can't represent: see storeJsonNote.
  int jsonNotes_ = 0;
};

}  // namespace Ostra
