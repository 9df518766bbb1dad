#include "net/messages/ServerRecords.h"

#include "reflection/Type.h"

namespace Ostra {

namespace ServerDataSynchronize {

void ReqPushVO::check(const Json& message) {
  const Json* const entries = member(message, "data");
  if (!entries || !entries->is_array()) throw Error("A message about gains or costs has no list of them");
  for (const Json& entry : entries->get_array())
    for (const Member* field : typeOf<ReqVO>().fields())
      if (!member(entry, field->name)) throw Error("A gain or cost in a message has no field '{}'", field->name);
}

const MemberTable<ReqVO> kReqVO =
    Members<&ReqVO::catalog, &ReqVO::type, &ReqVO::num, &ReqVO::extend, &ReqVO::extend2, &ReqVO::extendinfo>{};
const MemberTable<ReqPushVO> kReqPushVO = Members<&ReqPushVO::mgsId, &ReqPushVO::data>{};

}  // namespace ServerDataSynchronize

const MemberTable<CityValueMessage> kCityValueMessage =
    Members<&CityValueMessage::type, &CityValueMessage::key, &CityValueMessage::value>{};

namespace GameModel::ProtocolStructure {

const MemberTable<SoldierSpeciality> kSoldierSpeciality =
    Members<&SoldierSpeciality::codeName, &SoldierSpeciality::id, &SoldierSpeciality::status>{};
const MemberTable<ProduceLost> kProduceLost = Members<&ProduceLost::id, &ProduceLost::remain>{};
const MemberTable<MyCityStatus> kMyCityStatus =
    Members<&MyCityStatus::attackEnd, &MyCityStatus::attackName, &MyCityStatus::attackTime, &MyCityStatus::gateEndTime,
        &MyCityStatus::gold, &MyCityStatus::honor, &MyCityStatus::oil, &MyCityStatus::produceLost,
        &MyCityStatus::sessionId, &MyCityStatus::sheild, &MyCityStatus::start, &MyCityStatus::userId>{};
const MemberTable<Goods> kGoods = Members<&Goods::codeName, &Goods::num>{};

}  // namespace GameModel::ProtocolStructure
}  // namespace Ostra
