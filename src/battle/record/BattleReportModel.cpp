#include "record/BattleReportModel.h"

#include <charconv>

#include "values/Error.h"
#include "world/Global.h"

namespace Ostra {

namespace {

// The fields of a report. The service can send numbers as texts.
class Fields {
public:
  explicit Fields(const Json& object) : object_(object.as_object()) {}
  const Json& operator[](std::string_view name) const {
    const Json* const value = object_.if_contains(name);
    if (!value) throw Error("The report of an attack has no key \"{}\"", name);
    return *value;
  }
  std::string text(std::string_view name) const { return jsonText((*this)[name]); }
  template <class T = int32_t>
  T whole(std::string_view name) const {
    return jsonInteger<T>((*this)[name]);
  }
  int32_t rounded(std::string_view name) const {
    const std::string number = text(name);
    double value = 0;
    if (std::from_chars(number.data(), number.data() + number.size(), value).ec != std::errc())
      throw Error("The report of an attack has \"{}\" instead of a number in \"{}\"", number, name);
    return toInt(value + 0.5);
  }

private:
  const JsonObject& object_;
};

int32_t taken(const Json& things, std::string_view type) {
  for (const Json& thing : things.as_array())
    if (const Fields each(thing); each.text("type") == type) return each.whole("num");
  return 0;
}

}  // namespace

BattleReportModel::BattleReportModel(const Json& report) {
  const Fields fields(report);
  ReportTime = fields.whole<int64_t>("time");
  ReportGetID = fields.text("id");
  TargetUserId = fields.whole<int64_t>("attackerId");
  TargetName = fields.text("attackerName");
  TargetLevel = fields.whole("attackerLevel");
  TargetHonor = fields.whole("attackerHonor");
  Title = fields.text("title");
  ActivityTitle = fields.text("activityTitle");
  Head = fields.text("head");
  GetGold = taken(fields["res"], "Gold");
  GetFood = taken(fields["res"], "Elixir");
  IsSneakWin = fields.text("sneakSucceed") == "true";
  GateStar = fields.whole("gateStar");
  GateHonor = fields.whole("gateRewardHonor");
  IsHaveGateBattle = GateHonor != 0;
  IncityDestory = fields.rounded("buidingScore");
  IncityStar = fields.whole("star");
  IsWin = IncityStar > 0;
  IncityHonor = fields.whole("rewardHonor");
  IsHaveIncityBattle = IncityHonor != 0;
  for (const Json& hero : fields["heros"].as_array()) {
    const Fields heroFields(hero);
    TargetHeroList.push_back({heroFields.text("codeName"), heroFields.whole("advanceCount"), heroFields.whole("level"),
        heroFields.whole("tupoCount")});
  }
  revenge = fields.whole("revenge");
  replayVersion = fields.whole("replayVersion");
  if (const Json* const clan = member(report, "clanInfo")) ClanName = Fields(*clan).text("name");
}

OrderedMap<int64_t, BattleReportModel>& BattleReportModel::DefenceBattleReports() {
  struct DefenceReportList {
    OrderedMap<int64_t, BattleReportModel> all;
  };
  return service<DefenceReportList>().all;
}

}  // namespace Ostra
