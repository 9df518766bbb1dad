#include "net/messages/ServerRecords.h"

#include "values/Type.h"

namespace Ostra {

namespace ServerDataSynchronize {

void ReqPushVO::check(const Json& message) {
  const Json* const entries = member(message, "data");
  if (!entries || !entries->is_array()) throw Error("A gain or cost lacks its entries");
  for (const Json& entry : entries->get_array())
    for (const Member* field : typeOf<ReqVO>().fields())
      if (!member(entry, field->name)) throw Error("An entry of a gain or cost lacks its '{}'", field->name);
}

const Described<ReqVO> kReqVO = {
    {"catalog", &ReqVO::catalog},
    {"type", &ReqVO::type},
    {"num", &ReqVO::num},
    {"extend", &ReqVO::extend},
    {"extend2", &ReqVO::extend2},
    {"extendinfo", &ReqVO::extendinfo},
};
const Described<ReqPushVO> kReqPushVO = {{"mgsId", &ReqPushVO::mgsId}, {"data", &ReqPushVO::data}};

}  // namespace ServerDataSynchronize

const Described<RememberedTime> kRememberedTime = {
    {"type", &RememberedTime::type},
    {"key", &RememberedTime::key},
    {"value", &RememberedTime::value},
};

namespace GameModel::ProtocolStructure {

const Described<SoldierSpeciality> kSoldierSpeciality = {
    {"codeName", &SoldierSpeciality::codeName},
    {"id", &SoldierSpeciality::id},
    {"status", &SoldierSpeciality::status},
};
const Described<ProduceLost> kProduceLost = {{"id", &ProduceLost::id}, {"remain", &ProduceLost::remain}};
const Described<MyCityStatus> kMyCityStatus = {
    {"attackEnd", &MyCityStatus::attackEnd},
    {"attackName", &MyCityStatus::attackName},
    {"attackTime", &MyCityStatus::attackTime},
    {"gateEndTime", &MyCityStatus::gateEndTime},
    {"gold", &MyCityStatus::gold},
    {"honor", &MyCityStatus::honor},
    {"oil", &MyCityStatus::oil},
    {"produceLost", &MyCityStatus::produceLost},
    {"sessionId", &MyCityStatus::sessionId},
    {"sheild", &MyCityStatus::sheild},
    {"start", &MyCityStatus::start},
    {"userId", &MyCityStatus::userId},
};
const Described<Goods> kGoods = {{"codeName", &Goods::codeName}, {"num", &Goods::num}};

}  // namespace GameModel::ProtocolStructure
}  // namespace Ostra
