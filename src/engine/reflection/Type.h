#pragma once

#include <atomic>
#include <cstddef>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "values/Json.h"
#include "values/Value.h"

namespace Ostra {

class Type;
struct ComponentClass;
template <class T>
class Global;

template <class T>
const Type& typeOf();

// Offers a field of a global object as a static field of another class. Use it in the table of that class:
//
//   {"Grid_X", ForwardedStaticField<&theGround, &Ground::Grid_X>{}}
template <const auto* global, auto field>
struct ForwardedStaticField {};

// The context of reading JSON data. It stores the current position for messages, and handles faults and references to
// objects. Derived classes can override both.
class ReadContext {
public:
  explicit ReadContext(std::string source) : source_(std::move(source)) {}
  virtual ~ReadContext() = default;

  const std::string& source() const { return source_; }
  std::string place() const;  // for example "Door.json: hinges.2.angle"

  // Logs a wrong field once. The field keeps its value.
  virtual void fault(std::string_view what);
  // Returns whether an object or component has the right type for a reference.
  using Fits = bool (*)(const Referable&);
  // Reads a reference to an object or component by its name, id or path. Only templates can contain references: this
  // class reports a fault. The reader of templates sets `where` after it has read the whole file, because the object
  // may come later in the file.
  virtual void refer(Handle& where, std::string_view name, Fits fits);

  // Adds a key, e.g. "angle", to the position in error messages. Removes it when the KeyScope is destroyed.
  struct KeyScope {
    KeyScope(ReadContext& reading, std::string_view name) : reading(reading) { reading.path_.emplace_back(name); }
    ~KeyScope() { reading.path_.pop_back(); }
    ReadContext& reading;
  };

private:
  std::string source_;
  std::vector<std::string_view> path_;
};

// An entry in the table of a class. It is a field (name, type, offset), a static value (name, type, address) or a
// method.
struct Member {
  using TypeGetter = const Type& (*)();
  using Invoker = Value (*)(void* object, const void* method, std::span<const Value> arguments);

  template <class C, class T>
    requires(!std::is_function_v<T>)
  Member(const char* name, T C::* field)
      : name(name),
        type(&typeOf<std::remove_const_t<T>>),
        offset(std::bit_cast<std::ptrdiff_t>(field)),
        constant(std::is_const_v<T>) {}

  template <class T>
    requires(!std::is_function_v<T>)
  Member(const char* name, T* value)
      : name(name), type(&typeOf<std::remove_const_t<T>>), classWide(value), constant(std::is_const_v<T>) {}
  template <class T>
  Member(const char* name, Global<T>* value) : Member(name, static_cast<const Global<T>*>(value)) {}
  template <class T>
  Member(const char* name, const Global<T>* value)  // each world has its own value
      : name(name),
        type(&typeOf<T>),
        classWide(value),
        inWorld([](const void* global) -> void* { return &**static_cast<const Global<T>*>(global); }) {}
  template <const auto* global, auto field>
  Member(const char* name, ForwardedStaticField<global, field>)
      : name(name),
        type(&typeOf<std::remove_reference_t<decltype((**global).*field)>>),
        classWide(global),
        inWorld([](const void*) -> void* { return &((**global).*field); }) {}

  template <class R, class C, class... A>
  Member(const char* name, R (C::*method)(A...));
  template <class R, class C, class... A>
  Member(const char* name, R (C::*method)(A...) const);
  // For static functions. If the function returns a reference to an object that isn't const, e.g. a service, callers
  // get the object itself, not a copy.
  template <class R, class... A>
  Member(const char* name, R (*function)(A...));

  bool isMethod() const { return invoke != nullptr; }

  std::string_view name;
  TypeGetter type = nullptr;
  std::ptrdiff_t offset = 0;
  const void* classWide = nullptr;  // for a static value: the address of the variable; else null
  // For a Global or a ForwardedStaticField: returns the address of the value in the current world. Else null.
  void* (*inWorld)(const void* classWide) = nullptr;
  // Returns the address of a static value. For a Global, this is the value of the current world.
  void* place() const { return inWorld ? inWorld(classWide) : const_cast<void*>(classWide); }

  bool constant = false;

  Invoker invoke = nullptr;
  alignas(8) std::byte method[16] = {};  // the pointer to the method or static function
  // For a method: the type of its result, then the types of its parameters.
  const std::type_info* const* signature = nullptr;
  int arguments = 0;
  bool isStatic = false;  // a static method
};

struct EnumMember {
  template <class E>
    requires std::is_enum_v<E>
  EnumMember(const char* name, E value) : name(name), value(static_cast<int64_t>(value)) {}
  std::string_view name;
  int64_t value;
};

// Operations on values of a type that is only known at run time. TypeConverters.h implements them for each kind of
// type. Registered classes also have a table of their members: see MemberTable.
class Type {
public:
  virtual ~Type() = default;
  Type(const Type&) = delete;

  const std::string& name() const { return name_; }
  const std::type_info& info() const { return info_; }

