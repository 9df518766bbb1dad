#include "state/DefInstance.h"

#include "net/messages/ServerRecords.h"
#include "state/GameRules.h"
#include "state/JsonNeeds.h"
#include "tables/CareerTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/EquipmentTypeTableItem.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/QualityTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/Texts.h"
#include "tables/UserPreciousStoneTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/title_iconTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra::QDNWDef {

namespace {

const QualityTableItem& qualityRow(int32_t quality) {
  static const QualityTableItem kNone;
  const QualityTableItem* const row = ExcelData::GetQualityTableItem(std::to_string(quality));
  return row ? *row : kNone;
}

std::string careerIcon(int32_t career) {
  const CareerTableItem* const row = ExcelData::GetCareerTableItem(std::to_string(career));
  return row ? row->Hero_Full_Career_Icon.str() : "";
}

enum class FrameStyle { Top, Item };

// Copies the columns that most tables have in common.
template <class Def, class Row>
std::shared_ptr<Def> define(const std::string& codename, const Row& row, IconType iconType, FrameStyle frame) {
  const QualityTableItem& quality = qualityRow(row.Quality);
  return std::make_shared<Def>(codename, textOf(row.NameTextID), textOf(row.InfoTextID), row.Quality, iconType,
      row.Icon, frame == FrameStyle::Item ? quality.frame_item : quality.heroquality_top);
}

struct ItemDefinitionFactory {
  std::string_view prefix;
  std::shared_ptr<DefBase> (*make)(const std::string& codename);
};
template <auto kMake>
std::shared_ptr<DefBase> make(const std::string& codename) {
  return kMake(codename);
}

std::shared_ptr<DefBase> createByPrefix(std::span<const ItemDefinitionFactory> factories, const std::string& codename) {
  for (const ItemDefinitionFactory& factory : factories)
    if (codename.starts_with(factory.prefix)) return factory.make(codename);
  return DefInstance::createDefOther(codename);
}

constexpr ItemDefinitionFactory kFactories[] = {
    {"Ite", make<&DefInstance::createDefItem>},
    {"Fra", make<&DefInstance::createDefFragment>},
    {"Equ", make<&DefInstance::createDefEqu>},
    {"Her", make<&DefInstance::createDefHero>},
    {"Uni", make<&DefInstance::createDefUnit>},
    {"Spo", make<&DefInstance::createDefSpoil>},
    {"Tit", make<&DefInstance::createDefTitle>},
    {"Pst", make<&DefInstance::createDefPst>},
};
constexpr size_t kFactoriesForDefReq = 6;

}  // namespace

DefBase::DefBase(std::string codename, std::string name, std::string desc, int32_t quality, IconType iconType,
    std::string icon, std::string topIcon)
    : codename(std::move(codename)),
      name(std::move(name)),
      desc(std::move(desc)),
      quality(quality),
      bottomIcon(qualityRow(quality).heroquality_bottom),
      iconType(iconType),
      icon(std::move(icon)),
      topIcon(std::move(topIcon)) {}

std::vector<DefReq> DefInstance::createDefReqs(std::string_view reqListID) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(reqListID);
  return row ? createDefReqs(*row) : std::vector<DefReq>();
}

std::vector<DefReq> DefInstance::createDefReqs(const reqTableItem& row) {
  std::vector<DefReq> reqs;
  for (int32_t i = 0; i < std::min(row.ResTypeNum, reqTableItem::ResTypeCount()); ++i)
    reqs.push_back(createDefReq(row.GetResTypeByIndex(i), row.GetResNumByIndex(i), row.GetResCatalogByIndex(i)));
  return reqs;
}

std::vector<DefReq> DefInstance::createDefReqs(const Json& entries) {
  std::vector<DefReq> reqs;
  for (const Json& entry : entries.as_array()) reqs.push_back(createDefReq(entry));
  return reqs;
}

std::vector<DefReq> DefInstance::createDefReqs(const std::vector<ServerDataSynchronize::ReqVO>& entries) {
  std::vector<DefReq> reqs;
  for (const auto& entry : entries)
    reqs.push_back({entry.type, entry.catalog, entry.num, entry.extend, entry.extend2, entry.extendinfo});
  return reqs;
}

DefReq DefInstance::createDefReq(const Json& entry) {
  return {needText(entry, "type"), needText(entry, "catalog"), needInt(entry, "num"), needText(entry, "extend"),
      needText(entry, "extend2"), needJson(entry, "extendinfo")};
}

DefReq DefInstance::createDefReq(std::string codename, int32_t num, std::string type) {
  return {.codename = std::move(codename), .type = std::move(type), .num = num};
}

