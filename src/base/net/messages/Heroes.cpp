#include "net/messages/Heroes.h"

#include "reflection/Type.h"

namespace Ostra {

const EnumTable<HeroRecruitKind> kHeroRecruitKind =
    Members<HeroRecruitKind::Normal, HeroRecruitKind::Large, HeroRecruitKind::Preferential, HeroRecruitKind::Soul>{};

const MemberTable<UpgradeResult> kUpgradeResult = Members<&UpgradeResult::state>{};
const MemberTable<C2S_Hanger_Add_Lineup> kC2S_Hanger_Add_Lineup =
    Members<&C2S_Hanger_Add_Lineup::lineup, &C2S_Hanger_Add_Lineup::heroId, &C2S_Hanger_Add_Lineup::x,
        &C2S_Hanger_Add_Lineup::y, &C2S_Hanger_Add_Lineup::attackIndex>{};
const MemberTable<C2S_Hanger_Update_Lineup> kC2S_Hanger_Update_Lineup = Members<&C2S_Hanger_Update_Lineup::lineup,
    &C2S_Hanger_Update_Lineup::upHeroId, &C2S_Hanger_Update_Lineup::downHeroId, &C2S_Hanger_Update_Lineup::x,
    &C2S_Hanger_Update_Lineup::y, &C2S_Hanger_Update_Lineup::attackIndex>{};
const MemberTable<C2S_Hanger_Replace_Lineup> kC2S_Hanger_Replace_Lineup =
    Members<&C2S_Hanger_Replace_Lineup::lineup, &C2S_Hanger_Replace_Lineup::heroId,
        &C2S_Hanger_Replace_Lineup::otherLineup, &C2S_Hanger_Replace_Lineup::otherHeroId, &C2S_Hanger_Replace_Lineup::x,
        &C2S_Hanger_Replace_Lineup::y, &C2S_Hanger_Replace_Lineup::attackIndex>{};
const MemberTable<C2S_Hanger_Remove_Lineup> kC2S_Hanger_Remove_Lineup =
    Members<&C2S_Hanger_Remove_Lineup::lineup, &C2S_Hanger_Remove_Lineup::heroId>{};
const MemberTable<C2S_Hanger_OneClick_Lineup> kC2S_Hanger_OneClick_Lineup = {};
const MemberTable<C2S_Hanger_Use_Spell> kC2S_Hanger_Use_Spell =
    Members<&C2S_Hanger_Use_Spell::place, &C2S_Hanger_Use_Spell::codeName>{};
const MemberTable<C2S_Hanger_Add_Unit::Soldier> kC2S_Hanger_Add_Unit_Soldier =
    Members<&C2S_Hanger_Add_Unit::Soldier::slot, &C2S_Hanger_Add_Unit::Soldier::soldierId>{};
const MemberTable<C2S_Hanger_Add_Unit> kC2S_Hanger_Add_Unit =
    Members<&C2S_Hanger_Add_Unit::heroId, &C2S_Hanger_Add_Unit::soldiers>{};
const MemberTable<C2S_Hanger_Update_Unit> kC2S_Hanger_Update_Unit =
    Members<&C2S_Hanger_Update_Unit::heroId, &C2S_Hanger_Update_Unit::slot, &C2S_Hanger_Update_Unit::soldierId>{};
const MemberTable<C2S_Hanger_Remove_Unit> kC2S_Hanger_Remove_Unit =
    Members<&C2S_Hanger_Remove_Unit::heroId, &C2S_Hanger_Remove_Unit::soldierId>{};
const MemberTable<C2S_Hanger_Add_Equipment> kC2S_Hanger_Add_Equipment = Members<&C2S_Hanger_Add_Equipment::heroId,
    &C2S_Hanger_Add_Equipment::slot, &C2S_Hanger_Add_Equipment::equipmentId>{};
const MemberTable<C2S_Hanger_Update_Equipment> kC2S_Hanger_Update_Equipment =
    Members<&C2S_Hanger_Update_Equipment::heroId, &C2S_Hanger_Update_Equipment::slot,
        &C2S_Hanger_Update_Equipment::equipmentId>{};
const MemberTable<C2S_Hanger_Remove_Equipment> kC2S_Hanger_Remove_Equipment =
    Members<&C2S_Hanger_Remove_Equipment::heroId, &C2S_Hanger_Remove_Equipment::equipmentId>{};
const MemberTable<C2S_Forge_Equipment_Upgrade> kC2S_Forge_Equipment_Upgrade =
    Members<&C2S_Forge_Equipment_Upgrade::equipmentId, &C2S_Forge_Equipment_Upgrade::levels>{};
const MemberTable<C2S_Forge_Equipment_Advanced> kC2S_Forge_Equipment_Advanced =
    Members<&C2S_Forge_Equipment_Advanced::equipmentId>{};
const MemberTable<C2S_Forge_Equipment_Speciality_Refresh> kC2S_Forge_Equipment_Speciality_Refresh =
    Members<&C2S_Forge_Equipment_Speciality_Refresh::equipmentId>{};
const MemberTable<C2S_Forge_Equipment_Speciality_Lock> kC2S_Forge_Equipment_Speciality_Lock =
    Members<&C2S_Forge_Equipment_Speciality_Lock::equipmentId, &C2S_Forge_Equipment_Speciality_Lock::specialityId,
        &C2S_Forge_Equipment_Speciality_Lock::isLocked>{};
const MemberTable<C2S_Trainhero_Train_Hero> kC2S_Trainhero_Train_Hero =
    Members<&C2S_Trainhero_Train_Hero::kind, &C2S_Trainhero_Train_Hero::isFree>{};
const MemberTable<C2S_Trainhero_Train_Hero_10> kC2S_Trainhero_Train_Hero_10 =
    Members<&C2S_Trainhero_Train_Hero_10::kind>{};
const MemberTable<C2S_Trainhero_Train_Hero_Upgrade> kC2S_Trainhero_Train_Hero_Upgrade =
    Members<&C2S_Trainhero_Train_Hero_Upgrade::heroId, &C2S_Trainhero_Train_Hero_Upgrade::levels>{};
const MemberTable<C2S_Trainhero_Train_Hero_Advanced> kC2S_Trainhero_Train_Hero_Advanced =
    Members<&C2S_Trainhero_Train_Hero_Advanced::heroId>{};
const MemberTable<C2S_Trainhero_Train_Hero_Tupo> kC2S_Trainhero_Train_Hero_Tupo =
    Members<&C2S_Trainhero_Train_Hero_Tupo::heroId>{};
const MemberTable<C2S_Trainhero_Train_Hero_Lock> kC2S_Trainhero_Train_Hero_Lock =
    Members<&C2S_Trainhero_Train_Hero_Lock::heroId, &C2S_Trainhero_Train_Hero_Lock::isLocked>{};
const MemberTable<C2S_Trainhero_Train_Hero_Rebirth> kC2S_Trainhero_Train_Hero_Rebirth =
    Members<&C2S_Trainhero_Train_Hero_Rebirth::heroId, &C2S_Trainhero_Train_Hero_Rebirth::kind>{};
const MemberTable<C2S_Trainhero_Train_Hero_Awaken> kC2S_Trainhero_Train_Hero_Awaken =
    Members<&C2S_Trainhero_Train_Hero_Awaken::heroId, &C2S_Trainhero_Train_Hero_Awaken::levels>{};
const MemberTable<C2S_Trainhero_Train_Hero_Resolve> kC2S_Trainhero_Train_Hero_Resolve =
    Members<&C2S_Trainhero_Train_Hero_Resolve::heroId>{};
const MemberTable<C2S_Trainhero_Train_Hero_Upgrade_Majia> kC2S_Trainhero_Train_Hero_Upgrade_Majia =
    Members<&C2S_Trainhero_Train_Hero_Upgrade_Majia::heroId, &C2S_Trainhero_Train_Hero_Upgrade_Majia::levels>{};
const MemberTable<C2S_Hero_Mastery_Upgrade> kC2S_Hero_Mastery_Upgrade = Members<&C2S_Hero_Mastery_Upgrade::heroId,
    &C2S_Hero_Mastery_Upgrade::masteryKey, &C2S_Hero_Mastery_Upgrade::type, &C2S_Hero_Mastery_Upgrade::num>{};
const MemberTable<C2S_Hero_FosterSlot_Lignten> kC2S_Hero_FosterSlot_Lignten =
    Members<&C2S_Hero_FosterSlot_Lignten::heroId, &C2S_Hero_FosterSlot_Lignten::slot>{};
const MemberTable<C2S_Hero_FosterStair_Upgrade> kC2S_Hero_FosterStair_Upgrade =
    Members<&C2S_Hero_FosterStair_Upgrade::heroId>{};
const MemberTable<C2S_Hero_Potential_Refresh> kC2S_Hero_Potential_Refresh =
    Members<&C2S_Hero_Potential_Refresh::heroId>{};
const MemberTable<C2S_Hero_Potential_UseOrNot> kC2S_Hero_Potential_UseOrNot =
    Members<&C2S_Hero_Potential_UseOrNot::heroId, &C2S_Hero_Potential_UseOrNot::isUsed>{};
const MemberTable<C2S_Unit_Evolution> kC2S_Unit_Evolution = Members<&C2S_Unit_Evolution::soldierIds>{};
const MemberTable<C2S_Unit_Draft> kC2S_Unit_Draft = Members<&C2S_Unit_Draft::listID>{};
const MemberTable<C2S_Unit_Draft_Reward> kC2S_Unit_Draft_Reward = {};
const MemberTable<C2S_Unit_Upgrade> kC2S_Unit_Upgrade =
    Members<&C2S_Unit_Upgrade::soldierId, &C2S_Unit_Upgrade::levels>{};
const MemberTable<C2S_Unit_Speciality_Refresh> kC2S_Unit_Speciality_Refresh =
    Members<&C2S_Unit_Speciality_Refresh::soldierId>{};
const MemberTable<C2S_USEREXINFO_UPGRADE> kC2S_USEREXINFO_UPGRADE = {};
const MemberTable<C2S_USEREXINFO_REWARD_GET> kC2S_USEREXINFO_REWARD_GET =
    Members<&C2S_USEREXINFO_REWARD_GET::select_index>{};
const MemberTable<QuestionRewards> kQuestionRewards =
    Members<&QuestionRewards::answer1Req, &QuestionRewards::answer2Req, &QuestionRewards::req>{};
const MemberTable<C2S_USEREXINFO_REWARD> kC2S_USEREXINFO_REWARD =
    Members<&C2S_USEREXINFO_REWARD::index, &C2S_USEREXINFO_REWARD::select_index>{};
const MemberTable<C2S_USEREXINFO_TALENT_LIGNTEN> kC2S_USEREXINFO_TALENT_LIGNTEN =
    Members<&C2S_USEREXINFO_TALENT_LIGNTEN::name, &C2S_USEREXINFO_TALENT_LIGNTEN::level>{};
const MemberTable<C2S_USEREXINFO_LAW_USE> kC2S_USEREXINFO_LAW_USE = Members<&C2S_USEREXINFO_LAW_USE::law_name>{};
const MemberTable<C2S_UserEquipment_Part_Level_Up> kC2S_UserEquipment_Part_Level_Up =
    Members<&C2S_UserEquipment_Part_Level_Up::key, &C2S_UserEquipment_Part_Level_Up::level>{};
const MemberTable<C2S_UserEquipment_Part_Advance_Up> kC2S_UserEquipment_Part_Advance_Up =
    Members<&C2S_UserEquipment_Part_Advance_Up::key, &C2S_UserEquipment_Part_Advance_Up::advanceCount>{};
const MemberTable<C2S_UserEquipment_Armor_Add> kC2S_UserEquipment_Armor_Add =
    Members<&C2S_UserEquipment_Armor_Add::key, &C2S_UserEquipment_Armor_Add::guid>{};
const MemberTable<C2S_UserEquipment_Armor_Update> kC2S_UserEquipment_Armor_Update =
    Members<&C2S_UserEquipment_Armor_Update::key, &C2S_UserEquipment_Armor_Update::guid,
        &C2S_UserEquipment_Armor_Update::newGuid>{};
const MemberTable<C2S_UserEquipment_Armor_Remove> kC2S_UserEquipment_Armor_Remove =
    Members<&C2S_UserEquipment_Armor_Remove::key, &C2S_UserEquipment_Armor_Remove::guid>{};
const MemberTable<C2S_UserEquipment_Armor_Fragment> kC2S_UserEquipment_Armor_Fragment =
    Members<&C2S_UserEquipment_Armor_Fragment::armorListID>{};
const MemberTable<CraftedArmorId> kCraftedArmorId = Members<&CraftedArmorId::instanceId>{};
const MemberTable<C2S_UserEquipment_Armor_Decompose> kC2S_UserEquipment_Armor_Decompose =
    Members<&C2S_UserEquipment_Armor_Decompose::guids>{};
const MemberTable<C2S_Shenqi_Upgrade> kC2S_Shenqi_Upgrade = {};
const MemberTable<C2S_Upgrade_Spell_Start> kC2S_Upgrade_Spell_Start = Members<&C2S_Upgrade_Spell_Start::codeName>{};
const MemberTable<C2S_Upgrade_Spell_Complete> kC2S_Upgrade_Spell_Complete =
    Members<&C2S_Upgrade_Spell_Complete::codeName>{};
const MemberTable<C2S_Upgrade_Spell_Complete_Gem> kC2S_Upgrade_Spell_Complete_Gem =
    Members<&C2S_Upgrade_Spell_Complete_Gem::gems>{};
const MemberTable<C2S_Upgrade_Spell_Give_Up> kC2S_Upgrade_Spell_Give_Up =
    Members<&C2S_Upgrade_Spell_Give_Up::codeName>{};

}  // namespace Ostra
