#include "state/PlayerFeatModel.h"

#include "core/GameConfigManager.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/head_iconTableItem.h"

namespace Ostra {

void PlayerFeatModel::InitByLevel(int32_t level) {
  PlayerFeatLevel = level;
  PlayerFeatLevelTableItem = ExcelData::GetFeat_levelTableItem(std::to_string(level));
}

PlayerHeadModel::PlayerHeadModel(const std::string& headIcon) {
  if (!GameConfigManager::IsGameEditor()) UpdateHeadModel(headIcon);
}

void PlayerHeadModel::UpdateHeadModel(const std::string& headIcon) {
  PlayerHeadIconStr = headIcon;
  HeadTableItem = ExcelData::Gethead_iconTableItem(ExcelData::Hashead_iconListID(headIcon) ? headIcon : "1");
}

FeatSelectHeroModel::FeatSelectHeroModel(int32_t level) : index(level) {
  const std::string listID = std::to_string(level);
  LevelData = ExcelData::HasFeat_levelListID(listID) ? ExcelData::GetFeat_levelTableItem(listID) : nullptr;
}

bool FeatSelectHeroModel::IsCanGet() const { return GameData::PlayerData::Instance().FeatLevel() >= index; }

const MemberTable<PlayerFeatModel> kPlayerFeatModel = Members<&PlayerFeatModel::InitByLevel,
    &PlayerFeatModel::PlayerFeatLevel, &PlayerFeatModel::PlayerFeatLevelTableItem>{};

const MemberTable<PlayerHeadModel> kPlayerHeadModel =
    Members<&PlayerHeadModel::UpdateHeadModel, &PlayerHeadModel::PlayerHeadIconStr, &PlayerHeadModel::HeadTableItem>{};

const MemberTable<FeatSelectHeroModel> kFeatSelectHeroModel =
    Members<&FeatSelectHeroModel::index, &FeatSelectHeroModel::LevelData, &FeatSelectHeroModel::SelectIndex,
        &FeatSelectHeroModel::IsCanGet, &FeatSelectHeroModel::IsGetOver>{};

}  // namespace Ostra
