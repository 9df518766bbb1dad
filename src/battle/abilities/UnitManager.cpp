#include "abilities/UnitManager.h"

#include "abilities/IUnitScene.h"
#include "abilities/ScriptOptions.h"
#include "assets/PoolManager.h"
#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "core/ToolFuncs.h"
#include "ground/GridQueries.h"
#include "match/NeededAssets.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

// --- Units on the field.

namespace {

bool canBeFound(const Unit& unit) {
  return unit.ObjType != ObjType::Base && unit.ObjType != ObjType::Child && unit.ObjType != ObjType::Bullet &&
         unit.ObjType != ObjType::Spell && !unit.IsDie() && unit.hasAppeared();
}

bool isOfKind(std::string_view kind, const Unit& unit) {
  using GameBattle::BuildingType;
  if (kind == "All") return true;
  if (unit.ObjType == ObjType::Hero) return kind == "Hero";
  if (unit.ObjType == ObjType::Zabing) return kind == "Soldier";
  if (unit.ObjType != ObjType::Building) return false;
  return kind == "Building" || (kind == "BuildFunction" && unit.BuildTy == BuildingType::Function) ||
         (kind == "BuildResource" && unit.BuildTy == BuildingType::Resource) ||
         (kind == "BuildDefense" && unit.BuildTy == BuildingType::Defence) ||
         (kind == "BuildWall" && unit.BuildTy == BuildingType::Wall);
}

}  // namespace

UnitManager::List UnitManager::GetSceneUnits(const Unit& src_unit, UnitCamp camp, std::string_view unit_type,
    std::string_view country_type, const GameLib::Area* area) {
  List found;
  if (!src_unit.Scene) return found;
  for (const Ref<Unit>& each : src_unit.Scene->SceneUnits()) {
    const Unit* const unit = each.get();
    if (unit && canBeFound(*unit) && IsSelectCamp(camp, *unit, src_unit) && IsSelectUnitType(unit_type, *unit) &&
        IsCountryType(country_type, *unit) && (!area || area->IsInArea(*unit)))
      found.push_back(each);
  }
  return found;
}

UnitManager::List UnitManager::GetSceneUnits(const Unit& src_unit, std::string_view camp, std::string_view unit_type,
    std::string_view country_type, const GameLib::Area* area, std::string_view sort_type) {
  List found;
  if (camp == "Target") {
    const Ref<Unit> target = src_unit.aim();
    if (target && !target->IsDie() && IsSelectUnitType(unit_type, *target) && IsCountryType(country_type, *target) &&
        (!area || area->IsInArea(*target)))
      found.push_back(target);
  } else {
    found = GetSceneUnits(src_unit, campOf(camp, UnitCamp::All), unit_type, country_type, area);
  }
  return sort_type.empty() ? found : SortUnitList(found, sort_type, src_unit);
}

UnitCamp UnitManager::campOf(std::string_view word, UnitCamp otherwise) {
  return word == "Enemy"  ? UnitCamp::Enemy
         : word == "Self" ? UnitCamp::Self
         : word == "All"  ? UnitCamp::All
                          : otherwise;
}

bool UnitManager::IsSelectCamp(UnitCamp camp, const Unit& unit, const Unit& srcUnit) {
  return camp == UnitCamp::All || (camp == UnitCamp::Self) == (unit.groupType == srcUnit.groupType);
}

bool UnitManager::IsSelectUnitType(std::string_view unitType, const Unit& unit) {
  if (unitType.empty()) return true;
  for (size_t begin = 0; begin <= unitType.size();) {
    const size_t end = std::min(unitType.find(';', begin), unitType.size());
    if (isOfKind(unitType.substr(begin, end - begin), unit)) return true;
    begin = end + 1;
  }
  return false;
}

// Only heroes have a country. For all other units it is "无" (none).
bool UnitManager::IsCountryType(std::string_view countryType, const Unit& unit) {
  if (countryType.empty()) return true;
  static constexpr std::string_view kNames[] = {"无", "魏", "蜀", "吴", "群雄"};
  const auto country = static_cast<size_t>(unit.GetProperty_int("Forces"));
  return country < std::size(kNames) && kNames[country] == countryType;
}

