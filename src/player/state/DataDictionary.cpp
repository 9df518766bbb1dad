#include "state/DataDictionary.h"

#include "reflection/Type.h"

namespace Ostra::GameData {

const EnumTable<DataOperateResult> kDataOperateResult = Members<DataOperateResult::Error, DataOperateResult::Success,
    DataOperateResult::HasItem, DataOperateResult::NoFind>{};

}  // namespace Ostra::GameData
