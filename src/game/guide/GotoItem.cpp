#include "guide/GotoItem.h"

#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "core/Utility.h"
#include "hotscript/HotScriptManager.h"
#include "tables/GotoTableItem.h"
#include "ui/UIID.h"

namespace Ostra {

GotoItemBase::GotoItemBase(const GotoTableItem& row)
    : ListID(row.ListID),
      GotoType(static_cast<Ostra::GotoType>(row.Type)),
      GameSceneType(static_cast<KvLib::GameSceneType>(row.GameSceneType)) {}

GotoItem_OpenUI::GotoItem_OpenUI(const GotoTableItem& row)
    : GotoItemBase(row), UIID(splitText(row.Param1, ' ')), OpenUIParam(UIID.size()), FindParam(UIID.size()) {
  const std::vector<std::string> params = splitText(row.Param2, ' '), finds = splitText(row.Param3, ' ');
  for (size_t i = 0; i < UIID.size(); ++i) {
    if (i < params.size()) OpenUIParam[i] = GotoItemHelper::StringToParam(UIID[i], params[i]);
    if (i < finds.size()) FindParam[i] = FindGameObjectParam(finds[i]);
  }
}

GotoItem_OpenUI::GotoItem_OpenUI(
    KvLib::GameSceneType scene, const std::string& uiID, Value param, FindGameObjectParam find)
    : GotoItemBase(Ostra::GotoType::OpenUI, scene),
      UIID{uiID},
      OpenUIParam{std::move(param)},
      FindParam{std::move(find)} {}

GotoItem_OpenUI::GotoItem_OpenUI(
    KvLib::GameSceneType scene, const std::string& uiID, const std::string& param, FindGameObjectParam find)
    : GotoItem_OpenUI(scene, uiID, GotoItemHelper::StringToParam(uiID, param), std::move(find)) {}

GotoItem_SelectBuild::GotoItem_SelectBuild(const GotoTableItem& row)
    : GotoItemBase(row),
      BuildTID(row.Param1),
      ComparisonOperators(row.Param2),
      BuildLevel(row.Param3.number().value_or(0)) {}

GotoItem_SelectObstacles::GotoItem_SelectObstacles(const GotoTableItem& row)
    : GotoItemBase(row), ObstaclesTID(row.Param1) {}

GotoItem_SelectPVETrialLevel::GotoItem_SelectPVETrialLevel(const GotoTableItem& row)
    : GotoItemBase(row), PName(row.Param1) {}

GotoItem_SpecialRules::GotoItem_SpecialRules(const GotoTableItem& row)
    : GotoItemBase(row), SpecialType(row.Param1), Param2(row.Param2), Param3(row.Param3), Param4(row.Param4) {}

std::shared_ptr<GotoItemBase> GotoItemHelper::ToGotoItemBase(const GotoTableItem& row) {
  switch (static_cast<GotoType>(row.Type)) {
    case GotoType::SelectBuild: return std::make_shared<GotoItem_SelectBuild>(row);
    case GotoType::OpenUI: return std::make_shared<GotoItem_OpenUI>(row);
    case GotoType::SelectPVETrialLevel: return std::make_shared<GotoItem_SelectPVETrialLevel>(row);
    case GotoType::SelectObstacles: return std::make_shared<GotoItem_SelectObstacles>(row);
    case GotoType::SpecialRules: return std::make_shared<GotoItem_SpecialRules>(row);
  }
  EventHelper::DoException("未实现的转换GotoItemBase类型:{}", row.Type);
  return {};
}

namespace {

Value paramOfModule(const std::string& className, const std::string& fields) {
  HotScriptManager& module = HotScriptManager::Instance();
  if (!module.GetHotScriptTypeByFullName(className)) return {};
  const HotObject made = module.appdomain()->create(className);
  module.appdomain()->fill(made, parseJson(fields, className));
  return TypeConverter<HotObject>::toValue(made);
}

// Accepts only types whose names end in "Param", so that a text can't create other objects of the client.
Value paramOfClient(const std::string& className, const std::string& fields) {
  const Type* const type = className.ends_with("Param") ? Type::named(className) : nullptr;
  if (!type || type->component() || !type->copies()) return {};
  const std::shared_ptr<void> made = type->make();
  ReadContext reading(className);
  type->read(parseJson(fields, className), made.get(), reading);
  return AnySharedPointer{made, &type->info()};
}

}  // namespace

Value GotoItemHelper::StringToParam(const std::string& uiID, const std::string& text) {
  if (text.empty()) return {};
  const std::vector<std::string> pieces = splitText(text, '#');
  if (pieces.size() != 2) {
    EventHelper::DoException("参数格式错误:{}", text);
    return {};
  }
  std::string fields = pieces[1];
  // Tables may use ' instead of ", because it is easier to write there.
  if (fields.find('"') == std::string::npos) std::ranges::replace(fields, '\'', '"');
  const bool isOfModule = UIIDAttributeManager::Instance().IsHotUI(uiID);
  Value param;
  EventHelper::Do([&] {
    param = isOfModule ? paramOfModule(pieces[0], fields) : paramOfClient(pieces[0], fields);
    if (!param) throw Error("未找到类名为{}的Type", pieces[0]);
  });
  return param;
}

std::string GotoItemHelper::ParamToString(const Value& param) {
  const AnySharedPointer* const record = param.sharedObject();
  const Type* const type = record && record->type ? Type::of(*record->type) : nullptr;
  return type ? type->name() + "#" + writeJson(type->write(record->object.get())) : "";
}

const EnumTable<GotoType> kGotoType = Members<GotoType::SelectBuild, GotoType::OpenUI, GotoType::SelectPVETrialLevel,
    GotoType::SelectObstacles, GotoType::SpecialRules>{};
using Status = GotoItem_SelectBuild::BuildStatus;
const EnumTable<Status> kBuildStatus = Members<Status::All, Status::Building, Status::Idle, Status::Short>{};

const MemberTable<GotoItemHelper> kGotoItemHelper =
    Members<&GotoItemHelper::ToGotoItemBase, &GotoItemHelper::StringToParam, &GotoItemHelper::ParamToString>{};
const MemberTable<GotoItemBase> kGotoItemBase =
    Members<&GotoItemBase::ListID, &GotoItemBase::GotoType, &GotoItemBase::GameSceneType>{};
const MemberTable<GotoItem_OpenUI, GotoItemBase> kGotoItem_OpenUI = Members<&GotoItem_OpenUI::UIID,
    &GotoItem_OpenUI::OpenUIParam, &GotoItem_OpenUI::FindParam, &GotoItem_OpenUI::NotCloseOtherUIs>{};
const MemberTable<GotoItem_SelectBuild, GotoItemBase> kGotoItem_SelectBuild = Members<&GotoItem_SelectBuild::BuildTID,
    &GotoItem_SelectBuild::ComparisonOperators, &GotoItem_SelectBuild::BuildLevel,
    &GotoItem_SelectBuild::ConditionLevel, &GotoItem_SelectBuild::_BuildStatus>{};
const MemberTable<GotoItem_SelectObstacles, GotoItemBase> kGotoItem_SelectObstacles =
    Members<&GotoItem_SelectObstacles::ObstaclesTID>{};

}  // namespace Ostra