bool UnitManager::IsSelectUnitInCamera(Ref<Unit> unit) {
  return unit && OstraUtil::IsSeenByCamera3D(unit->transform().position());
}

UnitManager::List& UnitManager::SortUnitList(List& unitList, std::string_view sortType, const Unit& SrcUnit) {
  if (sortType == "Random") return ToolFuncs::Random(unitList, SrcUnit.GetRecordId());
  const auto health = [](const Ref<Unit>& unit) { return unit->HP() / unit->MaxHP(); };
  const auto away = [from = SrcUnit.transform().position()](
                        const Ref<Unit>& unit) { return glm::distance(unit->transform().position(), from); };
  if (sortType == "HPUp")
    std::ranges::stable_sort(unitList, std::less(), health);
  else if (sortType == "HPDown")
    std::ranges::stable_sort(unitList, std::greater(), health);
  else if (sortType == "DistanceUp")
    std::ranges::stable_sort(unitList, std::greater(), away);
  else if (sortType == "DistanceDown")
    std::ranges::stable_sort(unitList, std::less(), away);
  else
    Log::error("不支持的排序类型:{}", sortType);
  return unitList;
}

// --- Units that scripts create.

namespace {

struct ScriptCreatedUnits {
  Ref<Object> root;  // parent of all units that scripts create
  int64_t nextRecordId = 0;
};

Ref<Object> root() {
  Ref<Object>& root = service<ScriptCreatedUnits>().root;
  if (!root) root = makeObject("UnitRootG");
  return root;
}

struct NewUnitOptions {
  std::string prefab;
};
const ScriptOptions<NewUnitOptions> kUnitOptions = {{":Prefab", &NewUnitOptions::prefab, kRequired}};

}  // namespace

Global<ScriptDefinitions> UnitManager::UnitsTable{"Units"};

int64_t UnitManager::GetNewRecordId() { return service<ScriptCreatedUnits>().nextRecordId++; }

Ref<Unit> UnitManager::CreateUnit(std::string_view unitName, Context& context, Unit& src_unit, Ability* src_ability) {
  const NodeRef* const form = UnitsTable->find(unitName);
  const Ref<Unit> unit = form ? unitOf(RT::Evaluate(*form, context, &src_unit, src_ability)) : Ref<Unit>();
  if (!unit) return {};
  unit->Name = unitName;
  unit->object().name = fmt::format("{}_{}", unitName, GetNewRecordId());
  unit->GUID = GetNewRecordId();
  unit->SetUnitBullet();
  if (src_unit.Scene) src_unit.Scene->AddUnit(unit);
  return unit;
}

void UnitManager::RemoveUnit(Ref<Unit> unit) {
  if (unit && unit->Scene) unit->Scene->RemoveUnit(unit);
}

// Reads the name of the prefab from the unit's script, without creating the unit.
std::string UnitManager::GetPrefabName(std::string_view unitName) {
  NewUnitOptions made;
  const NodeRef* const form = UnitsTable->find(unitName);
  if (form)
    kUnitOptions.read(made, "Units", {as<ListNode>(*form)->nodes, RT::Main()});
  else
    Log::error("未找到UnitKey:{}", unitName);
  return made.prefab;
}

void UnitManager::Clear() {
  UnitsTable->clear();
  if (const Ref<Object> made = std::exchange(service<ScriptCreatedUnits>(), {}).root) destroy(made);
}

UnitManager::List UnitManager::GetRandomPostion(int32_t number, const GameLib::Area& area, const Unit& src_unit) {
  List places;
  for (; number > 0; --number) {
    vec3 place = area.GetRandomPostion(src_unit);
    if (const GridInfo* cell = GridQueries::GetGridInfo(place))
      place.y = GridQueries::SceneHeight() + static_cast<float>(cell->gridHeight);
    places.push_back(makeObject("Place", root())->add<Unit>());
    places.back()->transform().setPosition(place);
  }
  return places;
}

