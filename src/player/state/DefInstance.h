#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/IconType.h"
#include "values/Geometry.h"
#include "values/Json.h"

namespace Ostra {

struct heroTableItem;
struct reqTableItem;
namespace ServerDataSynchronize {
struct ReqVO;
}

namespace QDNWDef {

// An entry in a cost or reward. `codename` is the ListID of the item's row; for soldiers it has no level. `type` is the
// kind of the item, such as "Ite" or "Her".
struct DefReq {
  std::string codename, type;
  int32_t num = 0;
  std::string extend, extend2;
  Json extendData;
};

// The name, description and icons of anything that the player can own, such as an item or a hero. The texts are in the
// player's language.
struct DefBase {
  DefBase(std::string codename, std::string name, std::string desc, int32_t quality, IconType iconType,
      std::string icon, std::string topIcon);
  virtual ~DefBase() = default;

  std::string codename, name, desc;
  int32_t quality;
  std::string bottomIcon;
  IconType iconType;
  std::string icon, topIcon;
};
struct DefItem : DefBase {
  using DefBase::DefBase;
  int32_t flag = 0;
  std::string getWay;
};
struct DefFragment : DefBase {  // how a fragment is displayed
  using DefBase::DefBase;
  static constexpr const char* fraTipIcon = "GenericPopWindow/suipian";
  int32_t type = 0;
};
struct DefEquipment : DefBase {
  using DefBase::DefBase;
  std::string typeIcon;
  int32_t type = 0;
};
struct DefUnit : DefBase {
  using DefBase::DefBase;
  std::string levelIcon, careerIcon;
  int32_t type = 0, career = 0;
};
struct DefHero : DefUnit {  // how a hero is displayed; `table` is its row
  using DefUnit::DefUnit;
  const heroTableItem* table = nullptr;
};
struct DefSpoil : DefBase {
  using DefBase::DefBase;
  int32_t lv = 0;
};
struct DefTitle : DefBase {
  using DefBase::DefBase;
};
struct DefOther : DefBase {  // currencies and tokens
  using DefBase::DefBase;
};

// Creates entries of costs and rewards (DefReq) and descriptions of items (DefBase). If the tables have no row for an
// item, the functions log an error and return null or an empty list.
struct DefInstance {
  static std::vector<DefReq> createDefReqs(std::string_view reqListID);
  static std::vector<DefReq> createDefReqs(const reqTableItem& row);
  static std::vector<DefReq> createDefReqs(const Json& entries);
  static std::vector<DefReq> createDefReqs(const std::vector<ServerDataSynchronize::ReqVO>& entries);
  static std::vector<DefReq> getReqList(std::string_view reqListID) { return createDefReqs(reqListID); }
  static DefReq createDefReq(const Json& entry);
  static DefReq createDefReq(std::string codename, int32_t num, std::string type = {});

  static std::shared_ptr<DefBase> getDefObj(const std::string& codename);
  static std::shared_ptr<DefBase> getDefObj(const DefReq& req);  // doesn't support titles and precious stones
  static std::shared_ptr<DefItem> createDefItem(const std::string& codename);
  static std::shared_ptr<DefFragment> createDefFragment(const std::string& codename);
  static std::shared_ptr<DefEquipment> createDefEqu(const std::string& codename);
  static std::shared_ptr<DefHero> createDefHero(const std::string& codename);
  // If `codename` has no level, uses the soldier's first level.
  static std::shared_ptr<QDNWDef::DefUnit> createDefUnit(const std::string& codename);
  static std::shared_ptr<QDNWDef::DefUnit> DefUnit(const std::string& codename);  // `codename` must be the id of a row
  static std::shared_ptr<DefSpoil> createDefSpoil(const std::string& codename);
  static std::shared_ptr<DefTitle> createDefTitle(const std::string& codename);
  static std::shared_ptr<DefBase> createDefPst(const std::string& codename);
  static std::shared_ptr<DefOther> createDefOther(const std::string& codename);

  // Returns the icon of the badge that shows the item's kind, such as the career of a hero. Empty: items of this kind
  // have no badge.
  static std::string getTypeIconPath(const std::string& codename, std::shared_ptr<DefBase> definition = {});

  // Filters for lists. HERO_COUNTRY is for heroes, Unit_Type for soldiers (ranged, melee, raiders), and Equ_Type for
  // equipment (weapons, mounts, books, treasures).
  enum class HERO_COUNTRY : int32_t { ALL, WEI, SHU, WU, QUN };
  enum class Unit_Type : int32_t { ALL, YuanCheng, JinZhan, TuXi };
  enum class Equ_Type : int32_t { ALL, ZhuangBei, ZuoQi, ShuJi, ZhenBao };

  // Durations in milliseconds.
  static constexpr int64_t SENCOND = 1000, MINUTE = 60 * SENCOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

  // Colours for texts. Constants with a final underscore, such as COLOR_WHITE_, have the type Color.
  static constexpr const char* COLOR_WHITE = "#FFFFFFFF";
  static constexpr const char* COLOR_COMMON = "#4A3C39FF";
  static constexpr const char* COLOR_PINK = "#FE6161FF";
  static constexpr const char* COLOR_GREEN1 = "#82CB85FF";
  static constexpr const char* COLOR_GREEN2 = "#87FF7EFF";
  static constexpr const char* COLOR_ORANGE = "#F4833EFF";
  static constexpr const char* COLOR_YELLOW = "#F0AB49FF";
  static constexpr const char* COLOR_BLUE = "#3E9BD6FF";
  static constexpr const char* COLOR_RED = "#FE6161FF";
  static constexpr const char* COLOR_GRAY1 = "#B5AEADFF";
  static constexpr const char* COLOR_GRAY2 = "#474747FF";
  static constexpr const char* COLOR_GRAY3 = "#AA9B90FF";
  static constexpr const char* COLOR_PURPLE = "#C588EFFF";
  static constexpr Color color(int red, int green, int blue) { return {red / 255.f, green / 255.f, blue / 255.f, 1}; }
};

inline constexpr Color COLOR_WHITE_ = DefInstance::color(255, 255, 255);
inline constexpr Color COLOR_COMMON_ = DefInstance::color(74, 60, 57);
inline constexpr Color COLOR_GREEN1_ = DefInstance::color(130, 203, 133);
inline constexpr Color COLOR_GREEN2_ = DefInstance::color(135, 255, 126);
inline constexpr Color COLOR_ORANGE_ = DefInstance::color(244, 131, 62);
inline constexpr Color COLOR_YELLOW_ = DefInstance::color(240, 171, 73);
inline constexpr Color COLOR_BLUE_ = DefInstance::color(62, 155, 214);
inline constexpr Color COLOR_RED_ = DefInstance::color(254, 97, 97);
inline constexpr Color COLOR_GRAY1_ = DefInstance::color(184, 174, 173);
inline constexpr Color COLOR_GRAY2_ = DefInstance::color(71, 71, 71);
inline constexpr Color COLOR_GRAY3_ = DefInstance::color(170, 155, 144);
inline constexpr Color COLOR_PURPLE_ = DefInstance::color(197, 136, 239);

}  // namespace QDNWDef
}  // namespace Ostra
