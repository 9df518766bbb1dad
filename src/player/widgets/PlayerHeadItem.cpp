#include "widgets/PlayerHeadItem.h"

#include "assets/AssetItemManagers.h"
#include "core/GameConfigManager.h"
#include "core/LogConsole.h"
#include "core/WEFTHelper.h"
#include "state/PlayerData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/head_iconTableItem.h"
#include "tables/title_iconTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr const char *kFirstTitle = "Tit_1", *kFirstHead = "1";

std::string knownOr(const std::string& id, bool isKnown, const char* first, const char* fault) {
  if (isKnown) return id;
  if (!id.empty()) EditorLog::Log(fault, id);
  return first;
}

}  // namespace

Ref<PlayerHeadItem> PlayerHeadItem::GetPlayerIcon(Ref<Object> parent) {
  const std::shared_ptr<Template> original = AssetItemManager_GameUI::Instance().GetAssetItem("PlayerHeadItem");
  return original ? WEFTHelper::AddChild<PlayerHeadItem>(parent, original) : nullptr;
}

void PlayerHeadItem::onStart() {
  Image_HeadFrameName->object().setActive(!*GameConfigManager::IsReviewStatus);
  Button_HeadEvent->onEnableClick += [this] { EventHelper::Do(onClickHead_); };
  for (Event<>* const change : {&player().OnFeatLevelUp, &player().OnHeadChange, &player().OnTitleChange})
    *change += {this, &PlayerHeadItem::SetFrame};
}

void PlayerHeadItem::onDestroyed() {
  for (Event<>* const change : {&player().OnFeatLevelUp, &player().OnHeadChange, &player().OnTitleChange})
    change->remove({this, &PlayerHeadItem::SetFrame});
}

Ref<PlayerHeadItem> PlayerHeadItem::InitHeadIcon(const std::string& titleID, const std::string& headID,
    bool isShowLevel, int32_t level, bool isMySelf, Callback<> clickAction) {
  const title_iconTableItem* const title = ExcelData::Gettitle_iconTableItem(
      knownOr(titleID, ExcelData::Hastitle_iconListID(titleID), kFirstTitle, "错误的挑战对手官阶ID配置！ 错误ID："));
  const head_iconTableItem* const head = ExcelData::Gethead_iconTableItem(
      knownOr(headID, ExcelData::Hashead_iconListID(headID), kFirstHead, "错误的挑战对手头像ID配置！ 错误ID："));
  if (!title || !head) return this;  // an error about the missing row was already logged
  return InitHeadIcon(*title, *head, isShowLevel, level, isMySelf, std::move(clickAction));
}

Ref<PlayerHeadItem> PlayerHeadItem::InitHeadIcon(const title_iconTableItem& title, const head_iconTableItem& head,
    bool isShowLevel, int32_t level, bool isMySelf, Callback<> clickAction) {
  onClickHead_ = std::move(clickAction);
  isActionMySelf_ = isMySelf;
  Go_Level->setActive(isShowLevel);
  Text_Level->text = std::to_string(level);
  show(title, head);
  return this;
}

Ref<PlayerHeadItem> PlayerHeadItem::InitHeadIcon(const PlayerFeatModel& feat, const PlayerHeadModel& head,
    bool isShowLevel, int32_t level, bool isMySelf, Callback<> clickAction) {
  return InitHeadIcon(feat.PlayerFeatLevelTableItem ? std::string(feat.PlayerFeatLevelTableItem->Title) : "",
      head.PlayerHeadIconStr, isShowLevel, level, isMySelf, std::move(clickAction));
}

void PlayerHeadItem::show(const title_iconTableItem& title, const head_iconTableItem& head) {
  Image_HeadFrame->sprite = iconOf(IconType::TitleIcon, std::string(title.HeadIcon));
  Image_HeadFrameName->sprite = iconOf(IconType::TitleIcon, std::string(title.HeadIconName));
  Image_HeadIcon->sprite = iconOf(IconType::HeadIcon, std::string(head.Icon));
  SetEffect(title);
}

void PlayerHeadItem::SetEffect(const title_iconTableItem& title) {
  for (const Ref<Object>& effect : EffectPos->children()) destroy(effect);
  if (title.UIEffect.empty()) return;
  if (const auto effect = AssetItemManager_ParticleForUI::Instance().GetAssetItem(std::string(title.UIEffect)))
    WEFTHelper::AddChild(EffectPos, effect);
}

void PlayerHeadItem::SetFrame() {
  if (!isActionMySelf_) return;
  const auto title =
      ExcelData::Gettitle_iconTableItem(PlayerHeadHelper::GetTitle(player().ActivityTitle(), player().Title()));
  const head_iconTableItem* const head = player().HeadModel().HeadTableItem;
  if (title && head) show(*title, *head);
}

Ref<PlayerHeadItem> PlayerHeadItem::SetScale(float scale) {
  transform().setLocalScale(vec3(scale));
  return this;
}

const MemberTable<PlayerHeadHelper> kPlayerHeadHelper = Members<&PlayerHeadHelper::GetTitle>{};

const MemberTable<PlayerHeadItem> kPlayerHeadItem = Members<&PlayerHeadItem::Image_HeadFrame,
    &PlayerHeadItem::Image_HeadFrameName, &PlayerHeadItem::Image_HeadIcon, &PlayerHeadItem::Button_HeadEvent,
    &PlayerHeadItem::Go_Level, &PlayerHeadItem::Text_Level, &PlayerHeadItem::EffectPos, &PlayerHeadItem::GetPlayerIcon,
    taking<const std::string&, const std::string&, bool, int32_t, bool, Callback<>>(&PlayerHeadItem::InitHeadIcon),
    taking<const title_iconTableItem&, const head_iconTableItem&, bool, int32_t, bool, Callback<>>(
        &PlayerHeadItem::InitHeadIcon),
    taking<const PlayerFeatModel&, const PlayerHeadModel&, bool, int32_t, bool, Callback<>>(
        &PlayerHeadItem::InitHeadIcon),
    &PlayerHeadItem::SetScale, &PlayerHeadItem::SetFrame>{};

}  // namespace Ostra
