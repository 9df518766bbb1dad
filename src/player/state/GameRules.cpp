#include "state/GameRules.h"

#include <algorithm>
#include <cctype>

#include "core/EventHelper.h"
#include "core/GameColors.h"
#include "core/Hooks.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "hotscript/proxies/IHotScriptMilestoneData.h"
#include "rules/HeroAndGearCapacity.h"
#include "rules/Prices.h"
#include "rules/Purse.h"
#include "state/BattleHooks.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"
#include "state/RecordData.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/QualityTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/Texts.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra::GameUtility {

namespace {

using QDNWDef::DefInstance, QDNWDef::DefReq, QDNWDef::DefUILanguage;

int32_t numberOf(const std::vector<DefReq>& reqs, std::string_view kind) {
  return static_cast<int32_t>(
      std::ranges::count_if(reqs, [&](const DefReq& req) { return req.codename.starts_with(kind); }));
}

}  // namespace

std::string noRoomFor(const std::vector<DefReq>& reqs) {
  static constexpr struct {
    const char* catalog;
    ShowItemType kind;
    const char* full;
  } kHoused[] = {{"Her", ShowItemType::Hero, "Panel_DriftMessage_GetHeroLimit"},
      {"Equ", ShowItemType::Equipment, "Panel_DriftMessage_GetEquiLimit"},
      {"Uni", ShowItemType::Soldier, "Panel_DriftMessage_GetUnitLimit"},
      {"Arm", ShowItemType::Arm, "Panel_DriftMessage_GetArmorLimit"}};
  const rules::HeroAndGearCapacity housing{townHallRow(), ExcelData::GetbuildingsTableItem("TrainHero1")};
  for (const auto& [catalog, kind, full] : kHoused)
    if (const int32_t more = numberOf(reqs, catalog); more > 0 && (housing.hall || kind == ShowItemType::Hero))
      if (!housing.hasRoom(catalog, cityHooks().heldNumber(kind), more)) return full;
  return "";
}

int32_t Time2Gem(double seconds) { return rules::gemsForTime(seconds, ExcelData::GetglobalsDic()); }
int32_t Res2Gem(double amount) { return rules::gemsForResources(amount, ExcelData::GetglobalsDic()); }

void CheckResIsFull(std::string_view code, const Callback<bool>& func) {
  const char* full = nullptr;
  if ((code.empty() || code == TokenType::Gold) && player().IsGoldMax())
    full = "name_GoldVault";
  else if ((code.empty() || code == TokenType::Elixir) && player().IsFoodMax())
    full = "name_OilTank";
  if (!full) return EventHelper::Do(func, true);
  hooks().confirm({.content = textOf("info_tips_12", {textOf(full)}), .onAnswer = func});
}

void CheckResIsFullByReq(std::string_view reqListID, const Callback<bool>& func) {
  // An empty `reqListID` means that the player gains nothing.
  CheckRoomFor(reqListID.empty() ? std::vector<DefReq>() : DefInstance::createDefReqs(reqListID), func);
}

void CheckRoomFor(const std::vector<DefReq>& gains, const Callback<bool>& func) {
  const auto has = [&](const char* code) { return std::ranges::find(gains, code, &DefReq::codename) != gains.end(); };
  const bool gold = has(TokenType::Gold), food = has(TokenType::Elixir);
  if (!gold && !food) return EventHelper::Do(func, true);
  CheckResIsFull(gold && food ? "" : gold ? TokenType::Gold : TokenType::Elixir, func);
}

bool fitsStorage(std::string_view code, int32_t cost) {
  return !IsNeedCheckResIsFull(code) || rules::canBuyMissing(cost, player().GetTokMax(code));
}

int32_t GetResNumByCodename(const std::string& code) {
  if (code.starts_with("Ite")) return Holdings::HasNum(ShowItemType::Item, code);
  if (code.starts_with("Fra")) return Holdings::HasNum(ShowItemType::Fragment, code);
  return player().GetTok(code);
}

bool CheckResNum(const std::vector<DefReq>& reqs, bool showUI, const Callback<>& func, bool istrue) {
  std::string missing;
  for (const DefReq& req : reqs) {
    if (GetResNumByCodename(req.codename) >= req.num) continue;
    const auto shown = DefInstance::getDefObj(req.codename);
    if (!missing.empty()) missing += DefUILanguage::Pause;
    missing += shown ? shown->name : req.codename;
  }
  EventHelper::Do(func);
  if (!showUI) return !missing.empty();
  if (istrue && GameData::MyCityStatusData::Instance().IsDefend()) {
    hooks().driftAlert(textOf("Panel_DriftMessage_BeAttack"));
    return true;
  }
  if (missing.empty()) return false;
  hooks().driftAlert(textOf("Panel_DriftMessage_NoEnough", {missing}));
  return true;
}

bool CheckStorageCapacity(const std::vector<DefReq>& reqs, bool showUI, const Callback<bool>& func) {
  std::string full;
  for (const DefReq& req : reqs) {
    const int32_t most = player().GetTokMax(req.codename);
    if (most == 0 || int64_t{player().GetTok(req.codename)} + req.num <= most) continue;
    const auto shown = DefInstance::createDefOther(req.codename);
    if (!full.empty()) full += DefUILanguage::Pause;
    full += shown ? shown->name : req.codename;
  }
  std::vector<DefReq> housed = reqs;
  std::erase_if(housed, [](const DefReq& req) { return req.codename.starts_with("Arm"); });  // rewards always fit
  if (const std::string limit = noRoomFor(housed); !limit.empty()) {
    if (showUI) hooks().driftAlert(textOf(limit));
    return true;
  }
  if (showUI && !full.empty())
    hooks().confirm({.title = textOf("UI_GrowActivity_00"), .content = textOf("UI_Text_39", {full}), .onAnswer = func});
  return !full.empty();
}

