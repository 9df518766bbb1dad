#include "state/PrivilegeManager.h"

#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/TequanTableItem.h"
#include "values/Type.h"

namespace Ostra {

int32_t PrivilegeManager::GetValue(const std::string& listID) {
  const TequanTableItem* const row = player().privilege() > 0 ? ExcelData::GetTequanDic().find(listID) : nullptr;
  return row ? toInt(row->Num) : 0;
}

const Described<PrivilegeManager> kPrivilegeManager = Members<&PrivilegeManager::GetValue>{};

}  // namespace Ostra
