#include "core/IconType.h"

#include "reflection/Type.h"

namespace Ostra {

const EnumTable<IconType> kIconType = Members<IconType::Activity, IconType::KingdomIcon, IconType::Box,
    IconType::ExploreBattleType, IconType::BuildingIcon, IconType::EquipmentIcon, IconType::HeroFateIcon,
    IconType::HeroIcon, IconType::Shield, IconType::HeroTypeIcon, IconType::ItemIcon, IconType::Notice,
    IconType::SkillInfoUI, IconType::SoldierIcon, IconType::SpellIcon, IconType::TaskIcon, IconType::TokenIcon,
    IconType::UnitDraftIcon, IconType::Career, IconType::Quality, IconType::ShareIcon, IconType::StateIcon,
    IconType::Property, IconType::Stage, IconType::BuildOperatButton, IconType::PveLevelIcon,
    IconType::ActivityEntranceIcon, IconType::ShopIcon, IconType::MapBubbleIcon, IconType::VipLevelIcon,
    IconType::VipEnter, IconType::ChargeIcon, IconType::ClanLevelIcon, IconType::HeadIcon, IconType::TitleIcon,
    IconType::FeatTalentIcon, IconType::HeroList, IconType::SoldierList, IconType::EquipmentList, IconType::RmbShop,
    IconType::WorldMapCity, IconType::WorldMapCloud, IconType::ExplorerIcon, IconType::HeroExprience,
    IconType::HeroFosterIcon, IconType::DailyActivities, IconType::SmelterIcon, IconType::Mastery,
    IconType::ShopButtonIcon, IconType::MissionEvent, IconType::HeroAwakeInfo, IconType::Stone, IconType::Scepter,
    IconType::ChickenIcon, IconType::EventUI, IconType::LegionProperty, IconType::LegionGrade, IconType::UserArmor,
    IconType::ZoneType, IconType::ZoneName, IconType::MilestoneIcon, IconType::UnitIcon, IconType::MajiaCityIcon,
    IconType::FromIcon, IconType::Prelude, IconType::UnLockIcon, IconType::ManyDays, IconType::RoyalRights,
    IconType::UserBookType, IconType::TipsIcon, IconType::GetWay, IconType::SearchEnemy, IconType::ForceType,
    IconType::DiscoverTreasureIcon, IconType::DispatchCondition, IconType::ReviewRes>{};

}  // namespace Ostra
