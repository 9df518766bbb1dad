#include "ground/IAttackable.h"

namespace Ostra {

const Described<IAttackable> kIAttackable =
    Members<&IAttackable::GUID, &IAttackable::GetTID, &IAttackable::IsDead, &IAttackable::IsDie>{};

}  // namespace Ostra
