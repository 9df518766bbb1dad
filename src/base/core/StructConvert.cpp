#include "core/StructConvert.h"

#include <typeindex>
#include <unordered_map>

#include "core/ByteBuffer.h"

namespace Ostra {

namespace {

constexpr int kMaxDepth = 100;  // maximum nesting of objects

struct PrimitiveCodec {
  void (*write)(ByteBuffer_Writer& writer, const void* value);
  void (*read)(ByteBuffer_Reader& reader, void* value);
};

template <class T>
constexpr PrimitiveCodec kNumber = {
    [](ByteBuffer_Writer& writer, const void* value) { writer.Write(*static_cast<const T*>(value)); },
    [](ByteBuffer_Reader& reader, void* value) { *static_cast<T*>(value) = reader.Read<T>(); },
};

template <class... T>
std::unordered_map<std::type_index, PrimitiveCodec> numberPrimitives() {
  return {{typeid(T), kNumber<T>}...};
}

const PrimitiveCodec* primitive(const Type& type) {
  static const auto known = [] {
    auto all = numberPrimitives<bool, float, double, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t,
        uint64_t>();
    all[typeid(std::string)] = {
        [](ByteBuffer_Writer& writer, const void* value) { writer.Write(*static_cast<const std::string*>(value)); },
        [](ByteBuffer_Reader& reader, void* value) { *static_cast<std::string*>(value) = reader.ReadString(); },
    };
    return all;
  }();
  const auto found = known.find(type.info());
  return found == known.end() ? nullptr : &found->second;
}

// Visits all data of an object in a fixed order, so that reading uses the same order as writing. `Side` is the writer
// or the reader.
template <class Side>
struct FieldVisitor {
  Side& side;
  bool usesNullFlags;
  int depth = 0;

  void value(const Type& type, void* value) {
    if (const PrimitiveCodec* known = primitive(type)) return side.primitive(*known, value);
    if (!type.enumMembers().empty()) return side.enumeration(type, value);
    if (const Type::ListFunctions* entries = type.entries()) {
      if (entries->isPointer) return pointer(*entries, value);
      side.count(*entries, value);
      for (size_t i = 0; i < entries->count(value); ++i) this->value(entries->type(), entries->at(value, i));
      return;
    }
    if (usesNullFlags) side.notNullFlag();
    fields(type, value);
  }

  void pointer(const Type::ListFunctions& entries, void* pointer) {
    if (side.pointsToObject(entries, pointer, usesNullFlags)) fields(entries.type(), entries.at(pointer, 0));
  }

  void fields(const Type& type, void* object) {
    if (!type.hasMemberTable()) throw Error("不支持转换的类型:{}", type.name());
    if (++depth > kMaxDepth)
      throw Error("{} contains objects that are nested more than {} levels deep", type.name(), kMaxDepth);
    for (const Member* field : type.fields())
      if (!field->constant) value(field->type(), type.find(object, *field));
    --depth;
  }
};

struct StructWriter {
  ByteBuffer_Writer writer;

  void primitive(const PrimitiveCodec& known, const void* value) { known.write(writer, value); }
  void enumeration(const Type& type, const void* value) {
    writer.Write(static_cast<int32_t>(type.write(value).as_int64()));
  }
  void count(const Type::ListFunctions& entries, const void* list) {
    writer.Write(static_cast<int32_t>(entries.count(list)));
  }
  void notNullFlag() { writer.Write(true); }
  bool pointsToObject(const Type::ListFunctions& entries, const void* pointer, bool usesNullFlags) {
    const bool there = entries.count(pointer) != 0;
    if (usesNullFlags)
      writer.Write(there);
    else if (!there)
      throw Error("A {} is null, but nulls can't be written", entries.type().name());
    return there;
  }
};

struct StructReader {
  ByteBuffer_Reader reader;

  void primitive(const PrimitiveCodec& known, void* value) { known.read(reader, value); }
  void enumeration(const Type& type, void* value) {
    ReadContext reading("StructConvert");
    type.read(Json(int64_t{reader.ReadInt32()}), value, reading);
  }
  void count(const Type::ListFunctions& entries, void* list) {
    const int32_t count = reader.ReadInt32();
    if (count < 0 || static_cast<size_t>(count) > reader.left())
      throw Error("{} entries don't fit into the remaining {} bytes", count, reader.left());
    entries.resize(list, static_cast<size_t>(count));
  }
  void notNullFlag() {
    if (!reader.ReadBoolean()) throw Error("The binary data has no value for a required object");
  }
  bool pointsToObject(const Type::ListFunctions& entries, void* pointer, bool usesNullFlags) {
    const bool there = !usesNullFlags || reader.ReadBoolean();
    entries.resize(pointer, there);
    return there;
  }
};

}  // namespace

std::optional<std::string> StructConvert::ToBytes(const Type& type, const void* object, bool isReadWriteNullClassFlag) {
  try {
    StructWriter writing;
    FieldVisitor<StructWriter>{writing, isReadWriteNullClassFlag}.value(type, const_cast<void*>(object));
    return writing.writer.ToBytesAndClose();
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return std::nullopt;
  }
}

std::shared_ptr<void> StructConvert::ToStruct(const Type& type, std::string_view bytes, bool isReadWriteNullClassFlag) {
  try {
    StructReader reading{ByteBuffer_Reader(bytes)};
    if (isReadWriteNullClassFlag && type.hasMemberTable() && bytes.starts_with('\0')) return nullptr;
    const std::shared_ptr<void> object = CreateInstance(type);
    FieldVisitor<StructReader>{reading, isReadWriteNullClassFlag}.value(type, object.get());
    return object;
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return nullptr;
  }
}

}  // namespace Ostra