  virtual std::shared_ptr<void> make() const = 0;  // creates a value; null if the type has no default constructor
  virtual bool copies() const = 0;                 // whether the type has a copy constructor
  virtual void assign(void* to, const void* from) const = 0;
  virtual bool equal(const void* a, const void* b) const = 0;
  virtual void read(const Json& from, void* to, ReadContext& reading) const = 0;
  virtual Json write(const void* from) const = 0;
  virtual Value toValue(const void* from) const = 0;
  virtual void fromValue(const Value& from, void* to) const = 0;  // throws if the value doesn't fit
  // Calls `visit` for the handles in the value, also in lists, maps and nested records. Some types aren't searched,
  // e.g. sets and Value: see TypeConverters.h.
  using VisitHandle = void (*)(Handle& handle, void* context);
  virtual void visitHandles(void* value, VisitHandle visit, void* context) const = 0;
  virtual bool holdsHandles() const = 0;

  // Access to the entries of a vector or array. A shared_ptr to a record counts as a list with 0 or 1 entries. For
  // types without such access, e.g. sets and pointers to const records, entries() returns null.
  struct ListFunctions {
    const Type& (*type)();
    size_t (*count)(const void* holder);
    void* (*at)(void* holder, size_t index);
    void (*resize)(void* holder, size_t count);
    bool isPointer;
  };
  virtual const ListFunctions* entries() const = 0;

  // Access to a callback or an event. For other types, calling() returns null.
  struct EventAccessFunctions {
    void (*call)(const void* what, std::span<const Value> arguments);
    void (*add)(void* event, const Value& listener);  // add, remove and set are for events only
    void (*remove)(void* event, const Value& listener);
    void (*set)(void* event, const Value& listener);  // replaces all listeners; None removes them
  };
  virtual const EventAccessFunctions* calling() const = 0;

  // The next functions are for types that are classes.
  bool hasMemberTable() const { return named(name_) == this && enumMembers_.empty(); }
  const Type* base() const { return base_ ? &base_() : nullptr; }
  const std::vector<Member>& ownMembers() const { return members_; }
  const std::vector<const Member*>& fields() const;  // inherited fields come first
  const Member* field(std::string_view name) const;
  const Member* method(std::string_view name, int arguments = -1) const;
  // Returns the address of a field in an object of this type. The field may be inherited.
  void* find(void* object, const Member& field) const;
  const void* find(const void* object, const Member& field) const { return find(const_cast<void*>(object), field); }
  // Returns the part of an object that has the type `wanted`. This is the object itself or a registered base class.
  // Null if there is none.
  void* part(void* object, const Type& wanted) const;
  Value get(const void* object, std::string_view field) const;  // None for an unknown field
  Value call(void* object, std::string_view method, std::span<const Value> arguments) const;
  bool equalFields(const void* a, const void* b) const;
  void assignFields(void* to, const void* from) const;
  void readFields(const JsonObject& from, void* to, ReadContext& reading) const;
  void setFields(const Value& from, void* to) const;  // from a map; throws if a field is unknown or can't be set

  // Calls `visit` for the handles in all fields of an object of this class.
  void visitFields(void* object, VisitHandle visit, void* context) const;
  // Returns whether any field contains a handle. A record may contain a list of its own type. This function is then
  // called while its result is still being computed, and returns true to be safe.
  bool anyFieldHoldsHandles() const { return fieldIndex_.isBeingMade || !fieldIndex().handles.empty(); }

  // For types that are enumerations.
  const std::vector<EnumMember>& enumMembers() const { return enumMembers_; }

  // Returns null for types that aren't component classes.
  const ComponentClass* component() const { return component_; }

  // Returns a registered class or enumeration (see MemberTable) by its full name without "Ostra::"; null if unknown.
  static const Type* named(std::string_view name);
  static const std::vector<const Type*>& all();  // all registered classes and enumerations, in no particular order
  // Returns the type of a registered class or enumeration, or of a callback or event that was converted to a Value.
  // Null for other types.
  static const Type* of(const std::type_info& info);

protected:
  explicit Type(const std::type_info& info) : name_(readableTypeName(info)), info_(info) {}

private:
  friend struct TypeRegistration;

  // Calls `visit` for the class's own members, then for those of its base classes. Stops and returns true as soon as
  // `visit` returns true.
  template <class Visit>
  bool walk(const Visit& visit) const;

  // Computed at the first use, because some classes register their members later than others during start-up.
  struct FieldIndex {
    std::once_flag made;
    std::atomic<bool> isBeingMade = false;
    std::vector<const Member*> fields;
    std::unordered_map<std::string_view, const Member*> byName;
    // Offsets and types of the fields that contain handles.
    std::vector<std::pair<std::ptrdiff_t, const Type*>> handles;
  };
  const FieldIndex& fieldIndex() const;
  mutable FieldIndex fieldIndex_;

  std::string name_;
  const std::type_info& info_;
  Member::TypeGetter base_ = nullptr;
  std::ptrdiff_t baseOffset_ = 0;
  std::vector<Member> members_;
  std::vector<EnumMember> enumMembers_;

protected:
  const ComponentClass* component_ = nullptr;
};

}  // namespace Ostra

#include "reflection/TypeConverters.h"