namespace {

// Models are reused from the pool, but each use gets a new Unit, so that no old state remains.
NodeRef genericUnit(const BuiltinCallContext& call) {
  NewUnitOptions made;
  kUnitOptions.read(made, "GenericUnit", call);
  const Ref<Object> model = PoolInstantiater::Spawn(made.prefab, vec3(0));
  if (!model) throw LispError("GenericUnit: can't load the model of :Prefab");
  model->setParent(root());
  return unitNode(model->add<Unit>());
}

// --- Properties of units in scripts.

// Returns the unit with the property. An unknown name, such as DstUnit outside of a sequence, is only reported
// while the content is packed; a unit that has left the battle is always reported.
Unit* asked(const BuiltinCallContext& call) {
  const NodeRef node = call.value(0);
  Unit* const unit = unitOf(node).get();
  if (!unit && (node || neededAssets().isOpen))
    scriptFault(call.args.empty() ? NodeRef() : call.args[0], "unit为null,无法获取属性");
  return unit;
}

NodeRef unitGetProperty(const BuiltinCallContext& call) {
  const Unit* const unit = asked(call);
  if (!unit) return {};
  const std::string name = call.text(1);
  if (name == "Position") return makeNode<Vector3Node>(unit->transform().position());
  if (name == "Dir") return makeNode<Vector3Node>(unit->transform().forward());
  if (neededAssets().isOpen && !PropertyType::IsPropertyType(name))
    scriptFault(call.args[1], fmt::format("there is no property {}", name));
  return makeNode<FloatNode>(unit->GetProperty_float(name));
}

NodeRef unitGetSrcProperty(const BuiltinCallContext& call) {
  const Unit* const unit = asked(call);
  if (!unit) return {};
  const std::string name = call.text(1);
  const PropertyValueType type = PropertyType::GetValueType(name);
  if (type != PropertyValueType::None && !unit->HasValueType(name))
    EventHelper::DoException(fmt::format("The unit '{}' has no property '{}'", unit->listID, name));
  if (type == PropertyValueType::Int) return makeNode<IntNode>(unit->GetSrcProperty_int(name));
  if (type == PropertyValueType::Float) return makeNode<FloatNode>(unit->GetSrcProperty_float(name));
  EventHelper::DoException(fmt::format("未支持的类型: {}", name));
  return {};
}

// Converts DstUnit.HP into the call (UnitGetProperty DstUnit "HP"), and DstUnit.Src.HP into a call of
// UnitGetSrcProperty.
NodeRef propertyCall(const std::string& symbol) {
  return makeNode<ListNode>(std::vector<NodeRef>{
      makeNode<SymbolNode>(symbol.find("Src.") == std::string::npos ? "UnitGetProperty" : "UnitGetSrcProperty"),
      makeNode<SymbolNode>(std::string_view(symbol).substr(0, symbol.find('.'))),
      makeNode<StringNode>(std::string_view(symbol).substr(symbol.rfind('.') + 1))});
}

bool isProperty(const NodeRef& node) {
  const auto* symbol = as<SymbolNode>(node);
  return symbol && symbol->Val.text().find("Unit.") != std::string::npos;
}

}  // namespace

// Replaces names such as Unit.HP in a script by calls of UnitGetProperty.
void UnitManager::DefineMacro() {
  RT::DefineMacro([](ASTNode& node, ASTNode*) {
    if (node.NodeType == ASTNodeType::ListNode)
      for (NodeRef& child : static_cast<ListNode&>(node).nodes)
        if (isProperty(child)) child = propertyCall(static_cast<SymbolNode&>(*child).Val);
    if (node.NodeType != ASTNodeType::MapNode) return;
    NodeRef* last = nullptr;
    for (auto& [key, value] : static_cast<MapNode&>(node).Values) {
      if (!isProperty(value)) continue;
      if (last)
        scriptFault(key.node, "a map can only have one Unit.X. Write the others as (UnitGetProperty Unit \"X\")");
      last = &value;
    }
    if (last) *last = propertyCall(static_cast<SymbolNode&>(**last).Val);
  });
}

const ScriptBuiltin kUnits[] = {
    {"GenericUnit", genericUnit},
    {"UnitGetProperty", unitGetProperty},
    {"UnitGetSrcProperty", unitGetSrcProperty},
};

const MemberTable<UnitManager> kUnitManager = Members<&UnitManager::IsSelectUnitInCamera>{};

}  // namespace Ostra::GameLib::KvUnit