std::shared_ptr<DefBase> DefInstance::getDefObj(const std::string& codename) {
  return createByPrefix(kFactories, codename);
}
std::shared_ptr<DefBase> DefInstance::getDefObj(const DefReq& req) {
  return createByPrefix(std::span(kFactories).first(kFactoriesForDefReq), req.codename);
}

std::shared_ptr<DefItem> DefInstance::createDefItem(const std::string& codename) {
  const auto row = ExcelData::GetItemTableItem(codename);
  if (!row) return nullptr;
  const auto made = define<DefItem>(codename, *row, IconType::ItemIcon, FrameStyle::Item);
  made->flag = row->Flag;
  made->getWay = row->GetWay;
  return made;
}

std::shared_ptr<DefFragment> DefInstance::createDefFragment(const std::string& codename) {
  const auto row = ExcelData::GetFragmentTableItem(codename);
  if (!row) return nullptr;
  const auto made = define<DefFragment>(codename, *row, GameUtility::GetFragmentIconType(row->Icon), FrameStyle::Top);
  made->type = row->FragmentType;
  return made;
}

std::shared_ptr<DefEquipment> DefInstance::createDefEqu(const std::string& codename) {
  const auto row = ExcelData::GetEquipmentTableItem(codename);
  if (!row) return nullptr;
  const auto made = define<DefEquipment>(codename, *row, IconType::EquipmentIcon, FrameStyle::Top);
  made->type = row->EquipmentType;
  if (const auto type = ExcelData::GetEquipmentTypeTableItem(std::to_string(made->type))) made->typeIcon = type->Icon;
  return made;
}

std::shared_ptr<DefHero> DefInstance::createDefHero(const std::string& codename) {
  const auto row = ExcelData::GetheroTableItem(codename);
  if (!row) return nullptr;
  const auto made = define<DefHero>(codename, *row, IconType::HeroIcon, FrameStyle::Top);
  made->levelIcon = qualityRow(row->Quality).heroquality_level;
  made->type = row->HeroType;
  made->career = row->HeroCareer;
  made->careerIcon = careerIcon(row->HeroCareer);
  made->table = row;
  return made;
}

std::shared_ptr<DefUnit> DefInstance::createDefUnit(const std::string& codename) {
  return DefUnit(ExcelData::HasunitListID(codename) ? codename : codename + "1");
}

std::shared_ptr<DefUnit> DefInstance::DefUnit(const std::string& codename) {
  const auto row = ExcelData::GetunitTableItem(codename);
  if (!row) return nullptr;
  const QualityTableItem& quality = qualityRow(row->Quality);
  const auto made = std::make_shared<QDNWDef::DefUnit>(codename, textOf(row->TIDName), textOf(row->TIDInfo),
      row->Quality, IconType::SoldierIcon, row->Icon, quality.heroquality_top);
  made->levelIcon = quality.heroquality_level;
  made->type = row->Type;
  made->career = row->Career;
  made->careerIcon = careerIcon(row->Career);
  return made;
}

std::shared_ptr<DefSpoil> DefInstance::createDefSpoil(const std::string& codename) {
  const auto row = ExcelData::GetSpoilTableItem(codename);
  if (!row) return nullptr;
  constexpr int32_t kQuality = 1;
  const auto made = std::make_shared<DefSpoil>(codename, textOf(row->NameID), textOf(row->InfoID), kQuality,
      IconType::SpellIcon, row->Icon, qualityRow(kQuality).heroquality_top);
  made->lv = row->Lv;
  return made;
}

std::shared_ptr<DefTitle> DefInstance::createDefTitle(const std::string& codename) {
  const auto row = ExcelData::Gettitle_iconTableItem(codename);
  if (!row) return nullptr;
  constexpr int32_t kQuality = 5;
  return std::make_shared<DefTitle>(codename, "", textOf(row->TitleWord), kQuality, IconType::TitleIcon, row->HeadIcon,
      qualityRow(kQuality).heroquality_top);
}

std::shared_ptr<DefBase> DefInstance::createDefPst(const std::string& codename) {
  const auto row = ExcelData::GetUserPreciousStoneTableItem(codename);
  return row ? define<DefBase>(codename, *row, IconType::Stone, FrameStyle::Item) : nullptr;
}

std::shared_ptr<DefOther> DefInstance::createDefOther(const std::string& codename) {
  const auto row = ExcelData::GettokenTableItem(codename);
  if (!row) return nullptr;
  return std::make_shared<DefOther>(codename, textOf(row->NameTextID), textOf(row->InfoTextID), row->Quality,
      IconType::TokenIcon, row->TokenIcon, qualityRow(row->Quality).frame_item);
}

