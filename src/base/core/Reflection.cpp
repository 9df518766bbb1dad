#include "core/Reflection.h"

#include <charconv>

#include "core/LetterCase.h"
#include "core/StableSort.h"

namespace Ostra {

namespace {

std::string_view trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(' ');
  return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

}  // namespace

std::vector<EnumMember> EnumHelper::GetMembers(const Type& type) {
  std::vector<EnumMember> members = type.enumMembers();
  stableSort(members, [](const EnumMember& a, const EnumMember& b) {
    return static_cast<uint64_t>(a.value) < static_cast<uint64_t>(b.value);
  });
  return members;
}

std::string EnumHelper::GetName(const Type& type, int64_t value) {
  const auto found = std::ranges::find(type.enumMembers(), value, &EnumMember::value);
  return found == type.enumMembers().end() ? "" : std::string(found->name);
}

int64_t EnumHelper::Parse(const Type& type, std::string_view text, Case letters) {
  int64_t value = 0;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(',', start), text.size());
    const std::string_view name = trimmed(text.substr(start, end - start));
    start = end + 1;

    const auto found = std::ranges::find_if(type.enumMembers(), [&](const EnumMember& member) {
      return member.name == name || (letters == Case::Ignored && equalIgnoringCase(member.name, name));
    });
    int64_t number = 0;
    if (found != type.enumMembers().end())
      number = found->value;
    else if (const auto parsed = std::from_chars(name.data(), name.data() + name.size(), number);
        name.empty() || parsed.ec != std::errc() || parsed.ptr != name.data() + name.size())
      throw Error("Reading a {}: there is no '{}'", type.name(), name);
    value |= number;
  }
  return value;
}

std::vector<const Type*> AssemblyHelper::GetTypesByBaseClassType(const Type& base) {
  std::vector<const Type*> types;
  for (const Type* type : Type::all())
    if (type->base() == &base) types.push_back(type);
  std::ranges::sort(types, {}, &Type::name);  // the same order in every run
  return types;
}

Value AssemblyHelper::ReflectProperty(const Type& type, void* object, std::string_view name) {
  return type.method(name, 0) ? type.call(object, name, {}) : Value();
}

std::vector<Value> AssemblyHelper::GetClassFieldValues(const Type& type, const void* object) {
  std::vector<Value> values;
  for (const Member* field : type.fields()) values.push_back(field->type().toValue(type.find(object, *field)));
  return values;
}

std::vector<std::optional<std::string>> AssemblyHelper::ToArray(const std::vector<Value>& values) {
  std::vector<std::optional<std::string>> texts;
  for (const Value& value : values)
    texts.push_back(value.is<std::string>() ? std::optional(value.as<std::string>()) : std::nullopt);
  return texts;
}

void AssemblyHelper::CopyToValue(const Type& sourceType, const void* source, const Type& targetType, void* target) {
  for (const Member* to : targetType.fields()) {
    const Member* from = to->classWide ? nullptr : sourceType.field(to->name);
    if (!from || from->classWide) continue;
    const void* value = sourceType.find(source, *from);
    void* place = targetType.find(target, *to);
    if (&from->type() == &to->type())
      to->type().assign(place, value);
    else
      to->type().fromValue(from->type().toValue(value), place);
  }
}

}  // namespace Ostra
