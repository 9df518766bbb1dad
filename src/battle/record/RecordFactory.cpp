#include "match/BattleState.h"
#include "record/Recorder.h"

namespace Ostra {

namespace {

vec2 onGround(vec3 place) { return {place.x, place.z}; }

// Creates a record. Returns null if the battle isn't being recorded or is already over.
template <class T>
std::shared_ptr<T> make(int64_t recordId, RecordAction action) {
  const BattleState& battle = battleState();
  if (!battle.isRecorded || battle.isReplay || battle.isBattleOver) return nullptr;
  auto record = std::make_shared<T>();
  record->recordId = recordId;
  record->action = action;
  record->frame = battle.Frame;
  return record;
}

template <class T, class Fill>
std::shared_ptr<Record> make(int64_t recordId, RecordAction action, const Fill& fill) {
  const auto record = make<T>(recordId, action);
  if (record) fill(*record);
  return record;
}

}  // namespace

bool RecordFactory::IsRecording() { return battleState().isReplay; }

RecordFactory::RecordPtr RecordFactory::CreateNormalRecord(int64_t recordId, RecordAction action) {
  return make<Record>(recordId, action);
}

RecordFactory::RecordPtr RecordFactory::CreateFindTargetRecord(int64_t recordId, int64_t targetId, bool isUpdate) {
  return make<FindTargetRecord>(recordId, RecordAction::FindTarget, [&](FindTargetRecord& record) {
    record.targetId = targetId;
    record.isUpdate = isUpdate;
  });
}

RecordFactory::RecordPtr RecordFactory::CreateAttackRecord(int64_t recordId, int64_t targetId) {
  return make<AttackRecord>(recordId, RecordAction::Attack, [&](AttackRecord& record) { record.targetId = targetId; });
}

RecordFactory::RecordPtr RecordFactory::CreateSkillRecord(
    int64_t recordId, int64_t targetId, vec3 position, vec3 direction, int32_t optType) {
  return make<SkillRecord>(recordId, RecordAction::Skill, [&](SkillRecord& record) {
    record.targetId = targetId;
    record.pos = position;
    record.dir = direction;
    record.optType = optType;
  });
}

RecordFactory::RecordPtr RecordFactory::CreateDoDamageRecord(
    int64_t recordId, int64_t attackerId, vec3 position, bool isCrit, int32_t damage) {
  return make<DoDamageRecord>(recordId, RecordAction::DoDamage, [&](DoDamageRecord& record) {
    record.targetId = attackerId;
    record.pos = onGround(position);
    record.isCrit = {isCrit};
    record.damage = damage;
  });
}

RecordFactory::RecordPtr RecordFactory::CreateDoEffectDamageRecord(int64_t recordId, int64_t attackerId, vec3 position,
    bool isCrit, int32_t damage, int64_t aimedAt, int32_t abilityType, int32_t distanceType) {
  return make<DoEffectDamageRecord>(recordId, RecordAction::DoEffectDamage, [&](DoEffectDamageRecord& record) {
    record.targetId = attackerId;
    record.pos = onGround(position);
    record.isCrit = {isCrit};
    record.damage = damage;
    record.srcId = aimedAt;
    record.abilityType = abilityType;
    record.distanceType = distanceType;
  });
}

RecordFactory::RecordPtr RecordFactory::CreateMoveToRecord(int64_t recordId, int32_t angle, vec3 position) {
  return make<MoveToRecord>(recordId, RecordAction::MoveTo, [&](MoveToRecord& record) {
    record.eAngle = angle;
    record.pos = onGround(position);
  });
}

RecordFactory::RecordPtr RecordFactory::CreateMoverOverRecord(int64_t recordId, vec3 position) {
  return make<MoverOverRecord>(
      recordId, RecordAction::MoverOver, [&](MoverOverRecord& record) { record.pos = onGround(position); });
}

RecordFactory::RecordPtr RecordFactory::CreateBirthRecord(int64_t recordId, const std::string& listID, vec3 position) {
  return make<BirthRecord>(recordId, RecordAction::Birth, [&](BirthRecord& record) {
    record.listID = listID;
    record.pos = onGround(position);
  });
}

RecordFactory::RecordPtr RecordFactory::CreateJumpRecord(
    int64_t recordId, vec3 start, vec3 end, int32_t startHeight, int32_t endHeight, int32_t maxHeight, float seconds) {
  return make<JumpRecord>(recordId, RecordAction::Jump, [&](JumpRecord& record) {
    record.maxH = maxHeight;
    record.startH = startHeight;
    record.endH = endHeight;
    record.pos = onGround(start);
    record.pos2 = onGround(end);
    record.durTime = seconds;
  });
}

RecordFactory::RecordPtr RecordFactory::CreateAutoRecord(int64_t recordId, RecordAction action, bool isAuto) {
  return make<AutoRecord>(recordId, action, [&](AutoRecord& record) { record.isAuto = isAuto; });
}

RecordFactory::RecordPtr RecordFactory::CreateHitBackRecord(
    int64_t recordId, vec3 position, vec3 from, bool isDir, float delay, float distance, float height) {
  return make<HitBackRecord>(recordId, RecordAction::HitBack, [&](HitBackRecord& record) {
    record.pos = onGround(position);
    record.dir = from;
    record.isDir = isDir;
    record.delaytime = delay;
    record.distance = distance;
    record.height = height;
  });
}

RecordFactory::RecordPtr RecordFactory::CreatePaoTaRotateRecord(int64_t recordId, float x, float y) {
  return make<PaoTaRotateRecord>(recordId, RecordAction::PaoTaRotate, [&](PaoTaRotateRecord& record) {
    record.rot_x = x;
    record.rot_y = y;
  });
}

}  // namespace Ostra
