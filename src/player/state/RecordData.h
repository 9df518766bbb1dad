#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/Singletons.h"
#include "net/messages/ServerRecords.h"
#include "values/Json.h"
#include "world/Event.h"

namespace Ostra::GameData {

struct StarVO {
  int32_t star = 0, count = 0;  // `count` battles ended with `star` stars
};

// The statistics of a player's battles.
struct RecordResponse {
  int32_t fightCount = 0, maxWinCount = 0, maxRank = 0, killHero = 0, killEnemy = 0, destroyBuildCount = 0;
  int64_t goldGainsTotal = 0, oilGainsTotal = 0, cubeGainsTotal = 0, maxGoldGains = 0, maxOilGains = 0,
          maxCubeGains = 0;
  int32_t attackCount = 0;
  std::vector<StarVO> attacks, gateAttacks;
  int32_t defenseCount = 0;
  std::vector<StarVO> defenses, gateDefenses;
  int32_t tmpWinCount = 0;
};

class RecordData : public Singleton<RecordData> {
public:
  std::optional<RecordResponse> Data;

  void LoadData(const Json& record);
  // These functions return how many battles ended with `star` stars. `data` is the record of another player; null: the
  // player's own record.
  int32_t GetAttackNumByStar(int32_t star, const RecordResponse* data = nullptr) const;
  int32_t GetAttackGateNumByStar(int32_t star, const RecordResponse* data = nullptr) const;
  int32_t GetDefenseNumByStar(int32_t star, const RecordResponse* data = nullptr) const;
  int32_t GetDefenseGateNumByStar(int32_t star, const RecordResponse* data = nullptr) const;

private:
  int32_t count(int32_t star, const RecordResponse* data, std::vector<StarVO> RecordResponse::*list) const;
};

// The last attack on the player's city. While it is running, many actions are blocked.
class MyCityStatusData : public Singleton<MyCityStatusData> {
public:
  using MyCityStatus = GameModel::ProtocolStructure::MyCityStatus;

  Event<> OnStatusChange;
  const std::optional<MyCityStatus>& CityStatus() const { return cityStatus_; }
  bool IsDefend() const { return cityStatus_ && cityStatus_->start; }
  void SetDefend(MyCityStatus status);
  void Clear() { cityStatus_.reset(); }  // call it at a logout

private:
  std::optional<MyCityStatus> cityStatus_;
};

}  // namespace Ostra::GameData