std::string GetCostResTxt(std::string_view group, const std::string& type, int32_t cost, bool isShowHas) {
  const int32_t held = Holdings::HasNum(group, type);
  const char* const color = held < cost ? DefInstance::COLOR_RED : DefInstance::COLOR_GREEN2;
  return isShowHas
             ? fmt::format("<color={}>{}</color><color={}>/{}</color>", color, held, DefInstance::COLOR_WHITE, cost)
             : fmt::format("<color={}>{}</color>", color, cost);
}

std::string GetGroupbyCondeName(std::string_view code) {
  const std::string_view start = code.substr(0, 3);
  return start == "Ite" || start == "Pnt" ? std::string(start) : "Tok";
}

IconType GetFragmentIconType(std::string_view icon) {
  static constexpr std::pair<std::string_view, IconType> kKinds[] = {
      {"icon_her", IconType::HeroIcon},
      {"icon_uni", IconType::SoldierIcon},
      {"icon_tok", IconType::TokenIcon},
      {"gem", IconType::TokenIcon},
      {"icon_equ", IconType::EquipmentIcon},
      {"icon_ite", IconType::ItemIcon},
      {"quality", IconType::Quality},
      {"frame", IconType::Quality},
      {"icon_arm", IconType::UserArmor},
  };
  std::string name(icon);
  std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
  for (const auto& [part, kind] : kKinds)
    if (name.find(part) != std::string::npos) return kind;
  return IconType::ItemIcon;
}

Color GetNameColorByQuality(int32_t quality) {
  const QualityTableItem* const row = ExcelData::GetQualityTableItem(std::to_string(quality));
  return row ? DefInstance::color(row->R, row->G, row->B) : *ColorWhite;
}

std::string GetStringColor(const Color& color) {
  return fmt::format("#{:02X}{:02X}{:02X}", toInt(color.r * 255), toInt(color.g * 255), toInt(color.b * 255));
}

TacticUnlockCounts GetBattleSkillNumByLevel(int32_t level) {
  TacticUnlockCounts numbers;
  for (const SpellTableItem& spell : ExcelData::GetSpellDic()) {
    if (spell.IsShow == 0 || spell.Level != 1) continue;
    ++numbers.all;
    if (spell.TechLab_level <= level) ++numbers.unlocked;
  }
  return numbers;
}

const townhall_levelsTableItem* townHallRow() {
  const int32_t level = cityHooks().buildingLevel("TID_BUILDING_TOWNHALL");
  return level > 0 ? ExcelData::Gettownhall_levelsTableItem(std::to_string(level)) : nullptr;
}

namespace {

int32_t milestone() {
  const auto& milestones = HotScriptClassMapping::MilestoneData;
  const std::string level = milestones ? milestones->MilestoneLevel() : "";
  return level.empty() ? 0 : jsonInteger<int32_t>(Json(level));
}

bool hasClan() {
  const auto& clan = HotScriptClassMapping::ClanData;
  return clan && clan->IsHaveClan();
}

}  // namespace

rules::PlayerProgress playerProgress() {
  return {.hall = cityHooks().buildingLevel("TID_BUILDING_TOWNHALL"),
      .level = player().level(),
      .feats = player().FeatLevel(),
      .hasPassed = [](std::string_view stage) { return battleHooks().isLevelOver(std::string(stage)); },
      .buildingLevel = [](std::string_view name) { return cityHooks().levelByCodeName(std::string(name)); },
      .milestone = &milestone,
      .hasClan = &hasClan};
}

}  // namespace Ostra::GameUtility

namespace Ostra {

struct GameRules {};

const MemberTable<GameUtility::TacticUnlockCounts> kTacticUnlockCounts =
    Members<&GameUtility::TacticUnlockCounts::all, &GameUtility::TacticUnlockCounts::unlocked>{};

// For scripts: native.GameRules.Time2Gem(90)
const MemberTable<GameRules> kGameRules = {
    Members<&GameUtility::Time2Gem, &GameUtility::Res2Gem, &GameUtility::IsNeedCheckResIsFull,
        &GameUtility::CheckResIsFull, &GameUtility::CheckResIsFullByReq, &GameUtility::GetResNumByCodename,
        &GameUtility::CheckResNum, &GameUtility::CheckStorageCapacity, &GameUtility::GetCostResTxt,
        &GameUtility::GetGroupbyCondeName, &GameUtility::GetFragmentIconType, &GameUtility::GetNameColorByQuality,
        &GameUtility::GetStringColor, &GameUtility::GetBattleSkillNumByLevel, &GameUtility::NormalColor,
        &GameUtility::ColorWhite, &GameUtility::ColorGreen, &GameUtility::ColorRed, &GameUtility::ColorRedStr,
        &GameUtility::ColorGreenStr, &GameUtility::townHallRow>{},
    {"CheckResNum", +[](std::vector<QDNWDef::DefReq> reqs) { return GameUtility::CheckResNum(reqs); }},
    {"CheckResNum",
        +[](std::vector<QDNWDef::DefReq> reqs, bool showUI) { return GameUtility::CheckResNum(reqs, showUI); }},
};
[[maybe_unused]] const bool kGameUtility = TypeRegistration::addName("GameUtility", typeOf<GameRules>());

}  // namespace Ostra
