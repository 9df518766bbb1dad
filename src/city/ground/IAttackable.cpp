#include "ground/IAttackable.h"

namespace Ostra {

const Described<IAttackable> kIAttackable = {
    {"GUID", &IAttackable::GUID},
    {"GetTID", &IAttackable::GetTID},
    {"IsDead", &IAttackable::IsDead},
    {"IsDie", &IAttackable::IsDie},
};

}  // namespace Ostra