std::string DefInstance::getTypeIconPath(const std::string& codename, std::shared_ptr<DefBase> definition) {
  if (!definition) definition = getDefObj(codename);
  if (!definition) return "";
  if (codename.starts_with("Fra")) return DefFragment::fraTipIcon;
  // Also for heroes, because DefHero is derived from DefUnit.
  if (const auto unit = std::dynamic_pointer_cast<QDNWDef::DefUnit>(definition)) return unit->careerIcon;
  if (const auto equipment = std::dynamic_pointer_cast<DefEquipment>(definition)) return equipment->typeIcon;
  return "";
}

const MemberTable<DefReq> kDefReq =
    Members<&DefReq::codename, &DefReq::type, &DefReq::num, &DefReq::extend, &DefReq::extend2, &DefReq::extendData>{};

const MemberTable<DefBase> kDefBase = Members<&DefBase::codename, &DefBase::name, &DefBase::desc, &DefBase::quality,
    &DefBase::bottomIcon, &DefBase::iconType, &DefBase::icon, &DefBase::topIcon>{};

const MemberTable<DefItem, DefBase> kDefItem = Members<&DefItem::flag, &DefItem::getWay>{};

const MemberTable<DefFragment, DefBase> kDefFragment = Members<&DefFragment::fraTipIcon, &DefFragment::type>{};

const MemberTable<DefEquipment, DefBase> kDefEquipment = Members<&DefEquipment::typeIcon, &DefEquipment::type>{};

const MemberTable<DefUnit, DefBase> kDefUnit =
    Members<&DefUnit::levelIcon, &DefUnit::careerIcon, &DefUnit::type, &DefUnit::career>{};

const MemberTable<DefHero, DefUnit> kDefHero = Members<&DefHero::table>{};

const MemberTable<DefSpoil, DefBase> kDefSpoil = Members<&DefSpoil::lv>{};

const MemberTable<DefTitle, DefBase> kDefTitle = Members<>{};

const MemberTable<DefOther, DefBase> kDefOther = Members<>{};

const EnumTable<DefInstance::HERO_COUNTRY> kHeroCountries =
    Members<DefInstance::HERO_COUNTRY::ALL, DefInstance::HERO_COUNTRY::WEI, DefInstance::HERO_COUNTRY::SHU,
        DefInstance::HERO_COUNTRY::WU, DefInstance::HERO_COUNTRY::QUN>{};
const EnumTable<DefInstance::Unit_Type> kUnitTypes = Members<DefInstance::Unit_Type::ALL,
    DefInstance::Unit_Type::YuanCheng, DefInstance::Unit_Type::JinZhan, DefInstance::Unit_Type::TuXi>{};
const EnumTable<DefInstance::Equ_Type> kEquTypes = Members<DefInstance::Equ_Type::ALL, DefInstance::Equ_Type::ZhuangBei,
    DefInstance::Equ_Type::ZuoQi, DefInstance::Equ_Type::ShuJi, DefInstance::Equ_Type::ZhenBao>{};

const MemberTable<DefInstance> kDefInstance =
    Members<taking<std::string_view>(&DefInstance::createDefReqs), taking<const Json&>(&DefInstance::createDefReqs),
        &DefInstance::getReqList, taking<const Json&>(&DefInstance::createDefReq),
        taking<std::string, int32_t, std::string>(&DefInstance::createDefReq),
        taking<const std::string&>(&DefInstance::getDefObj), taking<const DefReq&>(&DefInstance::getDefObj),
        &DefInstance::createDefItem, &DefInstance::createDefFragment, &DefInstance::createDefEqu,
        &DefInstance::createDefHero, &DefInstance::createDefUnit, &DefInstance::DefUnit, &DefInstance::createDefSpoil,
        &DefInstance::createDefTitle, &DefInstance::createDefPst, &DefInstance::createDefOther,
        &DefInstance::getTypeIconPath, &DefInstance::SENCOND, &DefInstance::MINUTE, &DefInstance::HOUR,
        &DefInstance::DAY, &DefInstance::COLOR_WHITE, &DefInstance::COLOR_COMMON, &DefInstance::COLOR_PINK,
        &DefInstance::COLOR_GREEN1, &DefInstance::COLOR_GREEN2, &DefInstance::COLOR_ORANGE, &DefInstance::COLOR_YELLOW,
        &DefInstance::COLOR_BLUE, &DefInstance::COLOR_RED, &DefInstance::COLOR_GRAY1, &DefInstance::COLOR_GRAY2,
        &DefInstance::COLOR_GRAY3, &DefInstance::COLOR_PURPLE>{};

}  // namespace Ostra::QDNWDef
