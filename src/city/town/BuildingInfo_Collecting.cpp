#include <utility>

#include "account/BuildServerMessage.h"
#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "buildings/BuildingData.h"
#include "buildings/ProducedResource.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/GameResType.h"
#include "core/Session.h"
#include "state/GameRules.h"
#include "state/RecordData.h"
#include "tables/ExcelData.h"
#include "tables/buildingsTableItem.h"
#include "tables/tokenTableItem.h"
#include "town/BuildingBubble.h"
#include "town/BuildingInfo.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

// BuildingInfo: collects the resources that the building has produced.
namespace Ostra {

namespace {

struct CollectEffectNames {
  const char *effect, *sound;
};
constexpr CollectEffectNames kFood = {"Effect_Bui_maisuishouji_Body_00{}", "SOUND_OPERATE_BUTTON_COLLECT_GRAIN"};
constexpr CollectEffectNames kOther = {"Effect_Bui_jinbishouji_Body_00{}", "SOUND_OPERATE_BUTTON_COLLECT_COIN"};

// Returns the strength of the effect, from 1 to 3: how full the building's storage was before the collection.
int32_t effectStrength(int32_t amount, int32_t most) {
  const float part = most > 0 ? static_cast<float>(amount) / static_cast<float>(most) : 1;
  return part <= 0.3f ? 1 : part <= 0.6f ? 2 : 3;
}

}  // namespace

void BuildingInfo::CollectResource() {
  if (!IsCanClick()) return;
  if (GameData::MyCityStatusData::Instance().IsDefend()) return screens().DriftAlertName("Panel_DriftMessage_BeAttack");
  if (producedResource(*data).empty() || data->is_Creating >= 1) return;
  GameUtility::CheckResIsFull(producedResource(*data), {this, &BuildingInfo::StartCollect});
}

void BuildingInfo::StartCollect(bool collect) {
  data->HaveStartCollect = !collect;
  if (!collect || GameConfigManager::IsGameEditor()) return;
  const WallTime now = session().serverNow();
  const int32_t amount = data->GetOutPutResource(now);
  Event<WallTime, int32_t>& collected = BuildServerMessage::Instance().OnResponseCollectResource;
  // If the last request was refused, its handler wasn't called and is still registered.
  collected -= {this, &BuildingInfo::handleOnCollectResource};
  collected += {this, &BuildingInfo::handleOnCollectResource};
  collectionTime_ = now;
  BuildServerMessage::Instance().SendC2S_Collect_Resource(now, std::string(data->staticBuild->Group), GUID, amount);
}

// Handles the server's reply. Several buildings can wait for replies, so each building ignores the replies for others.
void BuildingInfo::handleOnCollectResource(WallTime collectTime, int32_t num) {
  if (collectTime != collectionTime_) return;
  BuildServerMessage::Instance().OnResponseCollectResource -= {this, &BuildingInfo::handleOnCollectResource};
  updateCollectCallBack(collectTime, num);
}

void BuildingInfo::updateCollectCallBack(WallTime collectTime, int32_t collectNum) {
  data->StartCollectResource(collectTime);
  const std::string_view resource = producedResource(*data);
  if (resource.empty()) return;
  const CollectEffectNames& collectEffect = resource == GameResType::Elixir ? kFood : kOther;
  EventHelper::Do(*OnTaskProcess, std::string(data->staticBuild->Group), collectNum);
  const vec3 place = (Build ? *Build : object()).transform.position();
  PoolInstantiater::Show(
      fmt::format(fmt::runtime(collectEffect.effect), effectStrength(collectNum, data->staticBuild->ResourceMax)),
      place, true);
  SoundManager::Instance().PlaySound(AssetType::Sound, collectEffect.sound);
  EventHelper::Do(*OnGain, this, ExcelData::GettokenTableItem(resource)->TokenIcon.str(), collectNum);
  if (BuildTopPanel) BuildTopPanel->RefreshEmppty();
}

}  // namespace Ostra
