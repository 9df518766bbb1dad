#include "core/XmlUtil.h"

#include <iterator>
#include <pugixml.hpp>
#include <sstream>

#include "world/Log.h"

namespace Ostra::GenUtil::Util {

namespace {

constexpr int kMaxDepth = 100;                // maximum nesting of elements
constexpr const char* kListElement = "item";  // name of the elements that contain the entries of a list

bool isText(const Type& type) { return type.info() == typeid(std::string); }

void checkDepth(int depth) {
  if (depth > kMaxDepth) throw Error("The XML is more than {} elements deep", kMaxDepth);
}

void write(pugi::xml_node to, const Type& type, void* value, int depth = 0) {
  checkDepth(depth);
  if (const Type::ListFunctions* entries = type.entries()) {
    for (size_t i = 0; i < entries->count(value); ++i)
      write(entries->isPointer ? to : to.append_child(kListElement), entries->type(), entries->at(value, i), depth + 1);
  } else if (type.hasMemberTable()) {
    for (const Member* field : type.fields()) {
      if (field->classWide) continue;
      void* const held = type.find(value, *field);
      const Type::ListFunctions* const entries = field->type().entries();
      // A null pointer has no element.
      if (entries && entries->isPointer && entries->count(held) == 0) continue;
      write(to.append_child(std::string(field->name).c_str()), field->type(), held, depth + 1);
    }
  } else {
    to.text().set(jsonText(type.write(value)).c_str());
  }
}

void read(pugi::xml_node from, const Type& type, void* value, ReadContext& reading, int depth = 0) {
  checkDepth(depth);
  if (const Type::ListFunctions* entries = type.entries()) {
    if (entries->isPointer) {
      entries->resize(value, 1);
      return read(from, entries->type(), entries->at(value, 0), reading, depth + 1);
    }
    const auto items = from.children(kListElement);
    entries->resize(value, static_cast<size_t>(std::distance(items.begin(), items.end())));
    size_t i = 0;
    for (const pugi::xml_node item : items) read(item, entries->type(), entries->at(value, i++), reading, depth + 1);
  } else if (type.hasMemberTable()) {
    for (const Member* field : type.fields())
      if (const pugi::xml_node child = from.child(std::string(field->name).c_str()); child && !field->classWide)
        read(child, field->type(), type.find(value, *field), reading, depth + 1);
  } else {
    const char* const text = from.text().get();
    type.read(isText(type) ? Json(text) : parseJson(text, from.name()), value, reading);
  }
}

std::string rootName(const Type& type) { return type.name().substr(type.name().rfind(':') + 1); }

}  // namespace

std::optional<std::string> XmlUtil::Serializer(const void* object, const Type& type) {
  try {
    pugi::xml_document document;
    write(document.append_child(rootName(type).c_str()), type, const_cast<void*>(object));
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return std::nullopt;
  }
}

std::shared_ptr<void> XmlUtil::Deserialize(const std::string& text, const Type& type) {
  try {
    pugi::xml_document document;
    constexpr unsigned int kKeepWhitespace = pugi::parse_cdata | pugi::parse_escapes | pugi::parse_ws_pcdata_single;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size(), kKeepWhitespace);
    if (!result) throw Error("The XML is invalid at byte {}: {}", result.offset, result.description());
    const pugi::xml_node root = document.child(rootName(type).c_str());
    if (!root) throw Error("Reading XML: there is no element {}", rootName(type));
    const std::shared_ptr<void> object = type.make();
    ReadContext reading("XML");
    read(root, type, object.get(), reading);
    return object;
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return nullptr;
  }
}

std::shared_ptr<void> XmlUtil::Deserialize(std::istream& stream, const Type& type) {
  return Deserialize(std::string(std::istreambuf_iterator<char>(stream), {}), type);
}

}  // namespace Ostra::GenUtil::Util
