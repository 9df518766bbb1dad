#pragma once

#include <string>

#include "state/FragmentModel.h"

namespace Ostra {

struct unitTableItem;

class SoldierFragmentModel : public FragmentModel {
public:
  explicit SoldierFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override { return "SoldierFragmentItem"; }

  const unitTableItem* TargetSoldierInfoTable = nullptr;
};

}  // namespace Ostra
