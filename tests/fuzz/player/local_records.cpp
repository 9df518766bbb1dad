#include "FuzzTarget.h"
#include "state/LocalRecords.h"

// A record that can be read, at least in part, must stay the same after writing and reading.
void Ostra::tryBytes(std::string_view bytes) {
  using LocalData::SubLocalData::EditModelItem, LocalData::SubLocalData::NewStatusItem;
  const Json json = parseJson(bytes, "fuzz");
  const auto pass = [&]<class T>(T) {
    const auto read = [](const Json& from) {
      T record;
      ReadContext reading("fuzz");
      typeOf<T>().read(from, &record, reading);
      return typeOf<T>().write(&record);
    };
    const Json once = read(json);
    if (read(once) != once) __builtin_trap();
  };
  pass(EditModelItem());
  pass(NewStatusItem());
}
