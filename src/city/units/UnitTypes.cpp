#include "units/UnitTypes.h"

#include "reflection/Type.h"

namespace Ostra::GameLib::KvUnit {

const EnumTable<ObjType> kObjType = Members<ObjType::Hero, ObjType::Zabing, ObjType::Building, ObjType::Base,
    ObjType::Child, ObjType::Bullet, ObjType::People, ObjType::Spell>{};
const EnumTable<UnitCamp> kUnitCamp = Members<UnitCamp::Enemy, UnitCamp::Self, UnitCamp::All>{};

}  // namespace Ostra::GameLib::KvUnit
