#pragma once

#include <string>

#include "core/Singletons.h"
#include "state/PlayerFragmentData.h"

namespace Ostra {

struct unitTableItem;

class SoldierFragmentModel : public FragmentModel {
public:
  explicit SoldierFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override { return "SoldierFragmentItem"; }

  const unitTableItem* TargetSoldierInfoTable = nullptr;
};

namespace GameData {

class PlayerSoldierFragmentData : public PlayerFragmentData<SoldierFragmentModel, FragmentType::Soldier>,
                                  public Singleton<PlayerSoldierFragmentData> {};

}  // namespace GameData

}  // namespace Ostra
