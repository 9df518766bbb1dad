#include "ground/IAttackable.h"

namespace Ostra {

const MemberTable<IAttackable> kIAttackable =
    Members<&IAttackable::data, &IAttackable::GUID, &IAttackable::A, &IAttackable::B, &IAttackable::gridW,
        &IAttackable::gridH, &IAttackable::GetTID, &IAttackable::IsDead, &IAttackable::IsDie>{};

}  // namespace Ostra
