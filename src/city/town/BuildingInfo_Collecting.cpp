#include <utility>

#include "account/BuildServerMessage.h"
#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "buildings/BuildingData.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Session.h"
#include "state/GameRules.h"
#include "state/RecordData.h"
#include "tables/buildingsTableItem.h"
#include "town/BuildingBubble.h"
#include "town/BuildingInfo.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

// What producing buildings have made goes to the player's stores.
namespace Ostra {

namespace {

struct Harvest {
  std::string_view tid;
  const char *code, *effect, *sound;
};
constexpr Harvest kHarvests[] = {
    {BuildTID::GoldMine, "Gold", "Effect_Bui_jinbishouji_Body_00{}", "SOUND_OPERATE_BUTTON_COLLECT_COIN"},
    {BuildTID::OilWell, "Elixir", "Effect_Bui_maisuishouji_Body_00{}", "SOUND_OPERATE_BUTTON_COLLECT_GRAIN"},
};

const Harvest* harvestOf(const BuildingData& record) {
  const auto found = std::ranges::find(kHarvests, record.tid, &Harvest::tid);
  return found == std::end(kHarvests) ? nullptr : found;
}

// How much of a full store it was: 1, 2 or 3.
int32_t fill(int32_t amount, int32_t most) {
  const float part = most > 0 ? static_cast<float>(amount) / static_cast<float>(most) : 1;
  return part <= 0.3f ? 1 : part <= 0.6f ? 2 : 3;
}

}  // namespace

void BuildingInfo::CollectResource() {
  if (!IsCanClick()) return;
  if (GameData::MyCityStatusData::Instance().IsDefend()) return screens().DriftAlertName("Panel_DriftMessage_BeAttack");
  const Harvest* const harvest = harvestOf(*data);
  if (!harvest || data->is_Creating >= 1) return;
  GameUtility::CheckResIsFull(harvest->code, {this, &BuildingInfo::StartCollect});
}

void BuildingInfo::StartCollect(bool collect) {
  data->HaveStartCollect = !collect;
  if (!collect || GameConfigManager::IsGameEditor()) return;
  const WallTime now = session().serverNow();
  const int32_t amount = data->GetOutPutResource(now);
  if (amount <= 0) return screens().DriftAlertName("CollectResourceServerError_01");
  Event<WallTime, int32_t>& collected = BuildServerMessage::Instance().OnResponseCollectResource;
  // A refused one hears of no reply, and waits in vain: the next one takes its place.
  collected -= {this, &BuildingInfo::handleOnCollectResource};
  collected += {this, &BuildingInfo::handleOnCollectResource};
  collecting_ = now;
  BuildServerMessage::Instance().SendC2S_Collect_Resource(now, std::string(data->staticBuild->Group), GUID, amount);
}

// Several buildings may wait for their replies at once.
void BuildingInfo::handleOnCollectResource(WallTime collectTime, int32_t num) {
  if (collectTime != collecting_) return;
  BuildServerMessage::Instance().OnResponseCollectResource -= {this, &BuildingInfo::handleOnCollectResource};
  updateCollectCallBack(collectTime, num);
}

void BuildingInfo::updateCollectCallBack(WallTime collectTime, int32_t collectNum) {
  data->StartCollectResource(collectTime);
  const Harvest* const harvest = harvestOf(*data);
  if (!harvest) return;
  EventHelper::Do(*OnTaskProcess, std::string(data->staticBuild->Group), collectNum);
  const vec3 place = (Build ? *Build : object()).transform.position();
  PoolInstantiater::Show(
      fmt::format(fmt::runtime(harvest->effect), fill(collectNum, data->staticBuild->ResourceMax)), place, true);
  SoundManager::Instance().PlaySound(AssetType::Sound, harvest->sound);
  EventHelper::Do(*OnGain, this, "icon_" + std::string(harvest->code), collectNum);
  if (BuildTopPanel) BuildTopPanel->RefreshEmppty();
}

}  // namespace Ostra
